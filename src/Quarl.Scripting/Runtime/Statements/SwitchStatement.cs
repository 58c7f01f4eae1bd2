/*
 * Binds the switch value at its own type and lays labels and section steps out in two parallel
 * arrays. Each run searches the labels for the value and takes the step at the same index, or the
 * default step.
 */
namespace Quarl.Scripting;

/// <summary>Runs the one section whose label equals the value. Sections never run into the next one.</summary>
public sealed class SwitchStatement(IValueGetter switchValue, Block? defaultBlock, IReadOnlyDictionary<object, Block> switchBlocks)
    : Statement
{
    public override Step BindStep() =>
        BuiltInTypes.Dispatch(switchValue.GetValueType(), new Choosing(switchValue, defaultBlock, switchBlocks));

    private readonly struct Choosing(IValueGetter switchValue, Block? defaultBlock, IReadOnlyDictionary<object, Block> switchBlocks)
        : ITypeAction<Step>
    {
        public Step Run<T>()
        {
            var getValue = switchValue.GetAs<T>();
            T[] labels = [.. switchBlocks.Keys.Cast<T>()];
            Step[] sections = [.. switchBlocks.Values.Select(block => block.GetStep())];
            var otherwise = defaultBlock.GetOptionalStep();
            return context =>
            {
                var value = getValue(context);
                // Without this check a null would match no label and run the default section.
                if (value is null) throw new ScriptRuntimeException("The value of a switch statement is null.");
                var index = Array.IndexOf(labels, value);
                var state = index < 0 ? otherwise(context) : sections[index](context);
                // A break ends only the switch, so it must not reach a surrounding loop. Other
                // states, such as Return, pass through.
                return state == FlowState.LoopBreak ? FlowState.Nominal : state;
            };
        }
    }
}
