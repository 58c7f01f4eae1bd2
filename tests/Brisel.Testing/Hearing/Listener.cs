using Quarl.Audio;
using Quarl.Host;

namespace Brisel.Testing;

/// <summary>
/// Somebody with headphones on, whose hearing is known. They hear what is played at both ears, look at the screen, and answer whatever
/// task they find there. For each kind of task there is a <see cref="Skill"/>; others can be taught.
/// </summary>
public sealed class Listener
{
    private readonly Random random = new(1);
    private readonly List<Skill> skills;

    public Listener(HeadlessHost host)
    {
        Host = host;
        skills = [new YesNoSkill(), new OpenIntervalSkill(), new SelectionSkill(), new DialSkill(), new IntervalSkill(), new SwipeSkill()];
        foreach (var skill in skills) skill.Listener = this;
    }

    public HeadlessHost Host { get; }

    /// <summary>The softest tone that they hear, in dB, by its frequency.</summary>
    public Func<double, double> Threshold { get; set; } = _ => 0;

    /// <summary>Whether they say that they heard something when there was nothing.</summary>
    public bool HearsSilence { get; init; }

    /// <summary>How much two sounds must differ to be told apart: in dB and in Hz.</summary>
    public (double Level, double Frequency) JustNoticeable { get; set; } = (1, 5);

    /// <summary>The level to which they would set a sound, in dB.</summary>
    public double ComfortableLevel { get; set; } = 60;

    /// <summary>What they say about a sound when they are to choose a word for it.</summary>
    public Func<HeardSound, string> Describe { get; set; } = sound => sound.Left > sound.Right ? "Left" : "Right";

    /// <summary>The share of questions that they answer without thinking.</summary>
    public double LapseRate { get; set; }

    /// <summary>How many seconds an answer takes.</summary>
    public Func<double> Think { get; set; } = () => 0.6;

    /// <summary>Those that sounds are made for as long as nobody has measured others.</summary>
    public static (double Left, double Right) UsualHeadphones { get; } =
        (Calibration.PlatformDefaultCalibration().LevelLeft, Calibration.PlatformDefaultCalibration().LevelRight);

    /// <inheritdoc cref="HeardSound.Headphones"/>
    public (double Left, double Right) Headphones { get; init; } = (110, 110);

    /// <summary>What they heard, answered, and how long that took.</summary>
    public List<Memory> Diary { get; } = [];

    /// <summary>When they gave their last answer, on the engine's clock.</summary>
    public double Answered { get; private set; }

    /// <param name="Sounds">What was heard since the last answer.</param>
    /// <param name="Seconds">How long they thought about it.</param>
    public sealed record Memory(IReadOnlyList<HeardSound> Sounds, string Answer, double Seconds)
    {
        /// <summary>The only sound; none when there was only silence.</summary>
        public HeardSound? Sound => Sounds.SingleOrDefault();
    }

    public void Learn(Skill skill)
    {
        skill.Listener = this;
        skills.Add(skill);
    }

    /// <summary>Answers whatever is asked until something is so. What takes longer than an hour has stopped.</summary>
    public void Play(Func<bool> until) => Host.RunUntil(() => until() || skills.Exists(skill => skill.Act()) && until(), limit: 3600);

    /// <summary>What was played since the last answer.</summary>
    /// <param name="pause">The least silence, in seconds, that separates two sounds.</param>
    public IReadOnlyList<HeardSound> Recall(double pause = double.PositiveInfinity)
    {
        var now = Host.Engine.Clock.Real;
        var stereo = Host.PlayedWithin(now - Answered);
        // The device takes what it plays within a hundredth of a second at the beginning of that.
        var end = Math.Floor(100 * now + 0.001) / 100 + 0.01;
        return [.. HeardSound.Split(stereo, end - stereo.Length / 2 / 44100.0, pause, Headphones)];
    }

    public bool Hears(HeardSound sound) => sound.Level >= Threshold(sound.Frequency);

    public bool TellsApart(HeardSound one, HeardSound other) => Difference(one, other) >= 1;

    /// <summary>How different two sounds seem. From 1 on they are told apart.</summary>
    public double Difference(HeardSound one, HeardSound other) => Math.Max(
        Math.Abs(one.Level - other.Level) / JustNoticeable.Level,
        Math.Abs(one.Frequency - other.Frequency) / JustNoticeable.Frequency);

    /// <summary>Thinks about an answer. Now and then it is any of those that there are.</summary>
    public T Decide<T>(T answer, params ReadOnlySpan<T> all) => random.NextDouble() < LapseRate ? Guess(all) : answer;

    public T Guess<T>(params ReadOnlySpan<T> answers) => answers[random.Next(answers.Length)];

    /// <summary>Presses a button after a while, and remembers why.</summary>
    /// <param name="since">When the question was there, if that was before now.</param>
    public void Press(string button, IReadOnlyList<HeardSound> heard, double? since = null)
    {
        var seconds = Think();
        Host.PressAfter(Math.Max(0, (since ?? Host.Engine.Clock.Real) + seconds - Host.Engine.Clock.Real), button);
        Remember(heard, button, seconds);
    }

    public void Remember(IReadOnlyList<HeardSound> heard, string answer, double seconds)
    {
        Answered = Host.Engine.Clock.Real;
        Diary.Add(new(heard, answer, seconds));
    }
}
