/*
 * Runs a loop from a header of three parts, of which only the condition is required, and that must
 * be boolean. BindStep binds the parts once, and the step it returns repeats them until the
 * condition is false or a pass ends the loop.
 */
namespace Quarl.Scripting;

public sealed class ForStatement : Statement
{
    private readonly IExecutable? initializationStatement;
    private readonly IValueGetter continueExpression;
    private readonly IExecutable? incrementStatement;
    private readonly IExecutable? loopBody;

    public ForStatement(
        IExecutable? initializationStatement,
        IValueGetter continueExpression,
        IExecutable? incrementStatement,
        IExecutable? loopBody,
        KeywordToken keywordToken)
    {
        EnsureBoolean(continueExpression, keywordToken);
        this.initializationStatement = initializationStatement;
        this.continueExpression = continueExpression;
        this.incrementStatement = incrementStatement;
        this.loopBody = loopBody;
    }

    public override Step BindStep()
    {
        // A part that was left out gets a step as well, so the loop below needs no null checks.
        var initialize = initializationStatement.GetOptionalStep();
        var goesOn = continueExpression.GetAs<bool>();
        var increment = incrementStatement.GetOptionalStep();
        var pass = loopBody.GetOptionalStep();
        return context =>
        {
            for (EnsureNominal(initialize(context)); goesOn(context); EnsureNominal(increment(context)))
            {
                context.EnsureMayGoOn();
                // A pass that ends the loop returns at once and skips the increment; after any
                // other pass the increment runs before the condition is read again.
                if (pass(context).EndsLoop(out var state)) return state;
            }

            return FlowState.Nominal;
        };
    }

    /// <summary>The header takes whole statements, also a <c>return</c>, but none may lead out of it.</summary>
    private static void EnsureNominal(FlowState state)
    {
        // With a return as the increment, the first pass still runs, and the script fails after
        // it.
        if (state != FlowState.Nominal) throw new ScriptRuntimeException($"Unexpected FlowState: {state}");
    }
}
