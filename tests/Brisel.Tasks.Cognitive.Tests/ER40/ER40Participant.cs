using Brisel.Testing;
using Quarl.Host;
using static Brisel.Tasks.Cognitive.ER40SetMaker;

namespace Brisel.Tasks.Cognitive.Tests;

/// <summary>Somebody who reads the emotions of faces. They know them by the widths of their pictures, and answer by mouse and keyboard in turns.</summary>
public sealed class ER40Participant(HeadlessHost host) : Participant(host, "ER40Task")
{
    /// <param name="Answer">Null if nothing was pressed in time.</param>
    public readonly record struct Memory(Emotion Target, Emotion? Answer, double Seconds);

    /// <summary>What was seen and done in between.</summary>
    public List<Memory> Diary { get; } = [];

    /// <summary>Decides whether to answer rightly, and after how many seconds.</summary>
    public Func<(bool IsRight, double Seconds)> Think { get; set; } = () => (true, 0.8);

    /// <summary>How long an answer counts.</summary>
    public double Patience { get; set; } = 15;

    protected override void Act(Node task)
    {
        if (task.Find("Room/Faces/Face")?.Get<Image>()?.Picture is not { } face) return;
        var target = (Emotion)(face.Width - 1);
        var (isRight, seconds) = Think();
        var answer = isRight ? target : target == Emotion.Sad ? Emotion.Neutral : Emotion.Sad;
        if (Diary.Count % 2 == 0) Host.PressAfter(seconds, $"{answer}");
        else Host.PressKeyAfter(seconds, Key.Digit1 + (int)answer);
        Diary.Add(new(target, seconds < Patience ? answer : null, seconds));
    }
}
