using SkiaSharp;

namespace Quarl.Host;

/// <summary>Pixels that can be shown, read, written one by one or drawn on. Rows count from the top.</summary>
public sealed class Picture : IDisposable
{
    /// <summary>The pixels as they are read and written.</summary>
    private readonly SKBitmap pixels;

    /// <summary>
    /// The same pixels as they are drawn on, once somebody does: the drawing library wants them multiplied with their opacity.
    /// Each side is brought up to date when it is needed, so that a stroke on a large picture costs no more than the stroke.
    /// </summary>
    private SKSurface? surface;
    private bool pixelsOld;
    private bool surfaceOld = true;
    private SKImage? image;

    public Picture(int width, int height) : this(new SKBitmap(Info(width, height)))
    {
    }

    private Picture(SKBitmap pixels) => this.pixels = pixels;

    /// <summary>Raised when the pixels have changed.</summary>
    public event Action? Changed;

    public int Width => pixels.Width;

    public int Height => pixels.Height;

    internal SKImage Image => image ??= pixelsOld ? surface!.Snapshot() : SKImage.FromBitmap(pixels);

    private SKBitmap Pixels
    {
        get
        {
            if (pixelsOld) surface!.ReadPixels(pixels.Info, pixels.GetPixels(), pixels.RowBytes, 0, 0);
            pixelsOld = false;
            return pixels;
        }
    }

    /// <summary>Reads a PNG or JPEG file, or fails with a text that names the trouble.</summary>
    public static Picture Decode(byte[] file)
    {
        using var data = SKData.CreateCopy(file);
        using var codec = SKCodec.Create(data);
        var info = codec is null ? default : Info(codec.Info.Width, codec.Info.Height);
        SKBitmap pixels = new();
        // A damaged file may claim any size. More than fits into a span could never be read.
        if (codec is not null && info.BytesSize64 <= int.MaxValue && pixels.TryAllocPixels(info)
            && codec.GetPixels(info, pixels.GetPixels()) is SKCodecResult.Success or SKCodecResult.IncompleteInput)
        {
            return new(pixels);
        }
        pixels.Dispose();
        throw new InvalidDataException("The file holds no picture that can be read.");
    }

    public static Picture Load(string path) => Decode(File.ReadAllBytes(path));

    public Color this[int x, int y] => Color.FromBytes(Pixels.GetPixel(x, y));

    /// <summary>Writes all pixels, row by row from the top: red, green, blue, alpha, a byte each.</summary>
    public void Write(Action<Span<byte>> write)
    {
        write(Pixels.GetPixelSpan());
        surfaceOld = true;
        HasChanged();
    }

    public ReadOnlySpan<byte> Read() => Pixels.GetPixelSpan();

    /// <summary>A part as a picture of its own. What lies beyond the edge is clear.</summary>
    public Picture Cut(int x, int y, int width, int height)
    {
        var part = new Picture(width, height);
        part.Draw(canvas => canvas.DrawImage(Image, -x, -y, SKSamplingOptions.Default));
        return part;
    }

    /// <summary>Draws on the picture; what was there stays below.</summary>
    public void Draw(Action<SKCanvas> draw)
    {
        surface ??= SKSurface.Create(Info(Width, Height).WithAlphaType(SKAlphaType.Premul));
        if (surfaceOld)
        {
            surface.Canvas.Clear();
            surface.Canvas.DrawBitmap(pixels, 0, 0, SKSamplingOptions.Default);
            surfaceOld = false;
        }
        pixelsOld = true;
        var state = surface.Canvas.Save();
        draw(surface.Canvas);
        surface.Canvas.RestoreToCount(state);
        HasChanged();
    }

    public byte[] ToPng() => Encode(SKEncodedImageFormat.Png);

    public byte[] ToJpeg() => Encode(SKEncodedImageFormat.Jpeg);

    public void Dispose()
    {
        image?.Dispose();
        surface?.Dispose();
        pixels.Dispose();
    }

    private static SKImageInfo Info(int width, int height) => new(width, height, SKColorType.Rgba8888, SKAlphaType.Unpremul);

    private byte[] Encode(SKEncodedImageFormat format)
    {
        using var data = Image.Encode(format, 90);
        return data.ToArray();
    }

    private void HasChanged()
    {
        image?.Dispose();
        image = null;
        Changed?.Invoke();
    }
}
