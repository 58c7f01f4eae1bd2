/*
 * Tests the tree that settings groups form: filling it with defaults, naming the path to a group,
 * walking it, and finding its properties and choices by reflection. Paths and roots are traced
 * upwards through the parents, so a group has to be built into its tree before it can be asked for
 * them.
 */
namespace Quarl.Parameters.Tests;

public class GroupTreeTests
{
    [Fact]
    public void A_completed_tree_holds_default_choices_and_keeps_what_was_there()
    {
        // Just one branch is given. Building must add what is missing beside and below it without
        // resetting Steps from 5.
        Assessment assessment = new() { Task = new DigitSequenceTask { Algorithm = new AdaptiveScanAlgorithm { Steps = 5 } } };

        assessment.BuildPartialPropertyGroup();

        var task = (DigitSequenceTask)assessment.Task;
        Assert.Equal(1000, task.IntertrialInterval.Value);
        Assert.Equal(5, ((AdaptiveScanAlgorithm)task.Algorithm).Steps);
        Assert.Equal("Scalar", ((AdaptiveScanAlgorithm)task.Algorithm).NarrowingBehavior.GetSelectionTitle());
    }

    [Fact]
    public void Paths_name_the_way_from_the_top_of_the_task()
    {
        var assessment = Sample.WithTones("High", "Low");
        var staircase = (SimpleStaircaseAlgorithm)((DigitSequenceTask)assessment.Task).Algorithm;

        Assert.Equal("", assessment.GetGroupPath(true));
        // A path joins stored names with dots. A list item begins it anew with an asterisk and its
        // title, as in "*Low.Level" for the second tone.
        Assert.Equal("Task Configuration.Algorithm.Termination Rule", staircase.TerminationRule.GetGroupPath(true));
        Assert.Equal("*Low.Level", assessment.Tones[1].Level.GetGroupPath(true));
        Assert.Same(assessment, staircase.TerminationRule.GetRoot(true));
        Assert.Equal("Low", assessment.Tones[1].Level.GetParentListItemTitle());
        Assert.Null(staircase.GetParentListItemTitle());

        Tone lost = new();
        // The tone knows its parent, but the parent doesn't hold the tone, so there is no name for
        // this part of the way.
        lost.SetParent(assessment);
        Assert.Contains("Unable to trace path", Assert.Throws<InvalidOperationException>(() => lost.GetGroupPath(true)).Message);
    }

    [Fact]
    public void A_walk_yields_parents_first_and_enters_lists()
    {
        var assessment = Sample.WithTones("High", "Low");

        Assert.Equal<IPropertyGroup>(
            [assessment.Tones[0], assessment.Tones[0].Level, assessment.Tones[1], assessment.Tones[1].Level],
            assessment.GetAll<IPropertyGroup>().Where(group => group is Tone or ILevel));
    }

    /// <summary>A staged staircase declares the defaults of the stages inside it.</summary>
    [Fact]
    public void Mirrored_fields_take_the_values_of_what_they_mirror()
    {
        // Alone, the stages have no defaults and hold 0. Inside a StagedStaircaseAlgorithm the
        // same field gets 3, and its limits are found by searching up the hierarchy.
        Assert.Equal(0, new Staircase2Stage().Stage1StepsUp);

        var stages = (Staircase1Stage)Sample.Complete<StagedStaircaseAlgorithm>().StaircaseValues;

        Assert.Equal(3, stages.Stage1StepsUp);
        var display = Assert.IsType<IntFieldDisplayAttribute>(stages.SearchHierarchyForConcreteFieldAttribute("Stage1StepsUp"));
        Assert.Equal(10000, display.Maximum);
    }

    [Fact]
    public void Forms_show_base_classes_first_and_obey_the_order_value()
    {
        Assert.Equal(
            ["Value", "ValueKey", "StandardBehavior"],
            typeof(SimpleIntValueStore).GetSortedProperties().Select(property => property.Name).Where(name => name != "Standard"));
        Assert.Equal("Script", typeof(ScriptedAlgorithm).GetSortedProperties().Last().Name);
    }

    [Fact]
    public void The_program_offers_choices_from_higher_projects_in_its_order()
    {
        // The first type offered becomes the default choice. Offering FixedLevel again neither
        // doubles it nor moves it to the front.
        OpenChoices.Offer<Shelf>(nameof(Shelf.Levels), typeof(ControlledLevel), typeof(FixedLevel));
        OpenChoices.Offer<Shelf>(nameof(Shelf.Levels), typeof(FixedLevel));

        var levels = typeof(Shelf).GetProperty(nameof(Shelf.Levels))!;
        Assert.Equal([typeof(ControlledLevel), typeof(FixedLevel)], levels.GetSelectionTypes());
        Assert.IsType<ControlledLevel>(Sample.Complete<Shelf>().Levels);
        Assert.Throws<ArgumentException>(() => OpenChoices.Offer<Shelf>(nameof(Shelf.Levels), typeof(Tone)));
    }

    /// <summary>
    /// Offers are kept per class and property, so those made for this private class reach no other
    /// test.
    /// </summary>
    private sealed class Shelf : StimulusPropertyGroup
    {
        [AppendSelection]
        public ILevel Levels { get; set; } = null!;
    }
}
