using System.Numerics;
using Brisel.Shell;
using Brisel.Stimuli;
using Brisel.Tasks.Cognitive;
using Brisel.Tasks.Cognitive.Tests;
using Brisel.Tasks.Psychoacoustic;
using Brisel.Testing;
using Halvard.Tovra.Rir;
using Halvard.Tovra.RizUruReze;
using Halvard.Tovra.Tests;
using Quarl.Audio;
using Quarl.Data;
using Quarl.Host;

namespace Brisel.EndToEnd;

/// <summary>A device on which somebody plays one kind of stage again and again, each time with another setting.</summary>
internal sealed class SweptDevice : IDisposable
{
    private const double Frame = 0.05;

    /// <summary>Longer than anybody has to wait for something to do, in seconds.</summary>
    private const double LongestPause = 25 * 3600;

    /// <summary>Whoever has answered for so long gets results, however much is still to come. In seconds.</summary>
    private const double LongestVisit = 6 * 3600;

    /// <summary>What a stage may take of the memory, in bytes. Nearly all of it is free again at once.</summary>
    private const double MostMemory = 3e9;

    /// <summary>What the device itself takes in each second of its time.</summary>
    private const double MemoryOfSecond = 1e5;

    private readonly (int Answers, int Records) usual;
    private readonly HeadlessHost host = Open();

    public SweptDevice(SweptKind kind)
    {
        host.HasMicrophone = false;
        PlayerData.GlobalData.IsLocked = false;
        UsualFault = Play(kind.CreateStage(), int.MaxValue, out usual);
    }

    /// <summary>What goes wrong although nothing was changed.</summary>
    public string? UsualFault { get; }

    public void Dispose() => host.Dispose();

    /// <summary>A new device on which all kinds of stages can be played, with a finger.</summary>
    public static HeadlessHost Open(int width = 320, int height = 200)
    {
        var host = new HeadlessHost(width, height) { SoundMemory = 1, Pointer = 0 };
        BriselApp.Begin(host.Engine);
        host.Run(1);
        Administrator.LogIn();
        SettingsStore.SetSetting("SoftwarePod", true);
        Administrator.LogOut();
        BoxedHeadphones.Calibrate();
        return host;
    }

    /// <summary>Begins a battery with nothing but a stage, and what it can't do without.</summary>
    /// <returns>Somebody who plays it, and how often they have answered.</returns>
    public static (Func<bool> Act, Func<int> CountAnswers) Begin(HeadlessHost host, BatteryStageInfo stage)
    {
        var participant = Invite(host, stage);
        BatteryStageInfo[] before = [new ConfigurationStageInfo { BatteryStageConfiguration = new ProgressConfigurationOptions() }];
        if (stage is PodStageInfo) before = [.. before, new PodInitializationStageInfo()];
        BatteryManager.RunBattery(new BatteryInfo("Tried", "", [.. before, stage]));
        host.StepFrame();
        return participant;
    }

    /// <summary>Brings the recordings and pictures onto the device that a stage needs.</summary>
    public static void Provide(HeadlessHost host, BatteryStageInfo stage)
    {
        HashSet<ModuleType> needed = [];
        stage.PopulateModuleTypes(needed);
        Module[] missing = [.. needed.Select(ModuleLibrary.Get).Where(module => !module.IsPresent)];
        foreach (var module in missing.Where(module => module.Type == ModuleType.CoordinateResponse_EN)) RecordNoise(module);
        Task[] installations = [.. missing.Where(module => !module.IsPresent).Select(module => ModuleLibrary.Install(module).Task)];
        // Many devices do this at the same time, so it may take long.
        while (!Array.TrueForAll(installations, task => task.IsCompleted))
        {
            host.StepFrame();
            Thread.Sleep(1);
        }
    }

    /// <summary>What is wrong when a setting has its value. All is well when the battery is refused and the setting is named.</summary>
    public string? FindFault(SweptSetting setting)
    {
        var fault = Play(setting.CreateStage(), 2 * usual.Answers + 10, out var found);
        if (fault is not null) return fault.Replace(" ", "").Contains(setting.Title.Replace(" ", ""), StringComparison.OrdinalIgnoreCase) ? null : fault;
        // Pages have a few buttons, and time may press them, too.
        return usual is { Answers: > 5, Records: > 0 } && found.Answers == 0 ? "Nobody can answer."
            : usual.Records > 0 && found.Records == 0 ? "It has no results."
            : null;
    }

    /// <summary>All sentences of all talkers take 200 MB, and whoever answers in haste doesn't listen.</summary>
    private static void RecordNoise(Module module)
    {
        var random = new Random(1);
        var noise = Path.Combine(Folders.Data, "Noise.wav");
        WaveEncoding.SaveFile(noise, 1, 44100, [.. Enumerable.Range(0, 4410).Select(_ => random.NextSingle() - 0.5f)]);
        foreach (var talker in module.Parts)
        {
            var folder = Directory.CreateDirectory(Path.Combine(module.Location, talker)).FullName;
            for (var sentence = 0; sentence < 8 * 4 * 8; sentence++) File.Copy(noise, Path.Combine(folder, $"{sentence / 32:D2}{sentence / 8 % 4:D2}{sentence % 8:D2}.wav"));
        }
    }

    /// <returns>What went wrong, or why the battery was refused.</returns>
    private string? Play(BatteryStageInfo stage, int enough, out (int Answers, int Records) found)
    {
        Provide(host, stage);
        var errors = CountErrors();
        var memory = GC.GetAllocatedBytesForCurrentThread();
        var logs = CountLogs();
        string? fault = null;
        var (act, countAnswers) = Begin(host, stage);
        var began = host.Engine.Clock.Real;
        var idleSince = began;
        var couldQuit = false;
        while (BatteryManager.IsRunning && fault is null && countAnswers() < enough && (countAnswers() == 0 || host.Engine.Clock.Real - began < LongestVisit))
        {
            couldQuit = CouldQuit(couldQuit);
            var isBusy = act();
            if (isBusy) idleSince = host.Engine.Clock.Real;
            // Pauses of hours pass in long frames.
            host.FrameSeconds = isBusy ? Frame : Math.Min(60, 1.1 * host.FrameSeconds);
            host.StepFrame();
            if (host.Engine.Clock.Real - idleSince > LongestPause) fault = "Nothing happens any more.";
            if (GC.GetAllocatedBytesForCurrentThread() - memory > MostMemory + MemoryOfSecond * (host.Engine.Clock.Real - began)) fault = "It takes too much memory, or never ends.";
        }
        host.FrameSeconds = Frame;
        if (!BatteryManager.IsRunning && couldQuit) fault = "Somebody could quit on the last page, though everything was done.";
        if (CountErrors() > errors) fault = string.Join(' ', host.Problems.Where(IsError).Skip(errors).Select(problem => problem.Message));
        found = (countAnswers(), BatteryManager.IsRunning ? countAnswers() : CountLogs() - logs);
        if (BatteryManager.IsRunning)
        {
            BatteryManager.AbortBattery();
            host.Run(1);
        }
        while (ModalDialog.IsShown)
        {
            ModalDialog.CloseCurrentModal();
            host.StepFrame();
        }
        return fault;
    }

    /// <summary>Whether the page of a task that was read last had a way out beside its button.</summary>
    /// <param name="before">What holds while there is nothing to read or to press.</param>
    private bool CouldQuit(bool before)
    {
        if (host.Scenes.GetAll<QuickPresses>(inactive: true).FirstOrDefault() is not { } room) return false;
        return host.Scenes.Find("Page/Bottom/Continue") is null
            ? before && !room.Node.GetAll<Touchable>().Any(thing => thing is not Control { Usable: false })
            : host.Scenes.GetAll<Button>().Any(button => button is { Running: true, ComesLast: true });
    }

    /// <summary>Most tasks let everybody go on. Some want to be done right.</summary>
    private static (Func<bool> Act, Func<int> CountAnswers) Invite(HeadlessHost host, BatteryStageInfo stage)
    {
        if (stage is UFOStageInfo) return Ask(new RirPlayer(host, byTouch: true), player => player.Diary.Count);
        if (stage is RizUruRezeStageInfo) return Ask(new RizUruRezePlayer(host, byTouch: true), player => player.Diary.Count);
        if (stage is CancellationTaskStageInfo) return Ask(new D2Participant(host), participant => participant.Diary.Count);
        var hasty = new HastyParticipant(host);
        return (hasty.Act, () => hasty.Answers);
    }

    private static (Func<bool>, Func<int>) Ask<T>(T participant, Func<T, int> countAnswers) where T : Participant
    {
        return (Act, () => countAnswers(participant));

        bool Act()
        {
            var before = countAnswers(participant);
            var acted = false;
            try
            {
                participant.PlayUntil(() => acted || !(acted = true));
            }
            catch (Exception surprise) when (surprise is TimeoutException or KeyNotFoundException)
            {
                // With some settings they wait longer than usual, or what they want to press goes before they do.
            }
            return countAnswers(participant) > before;
        }
    }

    private static bool IsError(LogEntry problem) => problem.Level == LogLevel.Error;

    private int CountErrors() => host.Problems.Count(IsError);

    /// <summary>The logs of tasks. Each battery has one of its own in any case.</summary>
    private static int CountLogs() =>
        Path.Combine(Folders.Data, "Logs", "Converted") is var folder && Directory.Exists(folder)
            ? Directory.EnumerateFiles(folder, "*", SearchOption.AllDirectories).Count(file => !file.Contains("_BatteryLog_"))
            : 0;
}

/// <summary>Presses whatever there is to press, without reading any of it.</summary>
internal sealed class HastyParticipant(HeadlessHost host)
{
    /// <summary>Whoever has pressed so often on a page that stays has nothing to do but wait.</summary>
    private const int Patience = 100;

    private readonly Random random = new(1);
    private HashSet<Touchable> seen = [];
    private int inVain;

    /// <summary>How often something was pressed in a task itself, not on a page of text.</summary>
    public int Answers { get; private set; }

    /// <summary>Presses one thing that was there a frame ago, too: nobody is faster.</summary>
    /// <returns>Whether there was anything to do.</returns>
    public bool Act()
    {
        HashSet<Touchable> offered = [.. host.Scenes.GetAll<Touchable>().Where(CanBePressed)];
        Touchable[] known = [.. offered.Where(seen.Contains)];
        seen = offered;
        if (known.Length == 0) return offered.Count > 0;

        var chosen = known[random.Next(known.Length)];
        var corners = chosen.Node.WorldCorners();
        var middle = (corners[0] + corners[2]) / 2;
        host.PointerDown(middle, host.Pointer);
        if (chosen.Node.Name == "Card")
        {
            // Cards are swiped to one of the sides.
            middle += new Vector2(random.Next(2) == 0 ? -150 : 150, random.Next(2) == 0 ? -90 : 90);
            host.PointerMove(middle, host.Pointer);
        }
        host.PointerUp(middle, host.Pointer);
        var isAnswer = chosen.Node.GetAbove<QuickPresses>() is not null;
        if (isAnswer) Answers++;
        inVain = isAnswer ? 0 : inVain + 1;
        return inVain < Patience;
    }

    /// <summary>The buttons that leave a task come last.</summary>
    private static bool CanBePressed(Touchable thing) => thing.Running && thing is not Control { Usable: false } and not Control { ComesLast: true };
}
