/*
 * Lets an operator enter, check and save the distance and pixel density by which stimuli are
 * sized. A finished edit goes through SubmitValues into VisualCalibration as unsaved values, and
 * ShowValues writes back what was kept and refreshes ruler, buttons and patches. The page holds no
 * values of its own besides the text of its fields; VisualCalibration decides which count. The
 * frequency only serves the preview and is not saved.
 */
using Brisel.Shell;
using Quarl.Host;

namespace Brisel.Tasks.Vision;

/// <summary>
/// The page on which an operator enters how far participants sit from the display, and how fine its pixels are. A line to hold a ruler
/// against tells whether that is right, and four patches show what comes of it.
/// </summary>
public sealed class VisualCalibrationPanel : SubFrame
{
    private const double DefaultCPD = 12, LeastCPD = 0.1, MostCPD = 600;

    private const float PatchSize = 290;

    /// <summary>
    /// Paired with `gabors` by position, so both have to keep the same order; the caption above the
    /// patches names these numbers as well.
    /// </summary>
    private static readonly double[] Contrasts = [1, 0.1, 0.01, 0.001];

    private readonly List<Gabor> gabors = [];
    private TextField distance = null!;
    private TextField dpi = null!;
    private TextField frequency = null!;
    private Label otherDisplay = null!;
    private Ruler ruler = null!;
    private Label source = null!;
    private Label limit = null!;
    private Button reset = null!;
    private Button save = null!;

    /// <summary>What was typed stays while other pages are open, until somebody saves it or gives it up.</summary>
    public override UnsavedWork? Unsaved => VisualCalibration.GetActiveSource() != VisualCalibration.Source.Temp ? null
        : new("The new values of the display are not saved yet. Would you like to save them?", Save) { Discard = Discard };

    public override void FocusAcquired()
    {
        // Noise that stood still would hide the faint patches.
        Engine.Display.EveryRefresh = true;
        // The number of virtual pixels per centimetre changes with the window, so ruler and
        // patches have to be worked out again.
        Engine.Screen.Resized += Refresh;
        ShowValues();
    }

    public override void FocusLost()
    {
        // Undoes what FocusAcquired did; without it, the page would go on refreshing while another
        // one is open.
        Engine.Display.EveryRefresh = false;
        Engine.Screen.Resized -= Refresh;
        Engine.Input.Focus = null;
    }

    protected override void OnCreated()
    {
        var page = Node.Add("Settings").Fill(Theme.Gap).Scroll(Theme.Gap, Margins.All(Theme.Gap));
        page.Text("Display calibration", Theme.HeadingSize, bold: true);
        otherDisplay = page.Text("", Theme.SmallSize);
        otherDisplay.Tint = Theme.Danger;
        var fields = page.Row("Fields", Theme.Gap);
        distance = AddField(fields, "Distance in cm", SubmitValues);
        dpi = AddField(fields, "Pixels per inch", SubmitValues);
        frequency = AddField(fields, "Cycles per degree", RefreshPatches);
        frequency.Text = $"{DefaultCPD}";

        ruler = page.Add("Ruler").Sized(height: 130).Add<Ruler>();

        page.Text("Contrasts of 1, 0.1, 0.01 and 0.001:");
        var patches = page.Add("Patches").Sized(height: PatchSize).OnMeanLight().Row("Row", 0).Fill().Stretched();
        foreach (var contrast in Contrasts)
        {
            var gabor = new Gabor(patches.Add($"{contrast}").Flexible());
            gabor.Node.At(Align.Center, default, new(PatchSize));
            gabors.Add(gabor);
        }
        limit = page.Text("", Theme.SmallSize);

        var state = page.Row("State", Theme.Gap);
        source = state.Text("");
        source.Node.Flexible();
        reset = state.Button("Reset", Reset);
        save = state.Button("Save", () => Save(), ButtonStyle.Primary);
        page.Button("Test luminances", () =>
        {
            // The current page has to be remembered before the other one opens, since its Back
            // button returns to the remembered one.
            MenuManager.PushCurrentWindowState();
            MenuManager.Show(LuminanceCalibrationUI.Window);
        });
    }

    private static TextField AddField(Node parent, string caption, Action edited)
    {
        var column = parent.Column(caption, Theme.SmallGap / 2).Flexible().Stretched();
        column.Text(caption, Theme.SmallSize).Tint = Theme.Muted;
        var field = column.Field(kind: TextFieldKind.Decimal);
        field.Ended += _ => edited();
        return field;
    }

    /// <summary>
    /// A field that holds no number falls back to the active value, so a slip in one doesn't spoil
    /// the other.
    /// </summary>
    private void SubmitValues()
    {
        var (activeDistance, activeDPI) = VisualCalibration.GetActiveValues();
        // Values beyond the limits are clamped, and ones equal to those in force leave nothing
        // unsaved. The result is not needed, because ShowValues puts the kept values into the
        // fields: a distance of 1000 turns into 600.
        VisualCalibration.SubmitTempValues(
            double.TryParse(distance.Text, out var entered) ? entered : activeDistance,
            double.TryParse(dpi.Text, out var enteredDPI) ? enteredDPI : activeDPI);
        ShowValues();
    }

    private void ShowValues()
    {
        var values = VisualCalibration.GetActiveValues();
        (distance.Text, dpi.Text) = ($"{values.Distance:0.##}", $"{values.ScreenDPI:0.##}");
        Refresh();
    }

    private void Refresh()
    {
        var active = VisualCalibration.GetActiveSource();
        source.Text = active switch
        {
            VisualCalibration.Source.Temp => "Unsaved Values",
            VisualCalibration.Source.Custom => "Custom Values",
            _ => "Default Values",
        };
        var isEdited = active == VisualCalibration.Source.Temp;
        source.Tint = isEdited ? Theme.Accent : Theme.Text;
        reset.Text = isEdited ? "Clear" : "Reset";
        reset.Interactable = active != VisualCalibration.Source.Default;
        // On a display that was never confirmed, Save is open without an edit, so that an operator
        // can accept the values as they are.
        save.Interactable = isEdited || !VisualCalibration.IsCalibrated;
        // Saved values that don't name their display count as calibrated, so the warning appears
        // only where another display is on record. It gives way while new values are being
        // entered.
        otherDisplay.Node.Active = active == VisualCalibration.Source.Custom && !VisualCalibration.IsCalibrated;
        otherDisplay.Text = $"These values are those of another display ({VisualCalibration.MeasuredDisplay}). Check them on this one, and save.";
        ruler.PixelsPerCentimetre = VisualCalibration.GetActiveValues().PixelsPerCentimetre;
        RefreshPatches();
    }

    private void RefreshPatches()
    {
        var wanted = double.TryParse(frequency.Text, out var entered) ? Math.Clamp(entered, LeastCPD, MostCPD) : DefaultCPD;
        // A failed parse leaves `entered` at 0, which differs from the default of 12, so
        // unreadable text is replaced just as a value beyond the limits is.
        if (wanted != entered) frequency.Text = $"{wanted}";
        var values = VisualCalibration.GetActiveValues();
        // At 50 cm and 96 pixels per inch, a display pixel spans about 0.0303 degrees, and three
        // of them to a cycle allow about 10.99 cycles per degree. A wish for 12 is cut to that.
        var shown = Math.Min(wanted, values.GetFinestGrating());
        // Rounded down, so that the text doesn't promise more than can be shown: 10.99 reads as
        // 10.9, not 11.
        limit.Text = shown < wanted ? $"At this distance, this display shows at most {Math.Floor(shown * 10) / 10:0.#} cycles per degree." : "";
        foreach (var (gabor, contrast) in gabors.Zip(Contrasts))
        {
            // Cycles per degree times degrees per virtual pixel times the width in virtual pixels
            // gives the cycles across the patch. In the case above, at a scale of 1 and a width of
            // 290, that is about 96.7.
            gabor.Show(new(contrast, 0, 0, shown * values.GetDegreesPerPixel() * gabor.Node.Width));
        }
    }

    /// <summary>
    /// Unsaved values go without a question, as the saved ones remain. Only deleting those asks
    /// first, because it changes the file at once.
    /// </summary>
    private void Reset()
    {
        if (VisualCalibration.GetActiveSource() == VisualCalibration.Source.Temp)
        {
            Discard();
            return;
        }
        ModalDialog.ShowSimpleModal(
            ModalDialog.Mode.ConfirmCancel, "Delete Visual Calibration",
            "Are you sure you want to delete your current Visual Calibration Profile?  This cannot be undone.", answer =>
            {
                if (answer != ModalDialog.Response.Confirm) return;
                VisualCalibration.DropCustomValues();
                ShowValues();
            });
    }

    private void Discard()
    {
        VisualCalibration.DropTempValues();
        ShowValues();
    }

    private void Save(Action? saved = null)
    {
        // The values take effect before they are written, so the page is refreshed whether or not
        // the disk took them.
        var isWritten = VisualCalibration.PushCalibrationValues();
        ShowValues();
        if (isWritten)
        {
            // Runs only after a successful write, so whoever waits for the save doesn't go on when
            // it failed.
            saved?.Invoke();
            return;
        }
        Fault.Show("Display calibration", "The disk doesn't take the new values. They hold until Brisel is closed.", "The values can't be saved.");
    }
}
