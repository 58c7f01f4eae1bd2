using OggVorbisEncoder;

namespace Quarl.Audio;

/// <summary>Writes an Ogg Vorbis file of one channel while its samples come in. Whoever has opened the stream closes it.</summary>
public sealed class OggCompressor : IDisposable
{
    private const int WriteBufferSize = 512;

    /// <summary>The encoder drops so many samples at the beginning, and moves the others forward.</summary>
    private const int Swallowed = 1024;

    /// <summary>A file can hold several streams, told apart by their numbers.</summary>
    private const int OnlyStream = 1;

    private readonly Stream target;
    private readonly OggStream pages = new(OnlyStream);
    private readonly ProcessingState encoder;
    private bool closed;

    /// <param name="comments">What the file says about itself, by name. Players show the usual ones, such as TITLE.</param>
    /// <param name="quality">From 0 to 1.</param>
    public OggCompressor(
        Stream target, IReadOnlyDictionary<string, string>? comments = null, int sampleRate = IQuarlStream.StandardRate, float quality = 0.5f)
    {
        var about = new Comments();
        foreach (var (name, text) in comments ?? new Dictionary<string, string>()) about.AddTag(name, text);
        this.target = target;
        var info = VorbisInfo.InitVariableBitRate(1, sampleRate, quality);
        pages.PacketIn(HeaderPacketBuilder.BuildInfoPacket(info));
        pages.PacketIn(HeaderPacketBuilder.BuildCommentsPacket(about));
        pages.PacketIn(HeaderPacketBuilder.BuildBooksPacket(info));
        WritePages(force: true);
        encoder = ProcessingState.Create(info);
        CompressSamples(new float[Swallowed]);
    }

    public void CompressSamples(float[] samples)
    {
        ObjectDisposedException.ThrowIf(closed, this);
        float[][] channels = [samples];
        for (var at = 0; at < samples.Length; at += WriteBufferSize)
        {
            encoder.WriteData(channels, Math.Min(WriteBufferSize, samples.Length - at), at);
            WritePackets();
        }
    }

    /// <summary>Ends the file.</summary>
    public void Dispose()
    {
        if (closed) return;
        closed = true;
        encoder.WriteEndOfStream();
        WritePackets();
        WritePages(force: true);
    }

    private void WritePackets()
    {
        while (!pages.Finished && encoder.PacketOut(out var packet))
        {
            pages.PacketIn(packet);
            WritePages(force: false);
        }
    }

    private void WritePages(bool force)
    {
        while (pages.PageOut(out var page, force))
        {
            target.Write(page.Header);
            target.Write(page.Body);
        }
    }
}
