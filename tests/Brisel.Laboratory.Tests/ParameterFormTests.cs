/*
 * Builds forms from the attributes on property classes and uses them as a person would, through a
 * headless host. Complete makes a Settings object with its default values, Show spawns a form for
 * it, and Choose, Enter and DoubleClick find controls by the text they show. What came of it is
 * read from the settings object, its JSON or the texts on the page. Settings, Pitch and Tone at
 * the end are the samples whose attributes decide which controls, defaults and limits appear, so
 * changing them changes what the tests find. The two theories check FormView's rules for names
 * without a form.
 */
using System.Text.Json.Nodes;
using Brisel.Shell;
using Quarl.Host;
using Quarl.Parameters;
using Quarl.Scripting;

namespace Brisel.Laboratory.Tests;

public sealed class ParameterFormTests : IDisposable
{
    private readonly HeadlessHost host = new();

    public void Dispose() => host.Dispose();

    [Fact]
    public void A_staircase_is_edited_saved_and_read_back_unchanged()
    {
        var settings = Complete();
        Show(settings);
        Choose("Total Reversal Count", "Trial Count");
        // Fields are found by the value they show, so 40 and 3 have to be on the page at this
        // point.
        Enter("40", "25");
        // 20000 is above the limit and becomes 10000, which is checked below in the object and on
        // the page.
        Enter("3", "20000");
        // A double click on the label replaces the number by the name of a script variable, and
        // another one takes that back. "3 down" is made a legal name, "_3down".
        DoubleClick("Steps Down:");
        Enter("Script variable", "3 down");
        host.Press("Switch");

        var staircase = (SimpleStaircaseAlgorithm)settings.Algorithm;
        Assert.Equal((10000, "_3down", false), (staircase.CorrectToStepDown, staircase.StepsDownKey, settings.Feedback));
        string[] shown = [.. host.Texts()];
        Assert.Contains("10000", shown);

        Settings copy = new();
        // The JSON goes through text, as it would in a saved file, so a value that exists just in
        // memory would be missing from the copy.
        copy.Deserialize((JsonObject)JsonNode.Parse(settings.Serialize().ToJsonString())!);
        Show(copy);

        Assert.Equal(settings.Serialize().ToJsonString(), copy.Serialize().ToJsonString());
        Assert.Equal(shown, host.Texts());
        Assert.Empty(host.Problems);

        DoubleClick("Steps Down:");
        Assert.Equal("", ((SimpleStaircaseAlgorithm)copy.Algorithm).StepsDownKey);
    }

    [Fact]
    public void A_variable_that_comes_after_one_that_was_taken_back_has_its_own_name()
    {
        var settings = Complete();
        Show(settings);
        DoubleClick("Steps Down:");
        // The name is typed without Enter and then taken back. The field that comes up afterwards
        // must start empty, or the result would hold both names.
        host.Type("level");
        DoubleClick("Steps Down:");
        DoubleClick("Steps Down:");
        host.Type("count");
        host.PressKey(Key.Enter);
        Assert.Equal("count", ((SimpleStaircaseAlgorithm)settings.Algorithm).StepsDownKey);
    }

    [Fact]
    public void The_field_for_a_variables_name_comes_before_the_list_of_variables_which_opens_as_wide_as_both()
    {
        var settings = Complete();
        Show(settings, new KeyInfo(typeof(int), "level"));
        DoubleClick("Steps Down:");
        // The double click has put the focus into the field for the name, which is why Tab leads
        // from there to the list.
        var field = (Control)host.Engine.Input.Focus!;
        host.PressKey(Key.Tab);
        host.PressKey(Key.Space);
        host.Run(1);
        Assert.True(host.Find("DropDownList/Panel").Width > field.Node.Width);
        // The first Space opened the list, this one takes the variable in it.
        host.PressKey(Key.Space);
        Assert.Equal("level", ((SimpleStaircaseAlgorithm)settings.Algorithm).StepsDownKey);
    }

    /// <summary>Looking at a form, and leaving a field as it was, changes nothing.</summary>
    [Fact]
    public void A_value_keeps_the_digits_that_its_field_doesnt_show()
    {
        var settings = Complete();
        // One third has more digits than the seven that the field shows. If the form wrote back
        // the text it displays, the value would become 0.3333333.
        settings.Gain = 1 / 3.0;
        Show(settings);

        host.Press("0.3333333");
        host.PressKey(Key.Enter);
        host.PressKey(Key.Tab);

        Assert.Equal(1 / 3.0, settings.Gain);
        Enter("0.3333333", "-2");
        // -2 lies below the lowest value of Gain, so 0 is taken.
        Assert.Equal(0, settings.Gain);
    }

    [Fact]
    public void An_emptied_number_says_what_holds()
    {
        var settings = Complete();
        settings.Gain = 0.75;
        Show(settings);

        host.Press("Gain:");
        host.PressKey(Key.A, Key.LeftControl);
        host.PressKey(Key.Delete);
        host.PressKey(Key.Enter);

        // An empty field is no number, so the value that still holds is shown again.
        Assert.Contains("0.75", host.Texts());
        Assert.Equal(0.75, settings.Gain);
    }

    [Fact]
    public void A_chosen_text_stays_until_another_is_chosen()
    {
        var settings = Complete();
        // "Gone" isn't among the voices on offer. The list shows it as missing, and just building
        // the form must not replace it.
        settings.Voice = "Gone";
        Show(settings);
        Assert.Equal("Gone", settings.Voice);

        Choose("Missing: Gone", "Alto");

        Assert.Equal("Alto", settings.Voice);
    }

    [Fact]
    public void Settings_of_a_newer_version_are_named_and_kept_until_they_are_replaced()
    {
        // No algorithm here has this type. Its JSON has to come out unchanged, "Depth" included,
        // until another algorithm is chosen.
        const string algorithm = """{"Type":"Oracle","Depth":3}""";
        Settings settings = new();
        settings.Deserialize((JsonObject)JsonNode.Parse($$"""{"Type":"Sample","Algorithm":{{algorithm}}}""")!);
        Show(settings);
        Assert.False(host.Shows("Steps Up"));
        Assert.Equal(algorithm, settings.Serialize()["Algorithm"]!.ToJsonString());

        Choose("Missing: Oracle", "Simple Staircase");

        Assert.True(host.Shows("Steps Up"));
        Assert.Equal("Simple Staircase", (string?)settings.Serialize()["Algorithm"]!["Type"]);
    }

    [Fact]
    public void A_template_is_linked_to_the_source_that_leads_it()
    {
        ControlledDoubleParameterTemplate template = new(new Pitch()) { Controller = "Algorithm", ControllerParameter = 1 };
        // The template names its controller by a property, so the parameter needs a parent that
        // has an "Algorithm".
        template.ControlledParameter.SetParent(Complete());
        template.BuildPartialPropertyGroup();
        host.Show(root => FormView.SpawnParameterTemplateWidgets(
            template, [("Unassigned", "", 0), ("First", "Algorithm", 0), ("Second", "Algorithm", 1)],
            FormView.SpawnPropertyGroupContainer(root.Add("Form").Fill().Scroll(), "Pitch")));

        // Name and index together pick the entry: ("Algorithm", 1) is "Second", while
        // ("Algorithm", 0) would be "First".
        Assert.Equal(["Second", "Linear"], host.Scenes.GetAll<DropDown>().Where(box => box.Running).Select(box => box.Label.Text));
        Choose("Second", "First");
        Enter("440", "20000");

        Assert.Equal(("Algorithm", 0), (template.Controller, template.ControllerParameter));
        // 20000 is held at Pitch's highest value of 8000.
        Assert.Equal(8000, ((SimpleDoubleLinearSteps)template.StepTemplate).BaseValue);
    }

    [Fact]
    public void A_number_that_fills_its_field_leaves_no_unit_on_what_stands_beside_it()
    {
        ControlledDoubleParameterTemplate template = new(new Pitch());
        template.BuildPartialPropertyGroup();
        host.Show(root => FormView.SpawnPropertyWidgets(template, root.Add("Form").Fill().Scroll(), SpawningBehavior.PropertyFrame));
        var units = CountUnits();
        host.Press("440");
        // The digits leave no room for the unit in this one field, so a single "Hz" disappears and
        // those of the other fields stay.
        host.Type("0000000000000000000");
        host.StepFrame();
        Assert.Equal(units - 1, CountUnits());

        int CountUnits() => host.Texts().Count(text => text == "Hz");
    }

    [Fact]
    public void Each_box_stands_out_from_what_it_lies_on()
    {
        host.Show(root =>
        {
            var page = root.Add("Page").Fill().AsCard().Add("Form").Fill().Scroll();
            // The inner group lies in the frame of the outer one, and that lies on the page's
            // card, so three boxes are stacked.
            FormView.SpawnPropertyGroupContainer(FormView.SpawnPropertyGroupContainer(page, "Outer").PropertyFrame, "Inner");
        });
        var inner = host.Find("Inner").GetAbove<PropertyGroupContainer>()!.Node;
        // From the inside out: the inner group, the outer one two nodes above it, and the page.
        // Neighbours must differ in tint, so it alternates.
        var faces = new[] { inner, inner.Parent!.Parent!, host.Find("Page") }.Select(node => node.Get<Box>()!.Tint);
        Assert.Equal([Theme.Surface, Theme.Background, Theme.Surface], faces);
    }

    [Fact]
    public void Lists_grow_and_are_put_in_order()
    {
        var settings = Complete();
        Show(settings);
        host.Press("Add");
        host.Press("Add");
        // Renaming sets "Tone (2)" free, and the next element that is added gets that name again.
        Enter("Tone (2)", "Low");
        host.Press("Add");
        // A blank name isn't taken, so the element remains "Low".
        Enter("Low", " ");
        Assert.Equal(["Tone", "Low", "Tone (2)"], settings.Tones.Select(tone => tone.ItemTitle));

        host.Press("Edit");
        // "Tone" moves below "Low" and stays selected, so "Rename" applies to it in its new place.
        host.Press("Down");
        host.Press("Rename");
        host.Run(0.3);
        host.PressKey(Key.A, Key.LeftControl);
        host.Type("High");
        host.Press("Confirm");
        host.Press("Done");
        Assert.Equal(["Low", "High", "Tone (2)"], settings.Tones.Select(tone => tone.ItemTitle));
        Assert.True(host.Shows("High"));
    }

    /// <summary>
    /// Spaces are removed, and a name that would begin with a digit gets an underscore in front. An
    /// empty name stays empty.
    /// </summary>
    [Theory]
    [InlineData(" 3db ", "_3db")]
    [InlineData("_gain", "_gain")]
    [InlineData("my gain", "mygain")]
    [InlineData("", "")]
    public void Names_of_variables_are_made_legal(string typed, string key) => Assert.Equal(key, FormView.ToKey(typed));

    /// <summary>
    /// "Tone" and "Tone (2)" are taken, so both lead to "Tone (3)": a number in brackets is counted
    /// on. The "(x)" is no number and counts as part of the name, so a new "(2)" follows it.
    /// </summary>
    [Theory]
    [InlineData("Tone", "Tone (3)")]
    [InlineData("Tone (2)", "Tone (3)")]
    [InlineData("A (x)", "A (x) (2)")]
    [InlineData("Free", "Free")]
    public void New_elements_get_names_of_their_own(string name, string unique) =>
        Assert.Equal(unique, FormView.GetUniqueListItemName(name, new[] { "Tone", "Tone (2)", "A (x)" }.Select(title => new Tone { ItemTitle = title })));

    /// <summary>
    /// BuildPartialPropertyGroup fills in the defaults from the attributes. Without it, Algorithm
    /// would still be null.
    /// </summary>
    private static Settings Complete()
    {
        Settings settings = new();
        settings.BuildPartialPropertyGroup();
        return settings;
    }

    /// <summary>
    /// Without variables the form gets null, not an empty list. Check comes last, when the widgets
    /// it looks after are there.
    /// </summary>
    private void Show(IPropertyGroup settings, params KeyInfo[] variables) => host.Show(root =>
    {
        var form = root.Add("Form").Fill().Scroll().Add(new SettingsForm { Settings = settings, Variables = variables.Length > 0 ? variables : null });
        FormView.SpawnPropertyWidgets(settings, form.Node, SpawningBehavior.PropertyFrame);
        form.Check();
    });

    private void Choose(string chosen, string other)
    {
        host.Press(chosen);
        host.Press(other);
    }

    /// <summary>
    /// Control and A select the old text, so that typing replaces it, and Enter makes the form take
    /// the value.
    /// </summary>
    private void Enter(string field, string text)
    {
        host.Press(field);
        host.PressKey(Key.A, Key.LeftControl);
        host.Type(text);
        host.PressKey(Key.Enter);
    }

    private void DoubleClick(string label)
    {
        host.Press(label);
        host.Press(label);
    }

    [PropertyChoiceTitle("Sample")]
    private sealed class Settings : StimulusPropertyGroup
    {
        [BoolDisplay("Feedback", true)]
        public bool Feedback { get; set; }

        [AppendSelection(typeof(SimpleStaircaseAlgorithm), typeof(AdaptiveScanAlgorithm))]
        public IBinaryOutcomeAlgorithm Algorithm { get; set; } = null!;

        [DoubleFieldDisplay("Gain", 1, 0, 10)]
        public double Gain { get; set; }

        /// <summary>
        /// The options come from the method named here. retainMissingValues keeps a stored voice
        /// that isn't among them.
        /// </summary>
        [StringDropdownDisplay("Voice", "Alto", retainMissingValues: true, nameof(Voices))]
        public string Voice { get; set; } = "";

        [PropertyGroupList("Tones")]
        [AppendAddition(typeof(Tone))]
        public List<Tone> Tones { get; set; } = [];

        private static string[] Voices() => ["Alto", "Bass"];
    }

    /// <summary>
    /// The four values are inherited, so their attributes stand on the class and name them. After
    /// the label come the default, the lowest and highest value, and the unit: 440, from 20 to
    /// 8000, in Hz.
    /// </summary>
    [DoubleFieldDisplay("BaseValue", "Base Pitch", 440, 20, 8000, "Hz")]
    [DoubleFieldDisplay("BaseStepSize", "Step Size", 10, 0, 1000, "Hz")]
    [DoubleFieldDisplay("Min", "Lowest Pitch", 100, 20, 8000, "Hz")]
    [DoubleFieldDisplay("Max", "Highest Pitch", 2000, 20, 8000, "Hz")]
    private sealed class Pitch : ControlledSimpleDoubleProperty;

    [PropertyChoiceTitle("Tone")]
    private sealed class Tone : StimulusPropertyGroup
    {
        /// <summary>
        /// This property holds the name that the list shows for an element, and that renaming
        /// changes.
        /// </summary>
        [PropertyGroupItemTitle("ItemTitle")]
        public string ItemTitle { get; set; } = "";
    }
}
