using SkiaSharp;

namespace Quarl.Host;

/// <summary>Pixels that can be shown, read, written one by one or drawn on. Rows count from the top.</summary>
public sealed class Picture : IDisposable
{
    private readonly SKBitmap pixels;
    private SKImage? image;

    public Picture(int width, int height) : this(new SKBitmap(new SKImageInfo(width, height, SKColorType.Rgba8888, SKAlphaType.Unpremul)))
    {
    }

    private Picture(SKBitmap pixels) => this.pixels = pixels;

    /// <summary>Raised when the pixels have changed.</summary>
    public event Action? Changed;

    public int Width => pixels.Width;

    public int Height => pixels.Height;

    internal SKImage Image => image ??= SKImage.FromBitmap(pixels);

    /// <summary>Reads a PNG or JPEG file, or fails with a text that names the trouble.</summary>
    public static Picture Decode(byte[] file)
    {
        using var data = SKData.CreateCopy(file);
        using var codec = SKCodec.Create(data);
        using var decoded = codec is null ? null : SKBitmap.Decode(codec);
        if (decoded is null) throw new InvalidDataException("The file holds no picture that can be read.");
        var picture = new Picture(decoded.Width, decoded.Height);
        picture.Draw(canvas => canvas.DrawBitmap(decoded, 0, 0, SKSamplingOptions.Default));
        return picture;
    }

    public static Picture Load(string path) => Decode(File.ReadAllBytes(path));

    public Color this[int x, int y]
    {
        get
        {
            var pixel = pixels.GetPixel(x, y);
            return new(pixel.Red / 255f, pixel.Green / 255f, pixel.Blue / 255f, pixel.Alpha / 255f);
        }
    }

    /// <summary>Writes all pixels, row by row from the top: red, green, blue, alpha, a byte each.</summary>
    public void Write(Action<Span<byte>> write)
    {
        write(pixels.GetPixelSpan());
        HasChanged();
    }

    public ReadOnlySpan<byte> Read() => pixels.GetPixelSpan();

    /// <summary>Draws on the picture; what was there stays below.</summary>
    public void Draw(Action<SKCanvas> draw)
    {
        // Skia draws on premultiplied pixels only.
        using var surface = SKSurface.Create(new SKImageInfo(Width, Height, SKColorType.Rgba8888, SKAlphaType.Premul));
        surface.Canvas.DrawBitmap(pixels, 0, 0, SKSamplingOptions.Default);
        draw(surface.Canvas);
        surface.ReadPixels(pixels.Info, pixels.GetPixels(), pixels.RowBytes, 0, 0);
        HasChanged();
    }

    public byte[] ToPng()
    {
        using var data = Image.Encode(SKEncodedImageFormat.Png, 100);
        return data.ToArray();
    }

    public void Dispose()
    {
        image?.Dispose();
        pixels.Dispose();
    }

    private void HasChanged()
    {
        image?.Dispose();
        image = null;
        Changed?.Invoke();
    }
}
