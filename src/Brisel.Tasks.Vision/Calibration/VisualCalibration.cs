using System.Text.Json.Nodes;
using Quarl.Audio;
using Quarl.Host;
using Quarl.Host.Platform;
using Quarl.IO;

namespace Brisel.Tasks.Vision;

/// <summary>Knows how far the participant sits from the display, and how fine its pixels are: what turns degrees into pixels.</summary>
public static class VisualCalibration
{
    public const int VERSION = 1;
    private const double UsualDistance = 50;

    private static readonly PerHost<State> Current = new(() => new());

    /// <summary>Whose word counts: what the system says about the display, the saved values, or those being entered.</summary>
    public enum Source { Default, Custom, Temp }

    /// <summary>Whether somebody has entered how this display is seen. If not, the usual is taken for granted, or what another one was given.</summary>
    public static bool IsCalibrated => Current.Value.Custom is not null && MeasuredDisplay?.Is(Engine.Current.Screen.Display) != false;

    /// <summary>The display for which the saved values were entered; null where older ones don't tell.</summary>
    public static DisplayDescription? MeasuredDisplay => Current.Value.Display;

    /// <summary>What all stimuli are sized with.</summary>
    public static ViewingCalibration InForce => Current.Value.Custom ?? Usual;

    /// <summary>The saved values may still be on their way to the disk of a device that was never set up.</summary>
    private static ViewingCalibration Usual
    {
        get
        {
            var screen = Engine.Current.Screen;
            // As the settings show it, so that whoever types it in has changed nothing.
            return new(UsualDistance, Math.Round(screen.DotsPerInch * screen.Scale, 2));
        }
    }

    private static string SettingsPath => DataManagement.PathForDataFile("System", "VisualCalibration.json", create: true);

    /// <summary>Reads the saved values, once.</summary>
    public static void Initialize()
    {
        if (Current.Value.Initialized) return;
        Current.Value.Initialized = true;
        SettingsFile.Read(SettingsPath, Deserialize, Save, "The display has to be calibrated anew.");
    }

    public static Source GetActiveSource() =>
        Current.Value.Temp is not null ? Source.Temp : Current.Value.Custom is not null ? Source.Custom : Source.Default;

    /// <summary>The values being entered, or else those in force.</summary>
    public static ViewingCalibration GetActiveValues() => Current.Value.Temp ?? InForce;

    /// <summary>Takes entered values, to be looked at before they are saved.</summary>
    /// <returns>Whether they lay outside the limits, and were changed.</returns>
    public static bool SubmitTempValues(double distance, double screenDPI)
    {
        var values = ViewingCalibration.FromValues(distance, screenDPI);
        Current.Value.Temp = values == InForce ? null : values;
        return values != new ViewingCalibration(distance, screenDPI);
    }

    /// <summary>Makes the entered values those of all stimuli. Whoever enters none on a display that had none has found those in force right.</summary>
    /// <returns>Whether they are on the disk; if not, they count until the app ends.</returns>
    public static bool PushCalibrationValues()
    {
        var state = Current.Value;
        if (state.Temp is null && IsCalibrated)
        {
            Log.Error("No temporary viewing calibration data to save.");
            return false;
        }
        (state.Custom, state.Temp, state.Display) = (GetActiveValues(), null, Engine.Current.Screen.Display);
        return Save();
    }

    /// <summary>Forgets the values being entered.</summary>
    public static void DropTempValues() => Current.Value.Temp = null;

    /// <summary>Forgets the saved values.</summary>
    public static void DropCustomValues()
    {
        (Current.Value.Custom, Current.Value.Display) = (null, null);
        Save();
    }

    private static bool Save() => FileWriter.WriteJson(SettingsPath, Serialize, pretty: true);

    private static JsonObject Serialize()
    {
        var json = new JsonObject { ["Version"] = VERSION };
        if (Current.Value.Custom is var (distance, screenDPI))
        {
            json["Viewing"] = new JsonObject { ["Version"] = VERSION, ["ScreenDPI"] = screenDPI, ["SittingDistance"] = distance };
        }
        if (MeasuredDisplay is var (name, width, height)) json["Display"] = new JsonObject { ["Name"] = name, ["Width"] = width, ["Height"] = height };
        return json;
    }

    private static void Deserialize(JsonObject json)
    {
        ViewingCalibration? custom = json["Viewing"] is { } viewing
            ? ViewingCalibration.FromValues(viewing["SittingDistance"]!.GetValue<double>(), viewing["ScreenDPI"]!.GetValue<double>())
            : null;
        DisplayDescription? measured = json["Display"] is { } display
            ? new(display["Name"]!.GetValue<string>(), display["Width"]!.GetValue<int>(), display["Height"]!.GetValue<int>())
            : null;
        (Current.Value.Custom, Current.Value.Display) = (custom, measured);
    }

    private sealed class State
    {
        public bool Initialized { get; set; }

        /// <summary>Lines drawn with a pen are measured by it, too.</summary>
        public ViewingCalibration? Custom
        {
            get;
            set
            {
                field = value;
                Engine.Current.Screen.MeasuredDotsPerInch = (float?)value?.ScreenDPI;
            }
        }

        public ViewingCalibration? Temp { get; set; }

        public DisplayDescription? Display { get; set; }
    }
}
