using System.Numerics;
using Quarl.Host;

namespace Brisel.Testing;

/// <summary>How a listener does one kind of task.</summary>
public abstract class Skill
{
    public Listener Listener { get; internal set; } = null!;

    protected HeadlessHost Host => Listener.Host;

    /// <summary>Does what the screen asks for, if it is this task that asks.</summary>
    public abstract bool Act();

    protected IEnumerable<Button> UsableButtons => Host.Scenes.GetAll<Button>().Where(button => button is { Running: true, Usable: true });

    protected static Vector2 MiddleOf(Node node)
    {
        var corners = node.WorldCorners();
        return (corners[0] + corners[2]) / 2;
    }

    /// <summary>Whether there is a button of this text or name to be pressed.</summary>
    protected bool IsOffered(string button) => UsableButtons.Any(offered => offered.Text == button || offered.Node.Name == button);
}

/// <summary>Says whether there was something to hear.</summary>
internal sealed class YesNoSkill : Skill
{
    public override bool Act()
    {
        if (!IsOffered("Yes") || !IsOffered("No")) return false;
        var heard = Listener.Recall();
        Listener.Press(Listener.Decide(heard.Any(Listener.Hears) || heard.Count == 0 && Listener.HearsSilence ? "Yes" : "No", "Yes", "No"), heard);
        return true;
    }
}

/// <summary>Presses a button whenever there is something to hear.</summary>
internal sealed class OpenIntervalSkill : Skill
{
    /// <summary>So much of a sound is enough to know whether it can be heard.</summary>
    private const double Moment = 0.1;

    private double judged;

    public override bool Act()
    {
        if (!IsOffered("Heard") || !Host.PlayedWithin(0.02).AsSpan().ContainsAnyExcept(0)) return false;
        if (Listener.Recall(Moment).LastOrDefault() is not { } sound || sound.Duration < Moment || sound.Begin == judged) return false;
        judged = sound.Begin;
        if (!Listener.Decide(Listener.Hears(sound), true, false)) return false;
        Listener.Press("Heard", [sound], since: sound.Begin);
        return true;
    }
}

/// <summary>Chooses the word that fits the sound.</summary>
internal sealed class SelectionSkill : Skill
{
    public override bool Act()
    {
        if (Host.Scenes.Get("Assessment CustomSelectionTask") is not { } task) return false;
        string[] words = [.. UsableButtons.Where(button => button.Node.Path.Contains("/Answers/")).Select(button => button.Text)];
        if (words.Length == 0 || Listener.Recall(0.1) is not [.., var sound] || sound.Duration < 0.1) return false;
        Listener.Press(Listener.Decide(Listener.Describe(sound), words), [sound]);
        return true;
    }
}

/// <summary>Turns a dial until the sound has the level that they like.</summary>
internal sealed class DialSkill : Skill
{
    private double turned;

    public override bool Act()
    {
        if (!IsOffered("Submit") || !IsOffered("Turn right")) return false;
        if (Listener.Recall(0.1).LastOrDefault(sound => sound.Begin > turned) is not { Duration: >= 0.1 } sound) return false;
        var difference = sound.Level - Listener.ComfortableLevel;
        if (Math.Abs(difference) < Listener.JustNoticeable.Level)
        {
            Listener.Press("Submit", [sound]);
            return true;
        }
        Host.PressAfter(0.1, difference < 0 ? "Turn right" : "Turn left");
        turned = Host.Engine.Clock.Real;
        return true;
    }
}

/// <summary>Of four sounds, chooses the one that is another than the first: the second or the third.</summary>
internal sealed class IntervalSkill : Skill
{
    public override bool Act()
    {
        if (!IsOffered("1") || !IsOffered("2") || !Host.Shows("?")) return false;
        var heard = Listener.Recall(0.1);
        var (second, third) = (Listener.Difference(heard[0], heard[1]), Listener.Difference(heard[0], heard[2]));
        var answer = Math.Max(second, third) < 1 ? Listener.Guess("1", "2") : second > third ? "1" : "2";
        Listener.Press(Listener.Decide(answer, "1", "2"), heard);
        return true;
    }
}

/// <summary>Remembers what the references sound like, and swipes each card to the one that it resembles, by mouse and keyboard in turns.</summary>
internal sealed class SwipeSkill : Skill
{
    private const string Target = "Target Reference", Standard = "Standard Reference";

    private readonly Dictionary<string, HeardSound> references = [];

    public override bool Act()
    {
        if (Host.Scenes.Find("Room/Card") is not { } card) return false;
        if (Listener.Recall(0.1).LastOrDefault() is not { Duration: >= 0.1 } sound) return false;
        var title = card.GetAll<Label>().First().Text;
        if (title is Target or Standard) references[title] = sound;
        else title = Listener.Difference(sound, references[Target]) < Listener.Difference(sound, references[Standard]) ? Target : Standard;

        var answer = Listener.Decide(title, Target, Standard);
        var seconds = Listener.Think();
        Host.Run(seconds);
        var place = Host.Scenes.GetAll<Label>().First(label => label.Text == answer && label.Node.Parent!.Name is "Right" or "Left" or "Up" or "Down").Node.Parent!;
        if (Listener.Diary.Count % 2 == 0) Host.Drag(MiddleOf(card), MiddleOf(place));
        else Host.PressKey(Enum.Parse<Key>(place.Name));
        Listener.Remember([sound], answer, seconds);
        return true;
    }
}
