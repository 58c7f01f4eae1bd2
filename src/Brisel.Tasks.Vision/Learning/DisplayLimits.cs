using Quarl.Host;
using Quarl.Parameters;

namespace Brisel.Tasks.Vision;

/// <summary>
/// What this display can show of what a vision task asks for. What is drawn, what is written down, and what the editor says about a setting
/// all come from here.
/// </summary>
/// <param name="screen">That of the window which shows the task.</param>
public sealed class DisplayLimits(PLTask task, Screen screen)
{
    /// <summary>What can be shown of a setting, in the unit of its value; sizes that are set in cycles are in degrees, too.</summary>
    private readonly record struct Limits(double Least, double Most, string Unit = "");

    private static ViewingCalibration Calibration => VisualCalibration.InForce;

    /// <summary>The angle under which a virtual pixel is seen.</summary>
    public double DegreesPerPixel => Calibration.GetDegreesPerPixel(screen);

    /// <summary>The side of the square for the stimulus, in degrees.</summary>
    private double Square => PLScreen.GetStimulusSize(task, screen) * DegreesPerPixel;

    /// <summary>How wide the place for a patch is, in degrees.</summary>
    private double Place => task is IRingTask ring ? SlotRing.GetPatchSize(GetShown(ring.PeripheralEccentricity)) : Square;

    /// <summary>The value that a setting has now, as far as it can be shown.</summary>
    public double GetShown(IVisualValue setting) => GetShown(setting, setting.GetValue());

    /// <summary>A value of a setting, as far as it can be shown.</summary>
    public double GetShown(IPropertyGroup setting, double asked) =>
        Find(setting) is var (least, most, _) ? Math.Min(Math.Max(asked, least), most) : asked;

    /// <summary>What of a setting can't be shown, for whoever sets it; null when all can.</summary>
    public string? FindReservation(IPropertyGroup setting)
    {
        if (Find(setting) is not var (least, most, unit) || FindAsked(setting) is not var (lowest, highest)) return null;
        // Whoever then enters the number that is named gets it.
        var (from, to) = (Math.Ceiling(least * 100) / 100, Math.Floor(most * 100) / 100);
        // Infinite is what takes as much as there is.
        var range = (lowest < least, highest > most && !double.IsInfinity(highest)) switch
        {
            (true, true) => $"Only {from:0.##} to {to:0.##}",
            (true, false) => $"At least {from:0.##}",
            (false, true) => $"At most {to:0.##}",
            _ => null,
        };
        return range is null ? null : $"{range}{unit} can be shown{(unit == "" ? "" : " on this display")}. The log says what was shown.";
    }

    /// <summary>The highest value that a setting asks for, as far as it can be shown; not a number where only the run will tell.</summary>
    public double FindMost(IPropertyGroup setting) => FindAsked(setting) is var (_, highest) ? GetShown(setting, highest) : double.NaN;

    private Limits? Find(IPropertyGroup setting) => setting switch
    {
        IStimulusContrast or IStimulusNoiseContrast or IFlankerContrast or IStimulusDither => new(0, 1),
        ITOffset => new(((TLTask)task).LeastOffset, 1),
        // A refresh, in the whole milliseconds that people enter: 16 are meant for 16.7.
        IPresentationDuration => new(Math.Floor(1000 * Engine.Current.Display.Refresh), double.PositiveInfinity, " ms"),
        ISpatialFrequency => new(0, Calibration.GetFinestGrating(), " cycles per degree"),
        // A gap of less than a pixel would close.
        IStimulusSize => new(LandoltCStim.GapsAcross * Calibration.GetDegreesPerDisplayPixel(), Square, " degrees"),
        IGaborSize => new(0, Place / Gabor.WidthInSizes, " degrees"),
        IFlankerSeparation => new(0, Square / 2, " degrees"),
        IPeripheralEccentricity => new(0, SlotRing.GetLargestRadius(Square), " degrees"),
        _ => null,
    };

    /// <summary>The lowest and the highest value that a setting may ask for; null where only the run will tell.</summary>
    public (double Lowest, double Highest)? FindAsked(IPropertyGroup setting)
    {
        if (setting.GetAll<IPropertyGroup>().Any(SettingsCheck.TakesVariables)) return null;
        switch (setting)
        {
            case RovingValue roving:
                return (roving.LowerBound, roving.UpperBound);
            case IControlled controlled:
                var templates = (controlled.GetRoot(true) as IControlledTask)?.Templates.Synchronize();
                return (templates?.First(template => template.ControlledParameter == controlled) as INumberParameterTemplate)?.FindRange();
            case IStripedSize size when task is PLGaborTask { SpatialFrequency: var frequency }:
                return FindAsked(frequency) is var (coarsest, finest)
                    ? (size.GetDegrees(GetShown(frequency, finest)), size.GetDegrees(GetShown(frequency, coarsest)))
                    : null;
            case IVisualValue value:
                return (value.GetValue(), value.GetValue());
            default:
                return null;
        }
    }
}
