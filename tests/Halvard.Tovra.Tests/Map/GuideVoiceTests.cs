/*
 * Checks what can be heard of the guide by looking at the samples that the host has played. The
 * constructor registers the recordings as a module, a test adds the voice to the scene, lets it
 * speak and runs the host for some seconds, and IsHeard then searches the end of the sound for
 * anything but silence.
 */
using Brisel.Material;
using Brisel.Stimuli;
using Quarl.Data;
using Quarl.Host;

namespace Halvard.Tovra.Tests;

public sealed class GuideVoiceTests : IDisposable
{
    private readonly HeadlessHost host = new();
    private readonly GuideVoice voice = new();

    public GuideVoiceTests() => ModuleLibrary.Initialize(
        new(new Dictionary<ModuleType, WriteModule> { [ModuleType.Guide] = Recordings.WriteGuide }, new Dictionary<string, Func<byte[]>>()));

    public void Dispose() => host.Dispose();

    [Fact]
    public void A_line_ends_softly_before_the_next_one_begins()
    {
        host.Show(root => root.Add(voice));
        // The recordings are installed in the background, and a line can only be heard once that
        // is done.
        host.Await(ModuleLibrary.FindInstallation(ModuleLibrary.Get(ModuleType.Guide))!.Task);
        // The first name has no recording, so the second is spoken instead.
        voice.Say("Nobody has recorded this", "Map_FirstPlay2");
        host.Run(2);
        Assert.True(IsHeard(1));

        voice.Say("Map_FirstPlay1");
        // This replaces the line asked for just before, and as it has no recording, only the
        // fading end of the old one remains.
        voice.Say("Nobody has recorded this");
        host.Run(0.3);
        Assert.True(IsHeard(0.3));
        host.Run(0.7);
        // One second has passed since, so this covers the time from 0.6 seconds on.
        Assert.False(IsHeard(0.4));

        GameLanguage.Choose(GameLanguage.Find("es")!);
        voice.Say("Map_FirstPlay3");
        host.Run(1);
        // Looks back less far than the second since Say, so what is heard belongs to the new
        // language.
        Assert.True(IsHeard(0.8));
        voice.Stop();
        host.Run(1);
        Assert.False(IsHeard(0.4));
        Assert.Empty(host.Problems);
    }

    [Fact]
    public void Who_wants_no_voice_hears_none()
    {
        SettingsStore.Declare(GameMusic.Settings);
        SettingsStore.SetSetting("TovraVoice", false);
        host.Show(root => root.Add(voice));
        voice.Say("Map_FirstPlay2");
        host.Run(2);
        Assert.False(IsHeard(2));
    }

    /// <summary>Whether there was a sound in the last seconds.</summary>
    private bool IsHeard(double seconds) => host.Played[^(int)(seconds * 88200)..].Any(sample => sample != 0);
}
