using System.Runtime.InteropServices;
using SDL;
using SkiaSharp;
using static SDL.SDL3;

namespace Quarl.Host.Platform;

/// <summary>Draws pictures, and hands them to a window.</summary>
internal abstract unsafe class WindowPainter(SDL_Window* window) : IDisplayQueue, IDisposable
{
    public SDL_Window* Window { get; } = window;

    private X11Display Server { get; } = new(window);

    /// <summary>Null when the processor draws.</summary>
    public virtual GRContext? Context => null;

    /// <inheritdoc cref="DeviceDescription.Graphics"/>
    public virtual string DeviceName => "";

    public double Now => SDL_GetTicksNS() / (double)SDL_NS_PER_SECOND;

    public virtual bool Waits => false;

    public abstract void Paint(SKSizeI size, Action<SKCanvas> draw);

    public abstract void Swap();

    public virtual void Finish() => Server.Finish();

    public virtual double? AskAge() => Server.AskAge();

    public void WaitUntil(double time)
    {
        var left = time - Now;
        if (left > 0) SDL_DelayPrecise((ulong)(left * SDL_NS_PER_SECOND));
    }

    public abstract void Dispose();
}

/// <summary>Draws with OpenGL, be it a graphics card's or a software one, which is still far faster than Skia alone.</summary>
internal sealed unsafe class OpenGlPainter : WindowPainter
{
    private const uint Rgba8 = 0x8058, Renderer = 0x1F01;

    private readonly SDL_GLContextState* system;
    private readonly GRContext context;
    private GRBackendRenderTarget? target;
    private SKSurface? surface;
    private SKCanvas? canvas;

    private OpenGlPainter(SDL_Window* window, SDL_GLContextState* system, GRContext context)
        : base(window)
    {
        this.system = system;
        this.context = context;
        // Software OpenGL only copies the picture, which takes a while as well: it says here that it can't wait.
        Waits = SDL_GL_SetSwapInterval(1);
    }

    public override GRContext Context => context;

    public override bool Waits { get; }

    public override string DeviceName
    {
        get
        {
            var getString = (delegate* unmanaged<uint, nint>)SDL_GL_GetProcAddress("glGetString");
            return getString == null ? "" : Marshal.PtrToStringUTF8(getString(Renderer)) ?? "";
        }
    }

    /// <summary>Says what a window that is made next must be able to show.</summary>
    public static void PrepareWindow()
    {
        SDL_GL_ResetAttributes();
        SDL_GL_SetAttribute(SDL_GLAttr.SDL_GL_STENCIL_SIZE, 8);
        SDL_GL_SetAttribute(SDL_GLAttr.SDL_GL_DEPTH_SIZE, 0);
        if (!OperatingSystem.IsMacOS()) return;
        // Elsewhere the newest version comes by itself.
        SDL_GL_SetAttribute(SDL_GLAttr.SDL_GL_CONTEXT_PROFILE_MASK, (int)SDL_GLProfile.SDL_GL_CONTEXT_PROFILE_CORE);
        SDL_GL_SetAttribute(SDL_GLAttr.SDL_GL_CONTEXT_MAJOR_VERSION, 3);
        SDL_GL_SetAttribute(SDL_GLAttr.SDL_GL_CONTEXT_MINOR_VERSION, 2);
    }

    /// <summary>Null when OpenGL doesn't work here, with the reason.</summary>
    public static OpenGlPainter? TryCreate(SDL_Window* window, out string? reason)
    {
        KeepMemory();
        reason = null;
        var system = SDL_GL_CreateContext(window);
        if (system == null)
        {
            reason = SDL_GetError();
            return null;
        }

        // Skia would ask for functions of another kind of display as well, and call those that X has no use for.
        using var functions = GRGlInterface.Create(
            name => name.StartsWith("egl", StringComparison.Ordinal) ? 0 : SDL_GL_GetProcAddress(name));
        if (functions is not null && GRContext.CreateGl(functions) is { } context)
        {
            return new(window, system, context);
        }

        reason = "this OpenGL is too old";
        SDL_GL_DestroyContext(system);
        return null;
    }

    public override void Paint(SKSizeI size, Action<SKCanvas> draw)
    {
        if (target?.Size != size) Resize(size);
        var state = canvas!.Save();
        draw(canvas);
        canvas.RestoreToCount(state);
        // The picture is finished before it is handed over, so what follows is waiting, not drawing.
        context.Flush(submit: true, synchronous: true);
    }

    public override void Swap() => SDL_GL_SwapWindow(Window);

    /// <summary>
    /// A pixel of the next picture can be read only when this one has gone. It is the lower left one, where OpenGL begins to count: a window
    /// that has just become smaller has lost others, and some drivers crash over them.
    /// </summary>
    public override void Finish()
    {
        int pixel;
        surface!.ReadPixels(new(1, 1, SKColorType.Rgba8888), (nint)(&pixel), sizeof(int), 0, target!.Height - 1);
        base.Finish();
    }

    public override void Dispose()
    {
        surface?.Dispose();
        target?.Dispose();
        context.Dispose();
        SDL_GL_DestroyContext(system);
    }

    /// <summary>
    /// Software OpenGL takes tens of megabytes for each picture and gives them back at its end. On Linux, the C library would
    /// hand them on to the system every time, and getting them again costs more than the drawing: let it keep them.
    /// </summary>
    private static void KeepMemory()
    {
        const int TrimThreshold = -1, MmapThreshold = -3;

        if (!OperatingSystem.IsLinux() || !NativeLibrary.TryLoad("libc.so.6", out var library)) return;
        if (!NativeLibrary.TryGetExport(library, "mallopt", out var export)) return;
        var mallopt = (delegate* unmanaged[Cdecl]<int, int, int>)export;
        mallopt(TrimThreshold, 256 << 20);
        mallopt(MmapThreshold, 32 << 20);
    }

    private void Resize(SKSizeI size)
    {
        surface?.Dispose();
        target?.Dispose();
        target = new(size.Width, size.Height, sampleCount: 0, stencilBits: 8, new(0, Rgba8));
        surface = SKSurface.Create(context, target, GRSurfaceOrigin.BottomLeft, SKColorType.Rgba8888)
            ?? throw new PlatformException($"OpenGL can't draw a picture of {size.Width} × {size.Height} pixels.");
        canvas = surface.Canvas;
    }
}

/// <summary>Draws with the processor, into memory that the system then copies to the window.</summary>
internal sealed unsafe class ProcessorPainter(SDL_Window* window) : WindowPainter(window)
{
    public override void Paint(SKSizeI size, Action<SKCanvas> draw)
    {
        // The memory changes with the window's size, so it is asked for anew each time.
        var pixels = SDL_GetWindowSurface(Window);
        if (pixels == null) throw new PlatformException($"The window can't be drawn into: {SDL_GetError()}.");
        var info = new SKImageInfo(pixels->w, pixels->h, ColorType(pixels->format), SKAlphaType.Opaque);
        using var surface = SKSurface.Create(info, pixels->pixels, pixels->pitch);
        draw(surface.Canvas);
    }

    public override void Swap() => SDL_UpdateWindowSurface(Window);

    public override void Dispose() => SDL_DestroyWindowSurface(Window);

    private static SKColorType ColorType(SDL_PixelFormat format) => format switch
    {
        SDL_PixelFormat.SDL_PIXELFORMAT_XRGB8888 or SDL_PixelFormat.SDL_PIXELFORMAT_ARGB8888 => SKColorType.Bgra8888,
        SDL_PixelFormat.SDL_PIXELFORMAT_XBGR8888 or SDL_PixelFormat.SDL_PIXELFORMAT_ABGR8888 => SKColorType.Rgba8888,
        SDL_PixelFormat.SDL_PIXELFORMAT_RGB565 => SKColorType.Rgb565,
        _ => throw new PlatformException($"This display has a pixel format that Brisel can't draw ({format}). Set it to 24 bits a pixel."),
    };
}
