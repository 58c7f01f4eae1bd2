/*
 * Lists the modules that the program knows, and keeps track of the installations that bring them
 * onto the device. Initialize stores the material that the program can offer itself, then lets
 * each module recover from an interrupted installation. Tasks look a module up with Get and find
 * their files through it, while Install starts an installation or hands out the one still running.
 * The list is fixed; the own material and the installations change, and sit together in one State
 * behind Current.
 */
using Quarl.Host;

namespace Brisel.Stimuli;

/// <summary>Writes all files of a module, as tasks look for them, into an empty folder.</summary>
public delegate Task WriteModule(string folder, IProgress<float>? progress, CancellationToken abort);

/// <summary>What the program can offer itself.</summary>
/// <param name="Files">Single files, by the addresses that stages have at first.</param>
public sealed record OwnMaterial(IReadOnlyDictionary<ModuleType, WriteModule> Modules, IReadOnlyDictionary<string, Func<byte[]>> Files);

/// <summary>All modules, and those on their way.</summary>
public static class ModuleLibrary
{
    private const string Voice = "Computer voice, to try the tasks with; put your recordings here for research";
    private const string Drawn = "Drawn by computer, to try the tasks with; put your pictures here for research";

    private static readonly PerHost<State> Current = new(() => new());

    /// <summary>
    /// The names at the end of an entry must fit what the libraries ask for: GetDigitClip builds
    /// Digit_{digit:D2}.wav, so digit 1 is Digit_01.wav, and picture 1 of the quiz is pic0001.jpg.
    /// Both CoordinateResponse modules share the folder CRMCorpus and differ by their parts.
    /// </summary>
    public static IReadOnlyList<Module> All { get; } =
    [
        Sentences(ModuleType.CoordinateResponse_EN, "Colors and numbers, English", "Talker"),
        Sentences(ModuleType.CoordinateResponse_SP, "Colors and numbers, Spanish", "TalkerSP"),
        new(ModuleType.DichoticSentences_EN, "Sentences for two ears, English", Voice, "DSI/DSI English Audio", "Brisel/Modules/DSI.zip", "DSI_1.wav"),
        new(ModuleType.DichoticSentences_SP, "Sentences for two ears, Spanish", Voice, "DSI/DSI Spanish Audio", "Brisel/Modules/DSI_SP.zip", "DSI_SP1.wav"),
        new(
            ModuleType.TENoise, "Threshold-equalizing noise", "Computed, to try the tasks with; put your recording here for research",
            "PreBuiltNoise", "Brisel/Modules/TEN+noise+HDA-200.wav", "TEN noise HDA-200.wav"),
        new(ModuleType.Digits_EN, "Digits, English", Voice, "Digits/EN", "Brisel/Modules/Digits.zip", "Digit_01.wav"),
        new(ModuleType.Digits_SP, "Digits, Spanish", Voice, "Digits/SP", "Brisel/Modules/Digits_SP.zip", "Digit_01.wav"),
        new(
            ModuleType.ACT, "Word pairs, questions, stories, and pictures to name", Voice, "ACT", "Brisel/Modules/ACT.zip",
            "1A-*.wav", "Q1*.ogg", "Story1*.ogg", "Boston01-*.png", "NewBoston01-*.png"),
        new(ModuleType.AVDAT_EN, "Digits to hear or see, English", Voice, "AVDAT/EN", "Brisel/Modules/AVDAT.zip", "Digit_01.wav"),
        new(ModuleType.AVDAT_SP, "Digits to hear or see, Spanish", Voice, "AVDAT/SP", "Brisel/Modules/AVDAT_SP.zip", "Digit_01.wav"),
        new(
            ModuleType.LetterNumber, "Letters and numbers", Voice, "LetterNumberAudio", "Brisel/Modules/LetterNumberAudio.zip",
            "Male_Audio/1.wav", "Female_Audio/1.wav"),
        new(ModuleType.ER40, "Faces with emotions", Drawn, "ER40Stimuli", "Brisel/Modules/ER40Stimuli.zip", "Happy/Happy 1.png"),
        new(
            ModuleType.KnowledgeBuilder, "Pictures for the quiz", Drawn, "KnowledgeBuilderStimuli", "Brisel/Images/kbpictures.zip", "pic0001.jpg"),
        new(
            ModuleType.MatrixReasoning, "Problems for the matrix task", "Made up by computer, and not tried on people before; put your own here",
            "", Archive: null, "*.png")
        {
            Parts = ["MatrixReasoning", "MRTutorial"],
        },
        new(
            ModuleType.Guide, "What the guide of the games says", "Computer voice; put your recordings here for another one", "Guide",
            Archive: null, "EN/*.ogg", "ES/*.ogg"),
    ];

    public static OwnMaterial Own => Current.Value.Own;

    /// <summary>Says what the program can offer itself, and finishes what a crash has interrupted.</summary>
    public static void Initialize(OwnMaterial own)
    {
        // Stored before the loop, so that a recovery that reads Own gets this material and not the
        // empty one.
        Current.Value.Own = own;
        foreach (var module in All) ModuleInstallation.Recover(module);
    }

    /// <summary>
    /// Searches the list from its start and throws an InvalidOperationException for a type without
    /// an entry, such as ModuleType.MAX. A new type therefore needs its entry in All first.
    /// </summary>
    public static Module Get(ModuleType type) => All.First(module => module.Type == type);

    /// <summary>The module's installation that runs, or that was the last to end.</summary>
    public static ModuleInstallation? FindInstallation(Module module) => Current.Value.Installations.GetValueOrDefault(module.Type);

    /// <summary>Brings a module onto this device, in the place of what is there. Who asks again meanwhile gets the same installation.</summary>
    public static ModuleInstallation Install(Module module) => FindInstallation(module) is { Task.IsCompleted: false } running
        ? running
        : Current.Value.Installations[module.Type] = new(module);

    /// <summary>
    /// Makes a part for each of eight talkers: Talker0 to Talker7, or TalkerSP0 to TalkerSP7.
    /// SpatialReleaseLibrary builds the same folder names from the talker's number, so both must
    /// change together. The {0} in the address isn't filled in here.
    /// </summary>
    private static Module Sentences(ModuleType type, string title, string talker) =>
        new(type, title, Voice, "CRMCorpus", "Brisel/Modules/{0}.zip", "*.wav")
        {
            Parts = [.. Enumerable.Range(0, 8).Select(number => $"{talker}{number}")],
        };

    private sealed class State
    {
        /// <summary>
        /// Starts with two empty dictionaries, so that Own can be read before Initialize and is not
        /// null.
        /// </summary>
        public OwnMaterial Own { get; set; } = new(new Dictionary<ModuleType, WriteModule>(), new Dictionary<string, Func<byte[]>>());

        /// <summary>
        /// Holds one entry per type. An ended installation stays, even a failed one, so that
        /// FindInstallation can still report it until Install puts a new one in its place.
        /// </summary>
        public Dictionary<ModuleType, ModuleInstallation> Installations { get; } = [];
    }
}
