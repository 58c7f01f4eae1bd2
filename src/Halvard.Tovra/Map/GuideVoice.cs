using Brisel.Stimuli;
using Quarl.Audio;
using Quarl.Data;
using Quarl.Host;
using Recording = Brisel.Stimuli.Recording;

namespace Halvard.Tovra;

/// <summary>
/// Speaks what the guide says, in the language of the app: <c>voice.Say("Map_NthPlay")</c>. Her bubble does so with each line that it
/// shows. Lines without a recording, as those that name somebody, are only read.
/// </summary>
internal sealed class GuideVoice : Component
{
    /// <summary>In dB SPL: as loud as somebody across the table.</summary>
    private const double Level = 65;

    /// <summary>In seconds.</summary>
    private const double FadeTime = 0.5;

    public static readonly Setting Voice =
        Setting.Flag("TovraVoice", "Games: Voice", preset: true).Explained("Speaks what the guide on the map says, and the instructions of the games.");

    private readonly QuarlClipPlayer player = new() { IsBackground = true };
    private bool isOn;
    private Task<IQuarlStream?>? next;

    /// <summary>Speaks a line once the one before has faded away.</summary>
    /// <param name="keys">Of its text. The first that has a recording is spoken.</param>
    public void Say(params IReadOnlyList<string> keys)
    {
        Stop();
        if (!isOn) return;
        var module = ModuleLibrary.Get(ModuleType.Guide);
        var arrival = ModuleLibrary.FindInstallation(module)?.Task;
        var folder = GameLanguage.Current.Voice;
        next = Work.Run(async () =>
        {
            if (arrival is not null) await Task.WhenAny(arrival);
            return Load(keys.Select(key => module.Find($"{folder}/{key}.ogg")).FirstOrDefault(file => file is not null));
        });
    }

    /// <summary>Lets the voice fade away.</summary>
    public void Stop()
    {
        next = null;
        player.FadeOut(FadeTime);
    }

    protected override void OnCreated()
    {
        Node.Add(player);
        SettingsStore.Declare(GameMusic.Settings);
        isOn = Engine.Sound.Present && Voice.IsOn;
        if (isOn) BringRecordings();
    }

    protected override void OnFrame()
    {
        if (next is not { IsCompletedSuccessfully: true } || player.IsPlaying) return;
        if (next.Result is { } line) player.PlayStream(line);
        next = null;
    }

    /// <summary>Another version of the program may say something else, so they come anew each time it runs. A laboratory's own ones stay.</summary>
    private static void BringRecordings()
    {
        var module = ModuleLibrary.Get(ModuleType.Guide);
        if (!ModuleLibrary.Own.Modules.ContainsKey(module.Type) || ModuleLibrary.FindInstallation(module) is not null) return;
        if (!module.FindOrigins().HasFlag(ModuleOrigins.Laboratory)) ModuleLibrary.Install(module);
    }

    private static IQuarlStream? Load(string? path)
    {
        try
        {
            return Recording.Load(path) is { } line ? FinishedSound.AtLevel(line, Level) : null;
        }
        catch (StreamCompositionException failure)
        {
            Log.Warning($"The guide stays silent: {failure.Message}");
            return null;
        }
    }
}
