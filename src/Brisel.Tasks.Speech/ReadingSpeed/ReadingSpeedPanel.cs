/*
 * Shows a story in groups of three words and measures how fast they are asked for. Play splits the
 * story, then for each group locks the button, waits for the words to appear and for the delay to
 * pass, and goes on when Press has run. Start, Trial and End go to the task's own log;
 * WriteResults puts Summary into the battery log, with the speed taken from shown and reading.
 * Times in the logs come from Epoch.Time, the speed from Time.Played.
 */
using Brisel.Shell;
using Quarl.Host;
using Quarl.Parameters;
using Quarl.Utility;

namespace Brisel.Tasks.Speech;

/// <summary>A story is read three words at a time, as fast as the participant asks for them.</summary>
public sealed class ReadingSpeedPanel : TaskPanel<ReadingSpeedStageInfo>
{
    private const string LogName = "ReadingSpeedTaskEvents";
    private const int WordsAtOnce = 3;

    private static readonly LogRecord<ReadingSpeedPanel> Start = new(LogName, "When the task begins:")
    {
        { "Event", "`Start`.", _ => "Start" },
        { "t", "ms since 1970", "When it began.", task => task.startTime },
        { "Parameters", "The stage's settings.", task => task.StageInfo.Serialize() },
    };

    private static readonly LogRecord<(double Time, string Words)> Trial = new(LogName, "For each group of words:")
    {
        { "Event", "`Trial`.", _ => "Trial" },
        { "t", "ms since 1970", "When the words were shown.", group => group.Time },
        { "Words", "Up to three words.", group => group.Words },
    };

    private static readonly LogRecord<double> End = new(LogName, "When the last words have been read:")
    {
        { "Event", "`End`.", _ => "End" },
        { "t", "ms since 1970", "When that was.", time => time },
    };

    private static readonly LogRecord<ReadingSpeedPanel> Summary =
        new("BatteryLog", "`ReadingSpeed`: the reading speed task has ended, or was left.")
        {
            { "Parameters", "The stage's settings.", task => task.StageInfo.Serialize() },
            { "EventLogName", "The name of the task's own log.", task => task.log.JsonFilename },
            { "WordCount", "How many words the story has.", task => task.words.Length },
            {
                "WordsPerMinute", "How many of them were shown each minute. Time in which a question was on the screen doesn't count.",
                task => task.WordsPerMinute, task => task.shown > 0
            },
        };

    private string[] words = [];
    private int shown;
    private Moment startTime;

    /// <summary>When reading began and, unless it goes on, ended, on the clock that stands still while somebody is asked a question.</summary>
    private (double Begin, double? End) reading;
    private GeneralBriselLog log = null!;

    /// <summary>
    /// 300 words between 10 s and 130 s are 300 / (120 / 60) = 150 words per minute. While a group
    /// is still on the screen, End is null and the time up to now counts, as its words do already.
    /// </summary>
    private double WordsPerMinute => shown == 0 ? 0 : shown / (((reading.End ?? Time.Played) - reading.Begin) / 60);

    protected override IEnumerator<Wait?> Play()
    {
        var texts = BatteryManager.GetConfiguration<ConfigurationOptions>();
        QuitButton.SetText(texts.QuitButtonText);
        // Empty pieces are dropped, so double blanks and blank lines don't count as words.
        words = StageInfo.Story.Split([' ', '\t', '\r', '\n'], StringSplitOptions.RemoveEmptyEntries);
        (startTime, reading.Begin) = (Epoch.Time, Time.Played);
        log = LogManager.CreateGeneralLog(LogName, StageInfo.Serialize(), ScriptContext.Serialize());
        log.Write(Start, this);

        var story = Room.Add("Story").Fill(0, 2 * Theme.LargeControlHeight, 0, 0)
            .Add(new Label { Size = 150, Bold = true, Alignment = Align.Center });
        // Gives the End record a time even if there is no group and nobody presses.
        var endTime = startTime;
        var pressed = false;
        var next = Room.Button("Next", Press, ButtonStyle.Primary).Large();
        next.SetText(texts.NextButtonText);
        next.ActsOnPress = true;
        next.Node.At(Align.LowerCenter, new(0, Theme.LargeControlHeight), new(640, Theme.LargeControlHeight));

        // The last group may be shorter: 7 words come as 3, 3 and 1.
        foreach (var group in words.Chunk(WordsAtOnce))
        {
            story.Text = string.Join(' ', group);
            next.Interactable = pressed = false;
            // Words count from the moment they are put up, so those on the screen are included if
            // the task is left.
            shown += group.Length;
            // Reading goes on, so the end that the last press set no longer holds.
            reading.End = null;
            var onset = new Onset();
            yield return onset;
            // Written only after the wait for the onset, because the record needs the time at
            // which the words appeared.
            log.Write(Trial, (onset.EpochTime(), story.Text));
            // The lock is counted from the onset. Dividing by 1000.0 keeps the fraction: 250 ms
            // give 0.25 s, where whole numbers would give 0.
            yield return onset.After(StageInfo.Delay / 1000.0);
            next.Interactable = true;
            yield return Wait.Until(() => pressed);
        }
        log.Write(End, endTime);

        // Takes the times in the press itself, not when Play resumes, so the wait between them
        // adds nothing to the reading time.
        void Press() => (pressed, endTime, reading.End) = (true, Epoch.Time, Time.Played);
    }

    protected override void WriteResults() => LogManager.GetBatteryLog().Write("ReadingSpeed", startTime, Summary, this);

    [PropertyChoiceTitle("Reading Speed Options", "ReadingSpeedOptions")]
    [PropertyChoiceInfo("What the task says to participants, in your own words.")]
    public sealed class ConfigurationOptions : CommonPropertyGroup, IBatteryStageConfiguration
    {
        public string BatteryStageName => "Reading Speed";

        [StringFieldDisplay("Story Text", "Display Three Words")]
        [NoEffect("the story stands there.")]
        public string StoryText { get; set; } = "";

        [StringFieldDisplay("Next Button Text", "Next")]
        public string NextButtonText { get; set; } = "";

        [StringFieldDisplay("Quit Button Text", "Quit")]
        public string QuitButtonText { get; set; } = "";
    }
}
