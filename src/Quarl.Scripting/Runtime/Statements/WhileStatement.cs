/*
 * Checks while compiling that the condition is boolean, then binds a step that repeats the body
 * until the condition fails or a pass ends the loop.
 */
namespace Quarl.Scripting;

public sealed class WhileStatement : Statement
{
    private readonly IValueGetter continueExpression;
    private readonly IExecutable? loopBody;

    public WhileStatement(IValueGetter continueExpression, IExecutable? loopBody, KeywordToken keywordToken)
    {
        EnsureBoolean(continueExpression, keywordToken, "ContinueExpression");
        this.continueExpression = continueExpression;
        this.loopBody = loopBody;
    }

    public override Step BindStep()
    {
        var goesOn = continueExpression.GetAs<bool>();
        var pass = loopBody.GetOptionalStep();
        return context =>
        {
            while (goesOn(context))
            {
                context.EnsureMayGoOn();
                // A break leaves the loop as Nominal, while Return is passed on to end the
                // enclosing statements too.
                if (pass(context).EndsLoop(out var state)) return state;
            }

            return FlowState.Nominal;
        };
    }
}
