/*
 * Checks how a sound level meter is addressed, how its bands are chosen and what happens when
 * measurements are missing. The address and band tests call their readers directly, while the last
 * test lets a real SoundLevelMeter talk to a local server that never answers. The host is created
 * for each test and disposed after it; the last test also uses it to wait for the reading.
 */
using Quarl.Audio.Audiometry;
using Quarl.Data.Tests;
using Quarl.Host;

namespace Brisel.Laboratory.Tests;

public sealed class SoundLevelMeterTests : IDisposable
{
    private readonly HeadlessHost host = new();

    public void Dispose() => host.Dispose();

    [Theory]
    [InlineData("192.168.1.20", "192.168.1.20 local")]
    [InlineData(" 10 .0.+1.0", "10.0.1.0 local")]
    [InlineData("8.8.8.8", "8.8.8.8")]
    [InlineData("８．８．８．８", "8.8.8.8")]
    [InlineData("172.32.0.1", "172.32.0.1")]
    [InlineData("1.2.3", "")]
    [InlineData("1.2.3.256", "")]
    [InlineData("1.2.3.4@elsewhere.org", "")]
    public void An_address_is_four_numbers(string typed, string address) =>
        Assert.Equal(address, MeterAddress.Read(typed) is { } read ? $"{read}{(read.IsLocal ? " local" : "")}" : "");

    /// <summary>
    /// 1118.03 is the square root of 1000 times 1250, as many octaves from one band as from the
    /// other. The lower band wins this tie.
    /// </summary>
    [Theory]
    [InlineData(1000, 1)]
    [InlineData(1300, 2)]
    [InlineData(1118.0339887498948, 1)]
    public void A_tone_is_read_in_the_nearest_band(double frequency, int band) =>
        Assert.Equal(band, MeterBand.FindNearest([.. new[] { "800 Hz", "1 kHz", "1.25 kHz", "1.6 kHz" }.Select(MeterBand.Read)], frequency));

    /// <summary>What they should give may exceed all that they can.</summary>
    [Fact]
    public void A_check_of_weak_headphones_may_find_nothing()
    {
        var summary = new ValidationView(new ValidationResults(new TransducerProfile("DD450"))).Summarize();
        Assert.Contains("Average Puretone Delta: NaNdB\n", summary);
        Assert.EndsWith("Worst Oscillator: \nWorst Puretone: \nWorst Narrowband: ", summary);
    }

    /// <summary>Nobody could wait for it, and the sound would go on.</summary>
    [Fact]
    public void A_silent_meter_ends_a_reading()
    {
        using var server = new LocalServer(_ => new(fault: Quarl.Data.Tests.Fault.Silence));
        var meter = new SoundLevelMeter(MeterAddress.Read("127.0.0.1")!.Value, "admin", "secret", exhaustiveLogging: true, new Uri(server.Url).Port);
        // Starting from 0 shows that the NaN below really came from the reading.
        var level = 0.0;
        host.Await(Read());
        Assert.Equal(double.NaN, level);
        Assert.InRange(server.Requests.Count, 0, 3);
        var log = File.ReadAllText(Directory.GetFiles(Folders.Data, "SLM_*.txt", SearchOption.AllDirectories).Single());
        // Finding a command first proves that the log was written, without which the absence of
        // the password would mean nothing.
        Assert.Contains("LACF(100ms)", log);
        Assert.DoesNotContain("secret", log);
        Assert.DoesNotContain("YWRtaW46c2VjcmV0", log);

        async Task Read() => level = await meter.GetBroadBandLevelSPL(5, default);
    }
}
