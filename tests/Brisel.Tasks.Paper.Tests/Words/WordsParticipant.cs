using Brisel.Shell;
using Quarl.Host;
using Quarl.Utility;

namespace Brisel.Tasks.Paper.Tests;

/// <summary>
/// Somebody who does the tasks with words. They learn what they see, know again what they have learned, and speak in clicks: one in
/// their first answer, two in their second.
/// </summary>
public sealed class WordsParticipant(HeadlessHost host)
{
    private const double ReactionTime = 0.7;

    /// <summary>What somebody takes when a new task appears, in seconds.</summary>
    private const double LookAround = 0.5;

    /// <summary>In milliseconds. It is longer than any silence within a word.</summary>
    private const double LongestPause = 300;

    private readonly HashSet<string> learned = [];
    private string seen = "";
    private bool wasRecording;
    private int answers;
    private double lastSound = double.NegativeInfinity;

    /// <summary>What was read, pressed and said, by the name of the task's window.</summary>
    public Dictionary<string, List<string>> Diary { get; } = [];

    /// <summary>When each sound began, in milliseconds since 1970.</summary>
    public Dictionary<string, List<double>> Heard { get; } = [];

    public void Play()
    {
        for (var task = ""; BatteryManager.IsRunning; host.StepFrame())
        {
            if (MenuManager.Current != task) host.Run(LookAround);
            task = MenuManager.Current!;
            Act(task);
        }
    }

    /// <summary>How often somebody clicked in a recording.</summary>
    public static int CountClicks(float[] samples)
    {
        var (clicks, last) = (0, -10_000);
        for (var i = 0; i < samples.Length; i++)
        {
            if (Math.Abs(samples[i]) < 0.4) continue;
            if (i - last > 2000) clicks++;
            last = i;
        }
        return clicks;
    }

    private void Act(string task)
    {
        Listen(task);
        Speak(task);
        var word = Text("Word");
        if (word != "" && word != seen) Read(task, word);
        seen = word;
        if (task == "MultipleChoiceWords" && !IsOffered("Done") && host.Scenes.Find("Page/Answers") is { } choices) Choose(task, choices);
        if (IsOffered("Done")) host.Press("Done");
    }

    private void Read(string task, string word)
    {
        if (task == "WordListShowWords") learned.Add(word);
        if (task != "WordListRecognition")
        {
            Note(task, word);
            return;
        }
        var answer = learned.Contains(word) ? "YES" : "NO";
        Note(task, $"{word} {answer}");
        host.StepFrame();
        host.PressAfter(ReactionTime, answer);
    }

    private void Choose(string task, Node choices)
    {
        var prompt = choices.Parent!.GetAll<Label>().First().Text;
        var answer = choices.GetAll<Button>().First().Text;
        Note(task, $"{prompt} {answer}");
        host.StepFrame();
        host.PressAfter(ReactionTime, answer);
    }

    private void Speak(string task)
    {
        var isRecording = IsOffered("Recording dot");
        if (isRecording && !wasRecording)
        {
            answers++;
            Note(task, $"{answers} clicks");
            var sound = new float[answers * 4000];
            for (var i = 0; i < answers; i++) sound.AsSpan(i * 4000 + 1000, 40).Fill(0.9f);
            host.Say(sound);
        }
        wasRecording = isRecording;
    }

    private void Listen(string task)
    {
        if (!host.PlayedWithin(host.FrameSeconds).Any(sample => Math.Abs(sample) > 0.001)) return;
        var now = Epoch.Time;
        if (now - lastSound > LongestPause)
        {
            if (!Heard.TryGetValue(task, out var onsets)) Heard[task] = onsets = [];
            onsets.Add(now);
        }
        lastSound = now;
    }

    private void Note(string task, string what)
    {
        if (!Diary.TryGetValue(task, out var notes)) Diary[task] = notes = [];
        notes.Add(what);
    }

    private string Text(string node) => IsOffered(node) ? host.Find(node).Get<Label>()!.Text : "";

    private bool IsOffered(string node) => host.Scenes.Find(node) is { ActiveInTree: true };
}
