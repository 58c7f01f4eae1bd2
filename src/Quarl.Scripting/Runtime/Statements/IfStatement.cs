/*
 * Picks one of two blocks by a condition that must be boolean. Both are bound up front but only
 * the chosen one runs, and its flow state is passed on unchanged, so a return or break inside
 * still reaches the statements around it.
 */
namespace Quarl.Scripting;

/// <summary>An <c>else if</c> is another such statement in the place of the false block.</summary>
public sealed class IfStatement : Statement
{
    private readonly IValueGetter condition;
    private readonly IExecutable trueBlock;
    private readonly IExecutable? falseBlock;

    public IfStatement(IValueGetter condition, IExecutable trueBlock, IExecutable? falseBlock, KeywordToken keywordToken)
    {
        EnsureBoolean(condition, keywordToken);
        this.condition = condition;
        this.trueBlock = trueBlock;
        this.falseBlock = falseBlock;
    }

    public override Step BindStep()
    {
        var isTrue = condition.GetAs<bool>();
        var whenTrue = trueBlock.GetStep();
        var whenFalse = falseBlock.GetOptionalStep();
        return context => isTrue(context) ? whenTrue(context) : whenFalse(context);
    }
}
