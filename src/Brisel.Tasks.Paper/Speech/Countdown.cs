using Quarl.Parameters;

namespace Brisel.Tasks.Paper;

/// <summary>What a participant sees before they speak.</summary>
[PropertyGroupTitle("Countdown Type", "CountdownType")]
[PropertyGroupInfo("The type of countdown to use.")]
public interface ICountdownType : IPropertyGroup;

[PropertyChoiceTitle("No Countdown", "NoCountdown")]
[PropertyChoiceInfo("No clock.")]
public sealed class NoCountdown : CommonPropertyGroup, ICountdownType;

[PropertyChoiceTitle("Countdown", "Countdown")]
[PropertyChoiceInfo("A clock counts down.")]
public sealed class Countdown : CommonPropertyGroup, ICountdownType
{
    [RunsWith(atMost: Doable.Seconds)]
    [DoubleFieldDisplay("Countdown Rate", initial: 1, minimum: 0, postfix: "words/s")]
    [FieldInfo("How many seconds each word stays, whatever the unit says. Usually 1.")]
    public double CountdownRate { get; set; }

    [StringFieldDisplay("Countdown Text", "3, 2, 1")]
    [FieldInfo("What counts down, with commas.")]
    public string CountdownText { get; set; } = "";

    public string[] GetCountdownTextList() => CountdownText.Split(',', StringSplitOptions.TrimEntries);
}
