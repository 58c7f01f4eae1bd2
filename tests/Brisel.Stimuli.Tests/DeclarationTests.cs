using Brisel.Stimuli;
using Quarl.Parameters;

namespace Brisel.Tests;

public class DeclarationTests
{
    [Fact]
    public void The_settings_are_declared_soundly() => Assert.Empty(GroupDeclarations.FaultsIn(typeof(StimulusBase).Assembly));

    [Fact]
    public void Every_controlled_number_can_be_stepped()
    {
        var kinds = typeof(StimulusBase).Assembly.GetTypes()
            .Where(type => !type.IsAbstract && type.IsAssignableTo(typeof(IControlled)))
            .Where(type => !type.IsAssignableTo(typeof(ControlledStringProperty))).ToArray();
        Assert.NotEmpty(kinds);
        Assert.All(kinds, kind =>
        {
            var template = new FixedPresentationAlgorithm().BuildTemplate((IControlled)Activator.CreateInstance(kind)!)!;
            template.BuildPartialPropertyGroup();
            template.Initialize();
            Assert.True(template.CouldStepTo(0));
            Assert.NotEqual(ValueAt(0), ValueAt(1) == ValueAt(0) ? ValueAt(-1) : ValueAt(1));

            double ValueAt(int step) => ((INumberParameterTemplate)template).GetPartialValue(step);
        });
    }
}
