/*
 * Checks how settings classes are declared. FaultsIn takes an assembly or a single type and
 * answers with one message per fault; the assembly of IPropertyGroup must yield none, while Slips
 * is wrong on purpose and must yield the listed ones.
 */
namespace Quarl.Parameters.Tests;

public class GroupDeclarationsTests
{
    [Fact]
    public void The_settings_of_this_project_are_declared_soundly() =>
        Assert.Empty(GroupDeclarations.FaultsIn(typeof(IPropertyGroup).Assembly));

    [Fact]
    public void Slips_are_found()
    {
        // Sequences are compared, so the order of the messages counts, and it isn't the order of
        // the properties in Slips.
        Assert.Equal(
            [
                "Trials begins as 20 in its property, but as 10 in its display",
                "stores two members as \"Twice\"",
                "TooLow begins outside its limits",
                "Choice names no method that lists its choices",
                "Text is a Double shown by a StringFieldDisplayAttribute",
                "OrphanKey is the key of \"Orphan\", which is no input field",
                "Bare has no display",
                "Level can't hold its choice Tone",
            ],
            GroupDeclarations.FaultsIn(typeof(Slips)));
    }

    private sealed class Slips : StimulusPropertyGroup
    {
        /// <summary>
        /// Display and property agree on 0, so the limits 1 to 5 are the one rule broken here.
        /// </summary>
        [IntFieldDisplay("Too Low", 0, 1, 5)]
        public int TooLow { get; set; }

        [IntFieldDisplay("Trials", "Trials", 10, 1, 50)]
        public int Trials { get; set; } = 20;

        [EnumDropdownDisplay("Choice", Language.English, "Lost")]
        public Language Choice { get; set; }

        [StringFieldDisplay("Text")]
        public double Text { get; set; }

        [DisplayInputFieldKey]
        public string OrphanKey { get; set; } = "";

        [DisplayInputField]
        public int Bare { get; set; }

        [AppendSelection(typeof(Tone))]
        public ILevel Level { get; set; } = null!;

        [BoolDisplay("Twice", "One", true)]
        public bool One { get; set; }

        [BoolDisplay("Twice", "Two", true)]
        public bool Two { get; set; }
    }
}
