/*
 * Turns the keyword into a flow state once the compilation context has validated it; the step only
 * returns that state, for the enclosing statements to act on.
 */
namespace Quarl.Scripting;

/// <summary><c>break</c> or <c>continue</c>.</summary>
public sealed class ControlStatement : Statement
{
    private readonly FlowState state;

    public ControlStatement(KeywordToken keywordToken, CompilationContext context)
    {
        context.ValidateFlowControlKeyword(keywordToken);
        state = keywordToken.Keyword == Keyword.Continue ? FlowState.LoopContinue : FlowState.LoopBreak;
    }

    public override Step BindStep()
    {
        var result = state;
        return _ => result;
    }
}
