using Quarl.Host;

namespace Brisel.Tasks.Vision;

/// <summary>What tells how large things on the display look.</summary>
/// <param name="Distance">From the eyes to the display, in cm.</param>
/// <param name="ScreenDPI">The display's own pixels per inch.</param>
public readonly record struct ViewingCalibration(double Distance, double ScreenDPI)
{
    public const double ShortestDistance = 1, LongestDistance = 600;
    public const double LowestDPI = 20, HighestDPI = 600;
    private const double CentimetresPerInch = 2.54;

    /// <summary>Takes values from people or files, and keeps them within reason.</summary>
    public static ViewingCalibration FromValues(double distance, double screenDPI) =>
        new(Math.Clamp(distance, ShortestDistance, LongestDistance), Math.Clamp(screenDPI, LowestDPI, HighestDPI));

    /// <summary>How many virtual pixels are a centimetre. It changes with the window, so nobody may keep it.</summary>
    public float PixelsPerCentimetre => (float)(ScreenDPI / CentimetresPerInch / Engine.Current.Screen.Scale);

    /// <summary>The angle under which a virtual pixel is seen.</summary>
    public double GetDegreesPerPixel() => GetDegreesPerPixel(Engine.Current.Screen);

    /// <summary>The angle under which a virtual pixel is seen, on a screen that may have another size.</summary>
    public double GetDegreesPerPixel(Screen screen) => ToDegrees(CentimetresPerInch / ScreenDPI * screen.Scale);

    /// <summary>
    /// The finest grating that can be shown, in cycles per degree. Three pixels of the display are a cycle: with two, its contrast would hang
    /// on its phase, and finer ones would look coarse.
    /// </summary>
    public double GetFinestGrating() => 1 / (3 * GetDegreesPerDisplayPixel());

    /// <summary>The angle under which a pixel of the display is seen.</summary>
    public double GetDegreesPerDisplayPixel() => ToDegrees(CentimetresPerInch / ScreenDPI);

    private double ToDegrees(double centimetres) => 2 * Math.Atan(centimetres / (2 * Distance)) * 180 / Math.PI;
}
