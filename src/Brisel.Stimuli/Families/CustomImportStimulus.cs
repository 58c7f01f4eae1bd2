/*
 * Plays a WAV file from the "Modules/Custom" folder as the sound of an interval. An import scheme
 * names the file for the target or the standard, and the renderer turns the name into a path
 * inside the folder, loads it and levels it. The name comes from fixed settings, a controlled
 * property or a script. The scripted scheme asks its script for both names when a trial begins and
 * stores them, so that building an interval only reads strings. Its Initialize must therefore come
 * before the trial phase.
 */
using Quarl.Audio;
using Quarl.IO;
using Quarl.Parameters;
using Quarl.Scripting;

namespace Brisel.Stimuli;

[PropertyChoiceTitle("Custom Import")]
[PropertyChoiceInfo("Import a custom WAV file stimulus from \"Modules/Custom/\" in the filesystem.")]
[FoundBy("recording, sound file, speech, voice, words, music")]
public sealed class CustomImportStimulus : StimulusBase
{
    [AppendSelection(typeof(FixedImportScheme), typeof(ScriptedImportScheme), typeof(ControlledImportScheme))]
    public IImportScheme ImportScheme { get; set; } = null!;

    public override SoundBase ConstructSound() => new CustomImportRenderer(this);
}

internal sealed class CustomImportRenderer(CustomImportStimulus stimulus) : SoundBase(stimulus)
{
    public static string Folder => DataManagement.PathForDataSubDirectory("Modules", "Custom");

    /// <summary>Where a recording is, or should be; null if that isn't in the folder.</summary>
    public static string? FindPath(string name)
    {
        // The full path is worked out before the check because a name may hold ".." or be rooted,
        // and Path.Combine drops the folder for a rooted name. "a/../test.wav" ends up in the
        // folder, while "../test.wav" gives null.
        var path = Path.GetFullPath(Path.Combine(Folder, name));
        // The separator keeps out a neighbour such as "Custom2/test.wav", which begins with the
        // same letters. Folder has to be a full path without a separator at its end, or nothing
        // would match.
        return path.StartsWith(Folder + Path.DirectorySeparatorChar, StringComparison.Ordinal) ? path : null;
    }

    protected override IQuarlStream BuildBuffer(bool target, int index)
    {
        var name = stimulus.ImportScheme.GetFilepath(target);
        var path = FindPath(name) ?? throw stimulus.Refuse($"Sounds are imported only from {Folder}, and not \"{name}\".");
        if (!WaveEncoding.LoadQuarlStream(path, out var stream)) throw stimulus.Refuse($"Unable to load WAV file: {path}");
        // Only a failure to compose the stream becomes a refusal that names the file. Other
        // exceptions pass through.
        try
        {
            return stream.StandardizeRMS();
        }
        catch (StreamCompositionException failure)
        {
            throw stimulus.Refuse($"Unable to play WAV file: {path}\n{failure.Message}");
        }
    }
}

[PropertyGroupTitle("Import Scheme")]
[PropertyGroupInfo("How the file is chosen.")]
public interface IImportScheme : IPropertyGroup
{
    /// <summary>The file's name, maybe with subfolders.</summary>
    string GetFilepath(bool target);
}

[StringFieldDisplay("Value", "Filepath", "test.wav")]
[StringFieldDisplay("StandardValue", "Filepath", "standard.wav")]
public sealed class FixedImportScheme : TargetValueStore<string>, IImportScheme, IVerifiedGroup
{
    /// <summary>Whether the test ends the battery without this recording. Which one a variable names is known too late to refuse it.</summary>
    private bool NeedsValue => ValueKey == "" && this.GetAbove<StimulusBase>()?.ApplyToTargetInterval != false;

    /// <summary>
    /// Nulls are dropped first. False sorts before true, so a fault that stops the run is shown
    /// ahead of one that lets it run, and on a tie the one of Value wins.
    /// </summary>
    public SettingsFault? FindFault() =>
        new[] { FindFault(Value, NeedsValue), FindFault(Standard, isNeeded: false) }.OfType<SettingsFault>().MinBy(fault => fault.LetsRun);

    public string GetFilepath(bool target) => GetValue(target);

    private static SettingsFault? FindFault(string name, bool isNeeded)
    {
        // A name that leads out of the folder is reported like a file that is missing.
        if (CustomImportRenderer.FindPath(name) is not { } path || !File.Exists(path))
        {
            return new($"The recording \"{name}\" isn't in {CustomImportRenderer.Folder}.") { LetsRun = !isNeeded };
        }
        // A count of 2 gives the message, and a count of 1 passes.
        return WaveEncoding.CountChannels(path) is > 1 and var channels
            ? $"The recording \"{name}\" has {channels} channels. Please save it with one channel, as mono."
            : null;
    }
}

[StringFieldDisplay("StandardValue", "Filepath", "standard.wav")]
public sealed class ControlledImportScheme : ControlledStringProperty, IImportScheme
{
    public string GetFilepath(bool target) => GetValue(target);
}

[PropertyChoiceTitle("Scripted")]
[PropertyChoiceInfo(
    "Scripts govern the selection of stimulus files.\nInitialize will be called before running the task.\nBetween each trial, NextTrial will "
    + "be called, followed by GetFilepath(true) and GetFilepath(false), to cache the result.")]
public sealed class ScriptedImportScheme : RandomizingStimulusPropertyGroup, IImportScheme, IBescriptedPropertyGroup
{
    /// <summary>
    /// Declares the three functions that Parse asks for below. A change to a name or parameter
    /// there has to be made here too.
    /// </summary>
    public const string DefaultScript = """
        //Initialize the Scripted Import Stimulus
        void Initialize() { }

        //Notification that we are generating a new trial
        void NextTrial() { }

        //Determine file to load
        string GetFilepath(bool target)
        {
            if (target)
            {
                return "TargetTest.wav";
            }
            else
            {
                return "ExampleTest.wav";
            }
        }
        """;

    /// <summary>
    /// These signatures serve both the parsing and the calls, which take their names from them.
    /// </summary>
    private static readonly FunctionSignature Start = new("Initialize");
    private static readonly FunctionSignature NextTrial = new("NextTrial");
    private static readonly FunctionSignature Choice = new("GetFilepath", typeof(string), new ArgumentData("target", typeof(bool)));

    // Intervals are built side by side, each on its own thread.
    private readonly ThreadLocal<string?> fileOfInterval = new();
    /// <summary>
    /// Null until Initialize has run. Until then InitiatePhase chooses nothing, and both file names
    /// stay empty.
    /// </summary>
    private Script? script;
    private ScriptRuntimeContext context = null!;
    private string targetFile = "";
    private string standardFile = "";

    [ScriptFieldDisplay("Script", DefaultScript)]
    [FieldInfo("Says which sound file each trial plays.")]
    public string Script { get; set; } = "";

    public int InitPriority => 2;

    /// <summary>Only the log can tell which of its files a script has chosen.</summary>
    public override IReadOnlyList<string> DrawnValues => fileOfInterval.Value is { } file ? [file] : [];

    public void Initialize(GlobalRuntimeContext globalContext)
    {
        script = Parse();
        context = script.PrepareScript(globalContext);
        script.ExecuteFunction<object?>(Start.Name, context);
    }

    /// <summary>Chooses the files of a trial, on the one thread that may run scripts.</summary>
    public override void InitiatePhase(GenerationPhase phase)
    {
        // The value belongs to the calling thread, so this clears only that thread's last file.
        // Without it, DrawnValues could report the file of an earlier interval.
        if (phase == GenerationPhase.Interval) fileOfInterval.Value = null;
        if (phase != GenerationPhase.Trial || script is null) return;
        // NextTrial runs first, so that the script can prepare the choice. The target is asked for
        // before the standard, an order that a script with its own state can notice.
        script.ExecuteFunction<object?>(NextTrial.Name, context);
        targetFile = script.ExecuteFunction<string>(Choice.Name, context, true);
        standardFile = script.ExecuteFunction<string>(Choice.Name, context, false);
    }

    /// <summary>
    /// Stores the name for DrawnValues and returns it in one step, without running the script.
    /// </summary>
    public string GetFilepath(bool target) => fileOfInterval.Value = target ? targetFile : standardFile;

    public void UpdateStateVarRectifier(InputRectificationContainer rectifier) => rectifier.Register(Parse());

    private Script Parse() => ScriptParser.LexAndParseScript(Script, Start, NextTrial, Choice);
}
