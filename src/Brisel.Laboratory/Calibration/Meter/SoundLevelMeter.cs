using System.Text;
using System.Text.Json.Nodes;
using Brisel.Shell;
using Quarl.Host;
using Quarl.Web;
using Quarl.Web.Utility;

namespace Brisel.Laboratory;

/// <summary>
/// A sound level meter in the network, which measures what an earphone gives on a coupler. Levels are in dB SPL. What goes wrong is
/// logged, and ends in an answer that says so: false, or not a number.
/// </summary>
public sealed class SoundLevelMeter
{
    /// <summary>The meter as it sends it, in hundredths of a decibel.</summary>
    private const string Broadband = "LACF(100ms)", PerBand = "CPBLACZF(100ms)";

    /// <summary>Seconds within which the meter has to answer: while it sets itself up, and while it measures.</summary>
    private const int SetupLimit = 20, ReadingLimit = 2;

    /// <summary>How many readings in a row may stay without an answer.</summary>
    private const int MostSilences = 3;

    private readonly string address;
    private readonly Dictionary<string, string> headers;
    private readonly Lazy<LocalLogger>? ownLog;

    /// <param name="exhaustiveLogging">Keeps a file with everything that the meter is asked.</param>
    public SoundLevelMeter(MeterAddress address, string userName, string password, bool exhaustiveLogging, int port = 80)
    {
        this.address = $"http://{address}:{port}";
        headers = new() { ["authorization"] = "Basic " + Convert.ToBase64String(Encoding.UTF8.GetBytes($"{userName}:{password}")) };
        if (exhaustiveLogging) ownLog = new(() => new("PodLogs", "SLM"));
        Note($"SLM Instantiated for ip {address}");
    }

    /// <summary>Those of the meter, from low to high.</summary>
    public IReadOnlyList<MeterBand> Bands { get; private set; } = [];

    /// <summary>Prepares the meter for third octaves on one of its channels, and learns which bands it has.</summary>
    public Task<bool> Connect(string channel, CancellationToken cancel) => Try("Connecting to SLM", false, async () =>
    {
        Note($"SLM connecting to channel {channel}");
        var template = await Send(HttpMethod.Put, "/Remote/Commands/LoadTemplateCommand", new() { ["Value"] = "\\CPB" }, SetupLimit, cancel);
        if (template.StatusCode == 400)
        {
            Warn("Connect SLM technically responded with error code 400, but it often completes anyway. Waiting.");
            await Task.Delay(TimeSpan.FromSeconds(5), Time.Provider, cancel);
        }
        else if (!IsAnswered(template, "Connect LoadTemplateCommand"))
        {
            return false;
        }

        JsonObject setup = new() { ["Parameters"] = new JsonArray(Parameter("CPBBandwidth", "ThirdOctaves"), Parameter("ChannelUsed", channel)) };
        if (!IsAnswered(await Send(HttpMethod.Put, "/Remote/Setup", setup, SetupLimit, cancel), "SetParams PUT Setup Command")) return false;
        if (!await ReadBands(cancel)) return false;
        Note("Connection Success");
        return true;
    });

    /// <summary>The level of the band in which a tone lies, as a mean over some seconds.</summary>
    public Task<double> GetToneLevelSPL(double frequency, double duration, CancellationToken cancel) =>
        Try($"GetToneLevel {frequency} Hz {duration} s", double.NaN, () => ReadBand($"Tone {frequency} Hz", frequency, duration, cancel));

    /// <summary>The level of a narrow noise, as a mean over some seconds: what the band around its middle hears of it.</summary>
    public Task<double> GetNarrowBandLevelSPL(double lowerFrequency, double upperFrequency, double duration, CancellationToken cancel) => Try(
        $"GetNarrowBandLevel {lowerFrequency} Hz to {upperFrequency} Hz {duration}s", double.NaN,
        // Unless it is rounded, the middle of a noise around the highest band may lie above that.
        () => ReadBand(
            $"NarrowBand {lowerFrequency} Hz to {upperFrequency} Hz", Math.Round(Math.Sqrt(lowerFrequency * upperFrequency), 3), duration, cancel));

    /// <summary>The level of all that the meter hears.</summary>
    public Task<double> GetBroadBandLevelSPL(double duration, CancellationToken cancel) =>
        Try($"GetBroadBandLevel {duration} s", double.NaN, () => Average("BroadBand", Broadband, value => value!.AsValue(), duration, cancel));

    /// <summary>Lets the meter's own recording pause or go on.</summary>
    public Task<bool> ToggleRecording(CancellationToken cancel) => Command("ToggleRecording", "/Remote/Commands/PauseContinue", [], cancel);

    /// <summary>Deletes what the meter has recorded.</summary>
    public Task<bool> ResetRecording(CancellationToken cancel) => Command(
        "ResetRecording", "/Remote/Commands/Reset",
        new() { ["QueryUser"] = new JsonArray(new JsonObject { ["QueryAnswer"] = "Yes" }) }, cancel);

    private static JsonObject Parameter(string name, string value) => new() { ["Name"] = name, ["Value"] = value };

    private Task<bool> Command(string name, string path, JsonObject body, CancellationToken cancel) =>
        Try(name, false, async () => IsAnswered(await Send(HttpMethod.Put, path, body, SetupLimit, cancel), name));

    private async Task<bool> ReadBands(CancellationToken cancel)
    {
        const string context = "GetFrequencies POST Setup Command";
        string[] bounds = ["LACZeqLowerFrequency", "LACZeqHigherFrequency"];
        Bands = [];
        var answer = await Send(HttpMethod.Post, "/Remote/Setup", new()
        {
            ["ValueDomain"] = true,
            ["EnumAsInt"] = false,
            ["Parameters"] = new JsonArray([.. bounds.Select(name => new JsonObject { ["Name"] = name })]),
        }, SetupLimit, cancel);
        if (!IsAnswered(answer, context)) return false;
        var received = ((WebRequestResponseWithHandler)answer).DownloadAsJsonValue?["Parameters"] as JsonArray ?? [];
        var parameters = received.ToLookup(parameter => $"{parameter?["Name"]}");
        foreach (var other in parameters.Select(parameter => parameter.Key).Except(bounds))
        {
            Warn($"{context} Error: Received unexpected parameter {other}");
        }
        if (!bounds.All(parameters.Contains))
        {
            Warn($"{context} Error: Failed to receive all expected frequency data.");
            return false;
        }
        Bands =
        [
            .. bounds.SelectMany(name => parameters[name].Last()!["ValueDomain"]!.AsArray()).Select(label => $"{label}").Distinct()
                .Select(MeterBand.Read).OrderBy(band => band.Frequency),
        ];
        if (Bands.Count == 0) Warn($"{context} Error: No Data Received");
        return Bands.Count > 0;
    }

    private Task<double> ReadBand(string name, double frequency, double duration, CancellationToken cancel)
    {
        var band = MeterBand.FindNearest(Bands, frequency);
        return Average(name, PerBand, value => value![band]!.AsValue(), duration, cancel);
    }

    /// <summary>
    /// The mean of one reading a second. One that brings no level counts for its second; a meter that doesn't answer at all ends it.
    /// </summary>
    private async Task<double> Average(string name, string data, Func<JsonNode?, JsonValue> pick, double duration, CancellationToken cancel)
    {
        List<double> samples = [];
        var silences = 0;
        for (var second = 0; second < duration;)
        {
            await Task.Delay(TimeSpan.FromSeconds(1), Time.Provider, cancel);
            JsonObject question = new() { ["Value"] = true, ["Parameters"] = new JsonArray(new JsonObject { ["Name"] = data }) };
            var answer = await Send(HttpMethod.Post, "/Remote/Data", question, ReadingLimit, cancel);
            if (answer.StatusCode == 0)
            {
                if (++silences < MostSilences) continue;
                Warn($"{name}: the meter doesn't answer. {answer.Error}");
                return double.NaN;
            }

            (silences, second) = (0, second + 1);
            if (!IsAnswered(answer, $"{data} POST Data Command")) continue;
            if (((WebRequestResponseWithHandler)answer).DownloadAsJsonValue?["Parameters"]?[0]?["Value"] is { } value) samples.Add((double)pick(value) / 100);
            else Warn($"{data} POST Data Command Error: No Data Received");
        }

        if (samples.Count == 0) return double.NaN;
        Write(LogLevel.Info, $"{name}: {samples.Average():0.##}dB SPL");
        return samples.Average();
    }

    private async Task<WebRequestResponse> Send(HttpMethod method, string path, JsonObject body, int seconds, CancellationToken cancel)
    {
        const int largestAnswer = 1 << 20;
        var (url, text) = (address + path, body.ToJsonString());
        Note($"{method} '{url}' '{text}'");
        // Virtual time waits for it: the meter hears what is played now.
        var answer = await Work.Run(async () => method == HttpMethod.Put
            ? await Rest.PutRequestAsync(url, headers, text, seconds, cancel)
            : await Rest.PostRequestAsync(url, headers, text, "application/json", seconds, abortToken: cancel, largestAnswer: largestAnswer));
        cancel.ThrowIfCancellationRequested();
        return answer!;
    }

    private bool IsAnswered(WebRequestResponse answer, string what)
    {
        if (answer.Result == TransportResult.Success) return true;
        Warn($"{what} Error: {answer.Error}");
        return false;
    }

    private async Task<T> Try<T>(string context, T failed, Func<Task<T>> work)
    {
        try
        {
            return await work();
        }
        catch (OperationCanceledException)
        {
            return failed;
        }
        catch (Exception failure)
        {
            Warn($"Exception caught for context {context}: {failure}");
            return failed;
        }
    }

    private void Warn(string line) => Write(LogLevel.Warning, line);

    private void Write(LogLevel level, string line)
    {
        if (level == LogLevel.Info) Log.Info($"SLM: {line}");
        else Log.Warning($"SLM: {line}");
        Note(line);
    }

    /// <summary>For the meter's own file.</summary>
    private void Note(string line) =>
        ownLog?.Value.PushLine($"[{Time.UtcNow.ToLocalTime():MM/dd/yyyy HH:mm:ss K}] {line.Replace("\n", "\n    ")}");
}
