using Brisel.Testing;
using Quarl.Host;

namespace Brisel.Tasks.Cognitive.Tests;

/// <summary>Somebody who does the n-back, and can keep so many items in mind.</summary>
public sealed class NBackParticipant(HeadlessHost host, int span) : Participant(host, "nBackTask")
{
    private readonly Random random = new(1);
    private readonly List<VectorPicture> pictures = [];
    private readonly List<int> block = [];
    private bool seesPicture;

    /// <param name="Picture">Its number, counted in the order in which they were first seen.</param>
    /// <param name="Seconds">How long it took to tap; null without a tap.</param>
    public readonly record struct Memory(string Level, int Picture, double? Seconds);

    /// <summary>What was seen and done in between.</summary>
    public List<Memory> Diary { get; } = [];

    protected override void Act(Node task)
    {
        if (task.Find("Break") is { } pause)
        {
            block.Clear();
            Host.Run(0.5);
            Host.Press(pause);
            return;
        }
        var picture = task.Find("Stimulus")?.Get<VectorImage>()?.Picture;
        var isNew = picture is not null && !seesPicture;
        seesPicture = picture is not null;
        if (!isNew) return;

        if (!pictures.Contains(picture!)) pictures.Add(picture!);
        block.Add(pictures.IndexOf(picture!));
        var level = task.Find("Level")!.Get<Label>()!.Text;
        var n = int.Parse(level.Split(' ')[^1]);
        var isMatch = n <= span && block.Count > n && block[^1] == block[^(n + 1)];
        var seconds = isMatch ? Math.Round(0.4 + random.NextDouble(), 3) : (double?)null;
        Diary.Add(new(level, block[^1], seconds));
        if (seconds is { } time) Host.PressAfter(time, "Picture");
    }
}
