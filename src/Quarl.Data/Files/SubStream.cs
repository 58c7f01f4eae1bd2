/*
 * Shows a stretch of a base stream as a stream of its own that starts at 0 and ends after the
 * given length. Reads go straight to the base stream, wherever that stands, and are only counted
 * here, so nobody else may move it while the window is in use. Seek moves both together. Disposal
 * either closes the base stream or, where it can seek, leaves it behind the window.
 */
namespace Quarl.IO;

/// <summary>A read-only window on part of another stream.</summary>
public sealed class SubStream : Stream
{
    private readonly bool ownsStream;
    private readonly long length;
    private readonly long startPosition;
    private Stream? baseStream;
    private long position;

    /// <summary>A window from the base stream's current position on.</summary>
    public SubStream(Stream baseStream, long length, bool ownsStream = false)
    {
        ArgumentNullException.ThrowIfNull(baseStream);
        ArgumentOutOfRangeException.ThrowIfNegative(length);
        if (!baseStream.CanRead) throw new ArgumentException("The base stream can't be read.", nameof(baseStream));

        this.baseStream = baseStream;
        this.length = length;
        this.ownsStream = ownsStream;
        // The start matters only for seeking, in Seek and Dispose, so 0 does no harm where the
        // base stream can't seek.
        startPosition = baseStream.CanSeek ? baseStream.Position : 0;
    }

    public SubStream(Stream baseStream, long startPosition, long length, bool ownsStream = false)
        : this(baseStream, length, ownsStream)
    {
        ArgumentOutOfRangeException.ThrowIfNegative(startPosition);
        ArgumentOutOfRangeException.ThrowIfGreaterThan(startPosition, baseStream.Length);
        if (baseStream.CanSeek) baseStream.Position = startPosition;
        else SkipTo(baseStream, startPosition);
        this.startPosition = startPosition;
    }

    public override bool CanRead => true;

    public override bool CanSeek => Base.CanSeek;

    public override bool CanWrite => false;

    public override long Length
    {
        get
        {
            _ = Base;
            return length;
        }
    }

    public override long Position
    {
        get
        {
            _ = Base;
            return position;
        }
        set => Seek(value, SeekOrigin.Begin);
    }

    private Stream Base => baseStream ?? throw new ObjectDisposedException(nameof(SubStream));

    public override int Read(byte[] buffer, int offset, int count) => Read(buffer.AsSpan(offset, count));

    public override int Read(Span<byte> buffer)
    {
        // Never asks for more than the window has left: at position 8 of 10, a buffer of 4 gets 2
        // bytes at most. At the end the slice is empty.
        var read = Base.Read(buffer[..(int)Math.Min(buffer.Length, length - position)]);
        position += read;
        return read;
    }

    public override int ReadByte()
    {
        Span<byte> one = stackalloc byte[1];
        return Read(one) == 0 ? -1 : one[0];
    }

    public override long Seek(long offset, SeekOrigin origin)
    {
        if (!CanSeek) throw new NotSupportedException("The base stream can't seek.");

        var target = origin switch
        {
            SeekOrigin.Begin => offset,
            SeekOrigin.Current => position + offset,
            _ => length + offset,
        };
        // A target outside the window is moved to its nearer edge instead of failing. With a
        // length of 10, 15 from the beginning gives 10, and -3 from the end gives 7.
        position = Math.Clamp(target, 0, length);
        Base.Position = startPosition + position;
        return position;
    }

    public override void Flush() => Base.Flush();

    public override void SetLength(long value) => throw new NotSupportedException();

    public override void Write(byte[] buffer, int offset, int count) => throw new NotSupportedException();

    protected override void Dispose(bool disposing)
    {
        if (disposing && baseStream is { } stream)
        {
            // Cleared first, so that a second Dispose does nothing and later use throws through
            // Base.
            baseStream = null;
            // However little was read, the owner of the base stream can go on with what follows: a
            // window of 50 from 100 leaves it at 150.
            if (ownsStream) stream.Dispose();
            else if (stream.CanSeek) stream.Position = startPosition + length;
        }

        base.Dispose(disposing);
    }

    private static void SkipTo(Stream stream, long start)
    {
        Span<byte> skipped = stackalloc byte[512];
        var missing = start - stream.Position;
        // Without seeking there is only forward, so a stream already past the start is refused.
        ArgumentOutOfRangeException.ThrowIfNegative(missing, nameof(start));
        while (missing > 0)
        {
            var step = (int)Math.Min(missing, skipped.Length);
            stream.ReadExactly(skipped[..step]);
            missing -= step;
        }
    }
}
