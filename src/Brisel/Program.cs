using Quarl.Host;
using Quarl.Host.Platform;
using SkiaSharp;

try
{
    using var platform = new SdlPlatform("Brisel");
    using var font = new SKFont(Fonts.Typeface(600, italic: false));
    using var ink = new SKPaint { Color = new(0x1f, 0x2a, 0x37), IsAntialias = true };
    var events = new List<PlatformEvent>();
    while (events.TrueForAll(happened => happened.Kind != PlatformEventKind.Quit))
    {
        platform.Present(canvas =>
        {
            var size = platform.PixelSize;
            canvas.Clear(new(0xf5, 0xf7, 0xfa));
            font.Size = size.Height / 12f;
            canvas.DrawText("Welcome to Brisel", size.Width / 2f, size.Height / 2f, SKTextAlign.Center, font, ink);
        });
        events.Clear();
        platform.CollectEvents(events, platform.Now + 1);
    }
    return 0;
}
catch (PlatformException problem)
{
    Console.Error.WriteLine(problem.Message);
    return 1;
}
