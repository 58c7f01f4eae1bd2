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
    public sealed record Memory(bool IsPractice, string Signs, int[] Tapped, bool Waited, bool TimeWasUp)
    {
        /// <summary>What is marked in the end: no tap takes a mark back, and none counts to the left of the last one.</summary>
        public int[] Marked => [.. Tapped.Where((place, i) => Tapped[..i].All(earlier => earlier < place))];

        public string Marks => string.Concat(Signs.Select((_, place) => Marked.Contains(place) ? 1 : 0));

        public string Targets => string.Concat(Signs.Select(sign => IsTarget(sign) ? 1 : 0));
    }

    /// <summary>What was seen and done in between.</summary>
    public List<Memory> Diary { get; } = [];

    /// <summary>Decides where to tap, given whether it is practice and what stands in the row.</summary>
    public Func<bool, string, int[]> Think { get; set; } = (_, signs) => FindTargets(signs);

    /// <summary>Decides whether to press the arrow, given the row.</summary>
    public Func<string, bool> IsPatient { get; set; } = _ => false;

    public static bool IsTarget(char sign) => "01abc".Contains(sign);

    public static int[] FindTargets(string signs) => [.. Enumerable.Range(0, signs.Length).Where(place => IsTarget(signs[place]))];

    public static string ReadRow(Node row) =>
        string.Concat(row.GetAll<Button>().Where(button => button.Node.Name.StartsWith("Place")).Select(button => Read(button.Node)));

    protected override void Act(Node task)
    {
        if (task.Find("Room/Row") is not { } row) return;
        Host.StepFrame();
        var signs = ReadRow(row);
        var isPractice = !IsTimeRunning(task);
        var places = seen == row ? [.. FindTargets(signs).Where(place => row.Find($"Place {place}/Below")!.Children.Length == 0)] : Think(isPractice, signs);
        seen = row;
        foreach (var place in places) Host.PressAfter(Pace, $"Place {place}");
        var waits = !isPractice && IsPatient(signs);
        if (waits) Host.RunUntil(() => task.Find("Room/Row") != row);
        else Host.Run(Pace);
        Diary.Add(new(isPractice, signs, places, waits, !isPractice && !IsTimeRunning(task)));
        if (!waits) Host.Press("Next");
    }

    private static bool IsTimeRunning(Node task) => task.Find("Room/Countdown")!.Get<Label>()!.Text != "";

    private static char Read(Node place)
    {
        var picture = place.Find("Middle/Picture")!;
        if (picture.Get<VectorImage>() is { } animal) return $"{LookAlikes.DogsAndMonkeys.ToList().IndexOf(animal.Picture!)}"[0];
        var letter = $"{picture.GetAll<Label>().Single().Text}, marks above: {Count("above")}, below: {Count("below")}";
        return (D2Stimulus.TargetLetters + D2Stimulus.OtherLetters).Single(sign => D2Stimulus.Describe(sign) == letter);

        int Count(string side) => picture.Find($"Marks {side}")!.Children.Length;
    }
}
