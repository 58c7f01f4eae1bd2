using Brisel.Shell;
using Brisel.Testing;
using Quarl.Audio;
using Quarl.Audio.Audiometry;
using Quarl.Data;
using Quarl.Host;
using static Quarl.Audio.Audiometry.AudiometricCalibration;

namespace Brisel.Tasks.Psychoacoustic.Tests;

/// <summary>An operator has the headphones measured, and then somebody is tested with them.</summary>
public sealed class MeterTests : IDisposable
{
    private readonly TaskHost task = new(2048, 1280);
    private readonly HeadlessHost host;
    private readonly CouplerMeter meter;
    private PodCalibrationPanel panel = null!;

    public MeterTests()
    {
        host = task.Host;
        (host.SoundMemory, host.FrameSeconds) = (60, 0.05);
        meter = new(host);
        Administrator.LogIn();
        RETSPLManager.DeserializeAll();
        Initialize();
        Open();
    }

    public void Dispose()
    {
        task.Dispose();
        meter.Dispose();
    }

    [Fact]
    public void Both_ears_are_calibrated_although_the_room_is_noisy_for_a_time()
    {
        Connect("Calibrate");
        host.Press("Continue");
        host.Run(100);
        meter.Noise = 60;
        host.Run(30);
        meter.Noise = 15;
        host.Run(100);
        meter.Failures = 6;
        GoOnWithRight();
        host.RunUntil(() => host.Shows("Calibration completed successfully."), limit: 20000);

        var profile = GetCustomCalibration()!;
        foreach (var ear in (AudioChannel[])[AudioChannel.Left, AudioChannel.Right])
        {
            foreach (var frequency in (double[])[1000, 8000])
            {
                for (var level = 20; level <= 80; level += 5)
                {
                    var rms = profile.GetRMS(CalibrationSet.PureTone, frequency, level, ear);
                    var heard = CouplerMeter.LevelOf(ear, frequency) + 20 * Math.Log10(rms / 0.03125) - profile.TransducerProfile.GetRETSPL(frequency);
                    Assert.Equal(level, heard, frequency < 8000 ? 1.0 : 2.0);
                }
            }
        }
    }

    private void Open()
    {
        host.Show(root =>
        {
            root.Add(new Box { Tint = Theme.Background });
            panel = root.Add("Room").Fill(650, 64, 64, 64).AsCard().Add("Page").Fill().Add(new PodCalibrationPanel { Frequencies = [1000, 8000], MeterPort = meter.Port });
        });
        SubFrame.Switch(null, panel);
        host.Run(0.5);
    }

    /// <summary>Begins a procedure, and goes through its pages up to the left earphone.</summary>
    private void Connect(string procedure)
    {
        host.Press(procedure);
        host.Run(0.5);
        if (host.Shows("Connect Pod"))
        {
            host.Press("Continue");
            host.Run(0.5);
            host.Press("Use the program");
            host.Run(0.5);
        }
        foreach (var (field, text) in new[] { ("Address", "127.0.0.1"), ("Password", "secret") })
        {
            host.Press($"{field} field");
            host.Type(text);
        }
        host.Press("Continue");
        host.RunUntil(() => host.Shows("Prepare Left"));
        meter.Ear = AudioChannel.Left;
    }

    private void GoOnWithRight()
    {
        host.RunUntil(() => host.Shows("Prepare Right (Red) headphone"), limit: 20000);
        meter.Ear = AudioChannel.Right;
        host.Press("Continue");
    }
}
