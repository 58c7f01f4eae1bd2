using System.Text.Json.Nodes;
using Brisel.Laboratory;
using Quarl.Audio;
using Quarl.Audio.Visualization;
using Quarl.Data.Tests;
using Quarl.Host;

namespace Brisel.Tasks.Psychoacoustic.Tests;

/// <summary>A sound level meter whose microphone hears what one earphone makes of the sound, and the room.</summary>
internal sealed class CouplerMeter : IDisposable
{
    private static readonly string[] Labels =
    [
        "200 Hz", "250 Hz", "315 Hz", "400 Hz", "500 Hz", "630 Hz", "800 Hz", "1 kHz", "1.25 kHz", "1.6 kHz", "2 kHz", "2.5 kHz", "3.15 kHz",
        "4 kHz", "5 kHz", "6.3 kHz", "8 kHz", "10 kHz", "12.5 kHz", "16 kHz",
    ];

    /// <summary>The true middles of the bands, which their names only round: ten to a decade.</summary>
    private static readonly double[] Bands =
        [.. Labels.Select(label => Math.Pow(10, Math.Round(10 * Math.Log10(MeterBand.Read(label).Frequency)) / 10))];

    private readonly HeadlessHost host;
    private readonly LocalServer server;

    public CouplerMeter(HeadlessHost host)
    {
        this.host = host;
        server = new(Answer);
    }

    public int Port => new Uri(server.Url).Port;

    /// <summary>Which earphone lies on the coupler; none if it has fallen off.</summary>
    public AudioChannel? Ear { get; set; } = AudioChannel.Left;

    /// <summary>In each third of an octave, in dB SPL.</summary>
    public double Noise { get; set; } = 15;

    /// <summary>How much the meter shows above the true level, in dB.</summary>
    public double Error { get; set; }

    /// <summary>How many of the bands the meter has, from the lowest on.</summary>
    public int BandCount { get; set; } = Labels.Length;

    /// <summary>Whether the meter doesn't name its lowest band, so that each seems to be the next.</summary>
    public bool NamesAreOff { get; set; }

    /// <summary>How many of the next readings fail.</summary>
    public int Failures { get; set; }

    public IEnumerable<Request> Requests => server.Requests;

    /// <summary>What each earphone makes of an RMS of 0.03125, in dB SPL.</summary>
    public static double LevelOf(AudioChannel ear, double frequency) => (ear == AudioChannel.Left ? 94 : 97) - (frequency > 4000 ? 9 : 0);

    public void Dispose() => server.Dispose();

    private Reply Answer(Request request)
    {
        if (request.Headers.GetValueOrDefault("authorization") != "Basic YWRtaW46c2VjcmV0") return new(401);
        if (request.Method == "PUT") return request.Path == "/Remote/Commands/LoadTemplateCommand" ? new(400) : new();
        if (request.Path == "/Remote/Setup")
        {
            return Give(
                new JsonObject { ["Name"] = "LACZeqBandwidth", ["Value"] = 3 },
                new JsonObject { ["Name"] = "LACZeqLowerFrequency", ["ValueDomain"] = new JsonArray([.. Labels[(NamesAreOff ? 1 : 0)..15]]) },
                new JsonObject { ["Name"] = "LACZeqHigherFrequency", ["ValueDomain"] = new JsonArray([.. Labels[5..BandCount]]) });
        }
        if (Failures > 0)
        {
            Failures--;
            return new(503);
        }
        var levels = Array.ConvertAll(Listen()[..BandCount], level => level + Error);
        return Give(new JsonObject
        {
            ["Value"] = request.Body.Contains("CPBLACZF")
                ? new JsonArray([.. levels.Select(level => (JsonNode)(int)Math.Round(100 * level))])
                : (int)Math.Round(100 * Sum(levels)),
        });
    }

    private static Reply Give(params JsonArray parameters) => new(200, new JsonObject { ["Parameters"] = parameters }.ToJsonString());

    private static double Sum(params IEnumerable<double> levels) => 10 * Math.Log10(levels.Sum(level => Math.Pow(10, level / 10)));

    private double[] Listen()
    {
        var heard = Ear is { } ear ? host.PlayedWithin(0.2).Where((_, i) => i % 2 == (int)ear).ToArray() : [];
        var power = heard.Sum(sample => (double)sample * sample) / Math.Max(1, heard.Length);
        if (power == 0) return [.. Bands.Select(_ => Noise)];
        var spectrum = Array.ConvertAll(PowerSpectralDensity.Decompose(heard), level => Math.Pow(10, level / 10));
        var whole = spectrum.Sum();
        return
        [
            .. from band in Bands
               let inBand = spectrum.Select((part, i) => part * Pass((i + 0.5) * 22050 / spectrum.Length / band)).Sum()
               select Sum(Noise, LevelOf(Ear!.Value, band) + 10 * Math.Log10(power * inBand / whole / (0.03125 * 0.03125))),
        ];
    }

    /// <summary>What a standard filter lets through of the power of a tone, whose frequency is a multiple of the band's.</summary>
    private static double Pass(double ratio) => 1 / (1 + Math.Pow((ratio - 1 / ratio) / (Math.Pow(10, 0.05) - Math.Pow(10, -0.05)), 6));
}
