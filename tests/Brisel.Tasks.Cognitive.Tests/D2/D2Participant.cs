using Brisel.Testing;
using Quarl.Host;

namespace Brisel.Tasks.Cognitive.Tests;

/// <summary>Somebody who does the cancellation test, and looks at each row before they tap.</summary>
public sealed class D2Participant(HeadlessHost host) : Participant(host, "CancellationTask")
{
    /// <summary>From one press to the next, in seconds.</summary>
    public const double Pace = 0.3;

    private Node? seen;

    /// <param name="Signs">What stands in the row: animals by their numbers, letters by the characters that the log has for them.</param>
    /// <param name="Tapped">The places in their order.</param>
    /// <param name="Waited">Whether the row stayed until its time was up.</param>
    /// <param name="TimeWasUp">Whether the time of the block ran out meanwhile.</param>
    public sealed record Memory(bool IsPractice, string Signs, int[] Tapped, bool Waited, bool TimeWasUp);

    /// <summary>What was seen and done in between.</summary>
    public List<Memory> Diary { get; } = [];

    /// <summary>Decides where to tap, given whether it is practice and what stands in the row.</summary>
    public Func<bool, string, int[]> Think { get; set; } = (_, signs) => FindTargets(signs);

    /// <summary>Decides whether to press the arrow, given the row.</summary>
    public Func<string, bool> IsPatient { get; set; } = _ => false;

    public static bool IsTarget(char sign) => "01abc".Contains(sign);

    public static int[] FindTargets(string signs) => [.. Enumerable.Range(0, signs.Length).Where(place => IsTarget(signs[place]))];

    protected override void Act(Node task)
    {
        if (task.Find("Room/Row") is not { } row) return;
        var signs = string.Concat(row.GetAll<Button>().Where(button => button.Node.Name.StartsWith("Place")).Select(button => Read(button.Node)));
        var isPractice = !IsTimeRunning(task);
        var places = seen == row ? [.. FindTargets(signs).Where(place => row.Find($"Place {place}/Below")!.Children.Length == 0)] : Think(isPractice, signs);
        seen = row;
        foreach (var place in places) Host.PressAfter(Pace, $"Place {place}");
        var waits = !isPractice && IsPatient(signs);
        if (waits) Host.RunUntil(() => task.Find("Room/Row") != row);
        else Host.PressAfter(Pace, "Next");
        Diary.Add(new(isPractice, signs, places, waits, !isPractice && !IsTimeRunning(task)));
    }

    private static bool IsTimeRunning(Node task) => task.Find("Room/Countdown")!.Get<Label>()!.Text != "";

    private static char Read(Node place)
    {
        if (place.GetAll<VectorImage>().Select(image => LookAlikes.DogsAndMonkeys.ToList().IndexOf(image.Picture!)).FirstOrDefault(-1) is >= 0 and var animal)
        {
            return (char)('0' + animal);
        }
        var picture = place.Find("Middle/Picture")!;
        var letter = $"{picture.GetAll<Label>().Single().Text}, marks above: {Count("above")}, below: {Count("below")}";
        return (D2Stimulus.TargetLetters + D2Stimulus.OtherLetters).Single(sign => D2Stimulus.Describe(sign) == letter);

        int Count(string side) => picture.Find($"Marks {side}")!.Children.Length;
    }
}
