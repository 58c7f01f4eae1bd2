namespace Quarl.Scripting;

/// <summary>
/// What a function body is made of. All types are checked when a statement is built, so running one only walks through steps.
/// </summary>
public abstract partial class Statement : IExecutable
{
    public abstract Step BindStep();

    protected static void EnsureBoolean(IValueGetter condition, KeywordToken keyword, string role = "Condition")
    {
        var type = condition.GetValueType();
        if (type != typeof(bool))
        {
            throw new ScriptParsingException(keyword, $"{role} of {keyword} statement is not a boolean value: type {type.Name}");
        }
    }
}

/// <summary>Several statements in the place of one, such as the increments of a <c>for</c> loop.</summary>
public sealed class MultiStatement(IReadOnlyList<IExecutable> statements) : Statement
{
    public override Step BindStep() => statements.GetStep();
}

internal static class StatementExtensions
{
    /// <summary>The step that runs statements one after the other, until one of them leads elsewhere.</summary>
    public static Step GetStep(this IReadOnlyList<IExecutable> statements)
    {
        Step[] steps = [.. statements.Select(statement => statement.GetStep())];
        return context =>
        {
            foreach (var step in steps)
            {
                context.Cancellation.ThrowIfCancellationRequested();
                var state = step(context);
                if (state != FlowState.Nominal) return state;
            }

            return FlowState.Nominal;
        };
    }

    /// <summary>The step of a statement that may be missing, and then does nothing.</summary>
    public static Step GetOptionalStep(this IExecutable? statement) => statement?.GetStep() ?? (_ => FlowState.Nominal);

    /// <summary>Whether a loop ends with a pass of its body, and where its own end then leads.</summary>
    public static bool EndsLoop(this FlowState pass, out FlowState loop)
    {
        loop = pass == FlowState.Return ? FlowState.Return : FlowState.Nominal;
        return pass >= FlowState.LoopBreak;
    }
}
