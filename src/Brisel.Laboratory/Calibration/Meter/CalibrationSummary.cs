/*
 * Shows which calibration is in force, lets the operator pick another one and one to compare it
 * with, and lists the errors that reach a settable threshold. The constructor only builds the
 * controls; Refresh fills them from the calibration history, so the lists stay empty until it has
 * run. All state about calibrations lives in the static AudiometricCalibration, and the controls
 * read it anew. A change of either choice or of the threshold ends in ShowErrors, which makes the
 * three lines look up their views again.
 */
using Quarl.Host;
using static Quarl.Audio.Audiometry.AudiometricCalibration;

namespace Brisel.Laboratory;

/// <summary>Which calibration is in force, and how far it, an older one and the last check stray from what they should be.</summary>
internal sealed class CalibrationSummary
{
    /// <summary>
    /// Its options are only the complete calibrations, so an option has to go through choices to
    /// become a place in the history.
    /// </summary>
    private readonly DropDown inForce;
    /// <summary>
    /// Its options are the whole history, incomplete calibrations included, so an option is itself
    /// the place.
    /// </summary>
    private readonly DropDown compared;
    private readonly TextField threshold;
    private readonly Label otherDevice;
    private readonly Line calibrationErrors;
    private readonly Line comparisonErrors;
    private readonly Line validationErrors;

    /// <summary>The places in the history of those that can be in force.</summary>
    private int[] choices = [];

    /// <summary>When the calibration was made with which somebody last chose to compare. A new one moves its place in the history.</summary>
    private DateTimeOffset? chosenDate;

    public CalibrationSummary(Node parent)
    {
        var top = parent.Row("Choices", Theme.Gap, alignment: Align.LowerLeft);
        inForce = SoundPage.AddChoice(top, "Calibration in force", [], option =>
        {
            // With choices [0, 2, 3], option 1 puts the calibration at place 2 in force.
            SetCustomCalibration(choices[option]);
            // Another calibration in force also means another one before it, unless a date was
            // chosen. The field is assigned only after this handler is made, hence the
            // null-forgiving operator.
            compared!.Chosen = FindCompared();
            ShowDevice();
            ShowErrors();
        });
        compared = SoundPage.AddChoice(top, "Compared with", [], option =>
        {
            chosenDate = GetHistoricCalibrationDate(option);
            ShowErrors();
        });
        var column = top.Column("Threshold", Theme.SmallGap / 2).Sized(width: 300).Stretched();
        column.Text("Errors from (dB)", Theme.SmallSize).Tint = Theme.Muted;
        threshold = column.Field(kind: TextFieldKind.Decimal);
        threshold.Ended += _ => TakeThreshold();

        otherDevice = parent.Text("", Theme.SmallSize);
        (otherDevice.Tint, otherDevice.Plain) = (Theme.Danger, true);
        calibrationErrors = new(parent, "Errors of the calibration", () => GetCustomCalibration() is { } profile ? new SingleCalibrationView(profile) : null);
        // Chosen is -1 while nothing can be compared, and the line then shows "n/a".
        comparisonErrors = new(parent, "Changes since the other one", () =>
            GetCustomCalibration() is { } profile && compared.Chosen >= 0 && GetHistoricCalibrationProfile(compared.Chosen) is { } other
                ? new ComparedCalibrationView(profile, other)
                : null);
        validationErrors = new(parent, "Errors in the last check", () => GetValidationResults() is { } results ? new ValidationView(results) : null);
    }

    public void Refresh()
    {
        var history = Enumerable.Range(0, NumHistoricCalibrationProfiles()).ToArray();
        // Must be set before FindCompared is called below, as that searches choices.
        choices = [.. history.Where(IsHistoricCalibrationComplete)];
        inForce.Options = [.. choices.Select(DateOf)];
        // Gives -1 if the calibration in force isn't among the complete ones.
        inForce.Chosen = Array.FindIndex(choices, IsSelectedHistoricCalibrationProfile);
        compared.Options = [.. history.Select(DateOf)];
        compared.Chosen = FindCompared();
        (inForce.Interactable, compared.Interactable) = (choices.Length > 0, history.Length > 0);
        threshold.Text = $"{GetCalibrationErrorThreshold():0.##}";
        ShowDevice();
        ShowErrors();

        static string DateOf(int index) => $"{GetHistoricCalibrationDate(index):yyyy-MM-dd HH:mm}";
    }

    /// <summary>Unless somebody has chosen, that is the one before the one in force: it shows best what has changed.</summary>
    private int FindCompared()
    {
        var history = Enumerable.Range(0, NumHistoricCalibrationProfiles()).ToArray();
        // Gives -1 while chosenDate is null or when no calibration of that date is left.
        var remembered = Array.FindIndex(history, place => GetHistoricCalibrationDate(place) == chosenDate);
        // The complete calibration that follows the one in force in the list: with choices [0, 2,
        // 3] and 2 in force, that is 3. If none follows, it is 0.
        var before = choices.SkipWhile(place => !IsSelectedHistoricCalibrationProfile(place)).Skip(1).FirstOrDefault();
        // The limit turns the 0 into -1 when the history is empty.
        return remembered >= 0 ? remembered : Math.Min(before, history.Length - 1);
    }

    private void TakeThreshold()
    {
        // Rounds to hundredths. Math.Round takes halves to the even number, so the small addition
        // lifts them: 0.125 becomes 12.5001, then 13, then 0.13 instead of 0.12. Text that isn't a
        // number changes nothing.
        if (double.TryParse(threshold.Text, out var value)) SetCalibrationErrorThreshold(Math.Round(value * 100 + 0.0001) / 100);
        // Puts the value that holds back into the field, which also replaces unreadable text.
        threshold.Text = $"{GetCalibrationErrorThreshold():0.##}";
        ShowErrors();
    }

    /// <summary>Says so if another sound device is heard than the one whose levels hold.</summary>
    public void ShowDevice()
    {
        otherDevice.Node.Active = OtherDevice is not null;
        if (OtherDevice is { } device) otherDevice.Text = $"Its levels were {SoundPage.DescribeOther(device)}";
    }

    private void ShowErrors()
    {
        calibrationErrors.Refresh();
        comparisonErrors.Refresh();
        validationErrors.Refresh();
    }

    private sealed class Line
    {
        private readonly Label text;
        private readonly Button view;
        private readonly Func<CalibrationView?> find;

        public Line(Node parent, string caption, Func<CalibrationView?> find)
        {
            this.find = find;
            var row = parent.Row(caption, Theme.Gap);
            var words = row.Column("Words", 0).Flexible().Stretched();
            words.Text(caption, Theme.SmallSize).Tint = Theme.Muted;
            text = words.Text("", bold: true);
            // Calls find again at the click, so the panel opens what holds then. Refresh disables
            // the button where find gave nothing.
            view = row.Button("View", () => ViewPodCalibrationPanel.Open(find()!));
        }

        public void Refresh()
        {
            var found = find();
            text.Text = found?.DescribeErrors() ?? "n/a";
            view.Interactable = found is not null;
        }
    }
}
