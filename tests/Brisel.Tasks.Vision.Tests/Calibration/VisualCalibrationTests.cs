/*
 * Checks how viewing distance and pixel density are read, tried out, saved and tied to a display,
 * and how large a stimulus becomes through them. New values are submitted first and come into
 * force when they are pushed; the settings panel does the same with typing and Save.
 * VisualCalibration is static, so the tests reach it without an instance, while the host supplies
 * the screen and the data folder. The host is therefore created before a test touches the
 * calibration.
 */
using System.Text.Json.Nodes;
using Brisel.Shell;
using Quarl.Host;

namespace Brisel.Tasks.Vision.Tests;

public sealed class VisualCalibrationTests : IDisposable
{
    private readonly HeadlessHost host = new(1024, 768);

    public void Dispose() => host.Dispose();

    private static string SavedFile => Path.Combine(Folders.Data, "System", "VisualCalibration.json");

    [Fact]
    public void A_stimulus_keeps_its_size_on_the_display_whatever_the_window_does()
    {
        VisualCalibration.Initialize();
        Assert.Equal("""{"Version":1}""", JsonNode.Parse(File.ReadAllText(SavedFile))!.ToJsonString());
        VisualCalibration.SubmitTempValues(50, 160);
        VisualCalibration.PushCalibrationValues();
        Assert.Equal(160, host.Engine.Screen.DotsPerInch * host.Engine.Screen.Scale, 0.01);
        // A pixel at 160 dots per inch is 2.54 / 160 = 0.015875 cm wide, which from 50 cm spans
        // 0.01819 degrees.
        var perPixel = VisualCalibration.InForce.GetDegreesPerPixel();
        // In this window, two virtual pixels are one of the display.
        Assert.Equal(0.01819 / 2, perPixel, 0.00001);
        host.Resize(2048, 1536);
        // With the window twice as wide, a virtual pixel covers a whole pixel of the display and
        // thus twice the angle.
        Assert.Equal(2 * perPixel, VisualCalibration.InForce.GetDegreesPerPixel(), 0.00001);
        // The finest grating has three pixels of the display to a cycle, about 18.3 cycles per
        // degree, and doesn't depend on the window.
        Assert.Equal(1 / (3 * 0.01819), VisualCalibration.InForce.GetFinestGrating(), 0.01);
    }

    /// <summary>
    /// Numbers out of range are moved to the nearest limit and still count as a calibration: 1e9
    /// becomes 600 and 0 becomes 20. A value of the wrong type, or text that isn't JSON, gives the
    /// defaults of 50 and 96, and the file is set aside.
    /// </summary>
    [Theory]
    [InlineData("""{"Version":1,"Viewing":{"Version":1,"ScreenDPI":120,"SittingDistance":57}}""", 57, 120, false)]
    [InlineData("""{"Version":1,"Viewing":{"ScreenDPI":0,"SittingDistance":1e9}}""", 600, 20, false)]
    [InlineData("""{"Version":1,"Viewing":{"ScreenDPI":"fine"}}""", 50, 96, true)]
    [InlineData("no calibration", 50, 96, true)]
    public void What_is_read_is_sound_and_what_cannot_be_read_is_kept(string saved, double distance, double dpi, bool isSetAside)
    {
        Directory.CreateDirectory(Path.GetDirectoryName(SavedFile)!);
        File.WriteAllText(SavedFile, saved);
        VisualCalibration.Initialize();
        Assert.Equal(new(distance, dpi), VisualCalibration.InForce);
        Assert.Equal(!isSetAside, VisualCalibration.IsCalibrated);
        Assert.Equal(isSetAside, File.Exists(Path.Combine(Folders.Data, "ErrorSystem", "VisualCalibration.json")));
    }

    [Fact]
    public void An_operator_looks_at_new_values_before_saving_them()
    {
        ShellScreens.Register(host.Scenes, [],
        [
            new(SettingFrameMode.PL_VisualCalibration, "Display", _ => new VisualCalibrationPanel()),
            new(SettingFrameMode.About, "About", _ => new AboutSettings()),
        ], []);
        host.Scenes.Register(LuminanceCalibrationUI.Window, root => root.Add(new LuminanceCalibrationUI()));
        MenuManager.Show("Settings");
        host.Run(0.5);
        Assert.True(host.Shows("Default Values") && host.Shows("10 cm"));
        // Field 0 is the distance and field 1 the density, which is cut to its limit of 600.
        Enter(1, "1000");
        Assert.True(host.Shows("Unsaved Values") && host.Shows("600"));
        Enter(1, "100");
        Enter(0, "60");
        // Typed values are tried on the ruler alone: it already follows 100 dots per inch, as 10 /
        // 2.54 * 100 = 393.7, while 96 stays in force.
        Assert.Equal(96, VisualCalibration.InForce.ScreenDPI);
        // 10 cm are 393.7 pixels of the display, each as wide as two virtual ones.
        Assert.Equal(2 * 393.7f, host.Find("Ruler/Line").Width, 0.1f);
        host.Press("Save");
        Assert.Equal(new(60, 100), VisualCalibration.InForce);
        // Leaving the saved value and coming back to it must not count as a change.
        Enter(0, "70");
        Enter(0, "60");
        Assert.True(host.Shows("Custom Values"));
        host.Press("Reset");
        host.Run(0.3);
        host.Press("Confirm");
        host.Run(0.3);
        host.Resize(1920, 1080);
        // The same after a reset, where 50 is the default to come back to.
        Enter(0, "70");
        Enter(0, "50");
        Assert.True(host.Shows("Default Values"));

        // They may be right, too.
        host.Press("Save");
        Assert.True(VisualCalibration.IsCalibrated);

        // An unsaved value has to outlast a visit to another window.
        Enter(0, "120");
        host.Press("Test luminances");
        host.Run(0.5);
        host.Press("← Back");
        host.Run(0.5);
        Assert.True(host.Shows("Unsaved Values") && host.Shows("120"));
        host.Press("Save");
        Assert.Equal(new(120, 96), VisualCalibration.InForce);

        // The order matters: No keeps the 120 saved above, and Yes then puts 80 in force. The
        // other way round, 80 would already be saved and leave nothing to ask about.
        foreach (var (answer, distance) in new[] { ("No", 120), ("Yes", 80) })
        {
            Enter(0, "80");
            host.Press("About");
            host.Press("Display");
            Assert.True(host.Shows("Unsaved Values") && host.Shows("80"));
            host.Press("← Back");
            host.Run(0.5);
            host.Press(answer);
            Assert.Equal(new(distance, 96), VisualCalibration.InForce);
            Assert.True(host.Shows("Custom Values") && host.Shows($"{distance}"));
        }
    }

    [Fact]
    public void A_calibration_counts_on_the_display_for_which_it_was_saved()
    {
        VisualCalibration.SubmitTempValues(60, 100);
        VisualCalibration.PushCalibrationValues();
        host.Resize(800, 600);
        Assert.True(VisualCalibration.IsCalibrated);
        // The same display turned on its side, with width and height exchanged, keeps its
        // calibration.
        host.MoveToDisplay("Test display", 768, 1024);
        Assert.True(VisualCalibration.IsCalibrated);

        // This one has the size of the first but another name. The values stay in force, yet no
        // longer count as calibrated.
        host.MoveToDisplay("Projector", 1024, 768);
        Assert.False(VisualCalibration.IsCalibrated);
        Assert.Equal(new(60, 100), VisualCalibration.InForce);

        // A second host on the same data folder stands for a new start of the program, which has
        // only the saved file to go by.
        using var next = new HeadlessHost(1024, 768, dataFolder: Folders.Data);
        VisualCalibration.Initialize();
        Assert.True(VisualCalibration.IsCalibrated);
        next.MoveToDisplay("Projector", 1024, 768);
        Assert.False(VisualCalibration.IsCalibrated);
        // They may be right here, too.
        Assert.True(VisualCalibration.PushCalibrationValues());
        // Nothing was submitted before this push, so it confirms the values in force for the
        // present display.
        Assert.True(VisualCalibration.IsCalibrated);
    }

    [Fact]
    public void A_photometer_gets_a_series_of_luminances()
    {
        // Without a fourth argument, the third is taken off at each step.
        Assert.Equal([1, 0.9, 0.8], LuminanceCalibrationUI.GetSeries(1, 3, 0.1, null));
        // Here ten steps make up one factor of 2, so the eleventh value is 1 / 2 = 0.5.
        Assert.Equal(0.5, LuminanceCalibrationUI.GetSeries(1, 11, 2, 10)[^1], 1e-9);
    }

    /// <summary>
    /// Selects the old text first, so that typing replaces it, and confirms with Enter. The short
    /// run lets the panel take the value in before a test looks at it.
    /// </summary>
    private void Enter(int field, string text)
    {
        var fields = host.Scenes.GetAll<TextField>().ToArray();
        host.Press(fields[field].Node);
        host.PressKey(Key.A, Key.LeftControl);
        host.Type(text);
        host.PressKey(Key.Enter);
        host.Run(0.1);
    }
}
