/*
 * Shows an operator a patch whose luminance changes with each press, next to the number it should
 * have. Step either reads the fields and has GetSeries compute a new series, or moves on in the
 * one that runs. Show is the one place that changes `testIndex`, and it keeps patch, button and
 * number in line with it. Coming back to the page ends a running series.
 */
using Brisel.Shell;
using Quarl.Host;

namespace Brisel.Tasks.Vision;

/// <summary>Steps a patch through a series of luminances, so that a photometer can tell what the display makes of them.</summary>
public sealed class LuminanceCalibrationUI : ModePanel
{
    public const string Window = "PL_Luminance";

    private const int MostSteps = 10_000;

    private double[] luminances = [];
    /// <summary>
    /// Index into `luminances`, or -1 while no series runs; Step decides by it what the button
    /// does.
    /// </summary>
    private int testIndex = -1;
    private DropDown stepType = null!;
    private TextField start = null!;
    private TextField count = null!;
    private TextField size = null!;
    private TextField factor = null!;
    private Label sizeCaption = null!;
    private Label luminance = null!;
    private Box patch = null!;
    private Button next = null!;

    /// <summary>
    /// Goes by position, so "Linear" has to stay the first entry of the drop-down.
    /// </summary>
    private bool IsLinear => stepType.Chosen == 0;

    /// <summary>The luminances of a series, as shares of the light of white.</summary>
    /// <param name="stepsToMajorFactor">How many steps divide the luminance by <paramref name="step"/>; null where each takes it away.</param>
    public static double[] GetSeries(double first, int count, double step, double? stepsToMajorFactor) =>
    [
        .. Enumerable.Range(0, count).Select(
            i => stepsToMajorFactor is { } steps ? first * Math.Pow(step, -i / steps) : first - step * i),
    ];

    /// <summary>
    /// Step size and factor return to their usual values, while the starting luminance and the
    /// number of steps keep what was typed.
    /// </summary>
    public override void FocusAcquired()
    {
        ShowInputs();
        Show(-1);
    }

    public override void FocusLost() => Engine.Input.Focus = null;

    protected override void OnCreated()
    {
        var screen = Node.Row("Screen", Theme.Gap * 1.5f, Margins.All(Theme.Edge)).Fill().Stretched();
        var side = screen.Column("Inputs", Theme.SmallGap).Sized(width: 620).Stretched();
        side.Button("← Back", MenuManager.PopWindowState).Label!.Alignment = Align.MiddleLeft;
        side.Text("Measure the patch: contrasts are right where its light follows these numbers, as on an sRGB display.", Theme.SmallSize);
        start = AddField(side, "Starting luminance, from 0 to 1:", "1.0", out _);
        count = AddField(side, "Number of steps:", "11", out _);
        side.Text("Steps:", Theme.SmallSize).Tint = Theme.Muted;
        stepType = side.DropDown(["Linear", "Exponential"], 0, _ => ShowInputs());
        // Caption and text are left blank, because ShowInputs fills in both to suit the kind of
        // steps.
        size = AddField(side, "", "", out sizeCaption);
        factor = AddField(side, "Steps to Major Factor:", "10.0", out _);
        side.Add("Space").Flexible();
        luminance = side.Text("", Theme.HeadingSize, bold: true);
        next = side.Button("Start", Step, ButtonStyle.Primary);

        var area = screen.Add("Area").Flexible().OnMeanLight();
        patch = area.Add("Patch").At(Align.Center, default, new(800)).Add<Box>();
    }

    private static TextField AddField(Node parent, string caption, string text, out Label label)
    {
        var column = parent.Column("Input", Theme.SmallGap / 2).Stretched();
        label = column.Text(caption, Theme.SmallSize);
        label.Tint = Theme.Muted;
        return column.Field(text: text, kind: TextFieldKind.Decimal);
    }

    private void ShowInputs()
    {
        (sizeCaption.Text, size.Text) = IsLinear ? ("Step Size:", "0.1") : ("Major Factor:", "2.0");
        // Set for linear steps too: Step parses this field even while it is hidden, and would
        // refuse to start if it held no positive number.
        factor.Text = "10.0";
        // The parent is the column that AddField made, so the caption disappears along with the
        // field.
        factor.Node.Parent!.Active = !IsLinear;
    }

    private void Step()
    {
        if (testIndex >= 0)
        {
            // After the last luminance the series ends: with 11 of them, a press at index 10 leads
            // to -1, which hides the patch and offers "Start" again.
            Show(testIndex + 1 < luminances.Length ? testIndex + 1 : -1);
            return;
        }
        // What is no number, or would be an endless series, changes nothing.
        if (!double.TryParse(start.Text, out var first) || !double.TryParse(count.Text, out var steps) || steps is not (>= 1 and <= MostSteps)
            || !double.TryParse(size.Text, out var step) || !double.TryParse(factor.Text, out var toMajor) || toMajor <= 0)
        {
            return;
        }
        // A fraction of a step is cut off, so 10.7 gives 10. From 1.0 with 11 steps, linear steps
        // of 0.1 go down to 0; a major factor of 2 with 10 steps to it ends at 0.5, since the last
        // is 2 to the power of -10/10.
        luminances = GetSeries(first, (int)steps, step, IsLinear ? null : toMajor);
        Show(0);
    }

    private void Show(int index)
    {
        testIndex = index;
        patch.Node.Active = index >= 0;
        next.Text = index >= 0 ? "Next" : "Start";
        luminance.Text = index >= 0 ? $"{luminances[index]:0.#####}" : "";
        // Only the colour is clamped to the range from 0 to 1; the label prints the number as it
        // stands in the series.
        if (index >= 0) patch.Tint = Light.ToColor(Math.Clamp(luminances[index], 0, 1));
    }
}
