/*
 * Presents one calibration or check as a table of levels for the left and right side, with the
 * largest error above it. Show stores the data and must run before a choice is made, because the
 * other methods read it. From there control runs one way: ChooseSource fills the list of
 * frequencies for the chosen sound and calls ShowRows, which redraws the table. Choosing another
 * frequency enters at ShowRows directly.
 */
using Brisel.Shell;
using Quarl.Audio.Audiometry;
using Quarl.Host;

namespace Brisel.Laboratory;

/// <summary>Shows what a calibration or a check says, one sound at a time.</summary>
public sealed class ViewPodCalibrationPanel : ModePanel
{
    internal const string Window = "Pod_ViewCalibration";

    private CalibrationView? view;
    /// <summary>
    /// Runs parallel to the options of the frequency list, whose chosen index is used to look up
    /// the value here.
    /// </summary>
    private double[] frequencies = [];
    private Label date = null!;
    private Label meaning = null!;
    private DropDown source = null!;
    private DropDown frequency = null!;
    private Label largestError = null!;
    private Node table = null!;

    /// <summary>
    /// Casts the chosen index straight to the enum, so the labels given to the Sound list must
    /// stand in the order of the enum's values.
    /// </summary>
    private FrequencySource Source => (FrequencySource)source.Chosen;

    public static void Open(CalibrationView view)
    {
        MenuManager.PushCurrentWindowState();
        MenuManager.Show<ViewPodCalibrationPanel>(Window, panel => panel.Show(view));
    }

    public void Show(CalibrationView shown)
    {
        view = shown;
        (date.Text, meaning.Text) = (view.Date, view.Meaning);
        source.Chosen = 0;
        // Called outright, so that a new view is drawn even when the first sound was chosen
        // already.
        ChooseSource();
    }

    protected override void OnCreated()
    {
        var screen = Node.Column("Screen", Theme.Gap, Margins.All(Theme.Edge)).Fill().Stretched();
        var top = screen.Row("Top", Theme.Gap);
        top.Button("← Back", MenuManager.PopWindowState);
        date = top.Text("", Theme.HeadingSize, bold: true);
        date.Node.Flexible();
        meaning = screen.Text("", Theme.SmallSize);
        meaning.Tint = Theme.Muted;

        var choices = screen.Row("Choices", Theme.Gap, alignment: Align.LowerLeft);
        source = SoundPage.AddChoice(choices, "Sound", ["Pure Tone", "Narrowband", "Broadband", "Oscillator"], _ => ChooseSource());
        frequency = SoundPage.AddChoice(choices, "Frequency", [], _ => ShowRows());
        var error = choices.Column("Error", Theme.SmallGap).Flexible().Stretched();
        error.Text("Largest error", Theme.SmallSize).Tint = Theme.Muted;
        largestError = error.Text("", Theme.HeadingSize, bold: true);

        var card = screen.Column("Card", Theme.SmallGap, Margins.All(Theme.Gap)).Flexible().AsCard().Stretched();
        // The heading sits outside the scrolled rows, so it stays in view and survives when
        // ShowRows empties the table.
        AddRow(card, bold: true, "Level", "Left", "Right");
        table = card.Add("Rows").Flexible().Scroll(Theme.SmallGap);
    }

    private static void AddRow(Node parent, bool bold, params ReadOnlySpan<string> cells)
    {
        var row = parent.Row("Row", Theme.Gap);
        foreach (var cell in cells) row.Text(cell, bold: bold).Node.Flexible();
    }

    private void ChooseSource()
    {
        frequencies = [.. view!.GetFrequencies(Source)];
        // Broadband sound has no frequency to choose. A single 0 takes its place, so that ShowRows
        // has an entry to look up and doesn't stop at an empty list.
        if (Source == FrequencySource.BroadBand) frequencies = [0];
        // Three cases: the one word for broadband, a label such as "250 Hz" for each frequency, or
        // "n/a" when the view has none for this sound.
        frequency.Options = Source == FrequencySource.BroadBand ? ["Broadband"]
            : frequencies.Length > 0 ? [.. frequencies.Select(value => $"{value} Hz")]
            : ["n/a"];
        frequency.Chosen = 0;
        ShowRows();
    }

    private void ShowRows()
    {
        // Clears the old result before the check for an empty list, or the rows of the previous
        // sound would remain under "n/a".
        table.DestroyChildren();
        largestError.Text = "";
        // The "n/a" option has no value behind it, so its index 0 would lie outside the array.
        if (frequencies.Length == 0) return;
        var chosen = frequencies[frequency.Chosen];
        foreach (var row in view!.GetRows(Source, chosen)) AddRow(table, bold: false, $"{row.Level} dB", row.Left, row.Right);
        var error = view.GetLargestError(Source, chosen);
        largestError.Text = $"{error:F1} dB";
        // An error equal to the threshold already counts as too large. The unrounded value is
        // compared: with a threshold of 3, an error of 2.96 reads "3.0 dB" and still passes.
        largestError.Tint = error < AudiometricCalibration.GetCalibrationErrorThreshold() ? Theme.Success : Theme.Danger;
    }
}
