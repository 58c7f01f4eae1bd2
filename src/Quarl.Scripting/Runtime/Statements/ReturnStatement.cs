/*
 * Checks a return statement against its function while compiling, then binds a step that stores
 * the value, if there is one, in the context's result and answers FlowState.Return.
 */
namespace Quarl.Scripting;

public sealed class ReturnStatement : Statement
{
    private readonly IValueGetter? returnValue;
    private readonly Type returnType;

    public ReturnStatement(KeywordToken keywordToken, IValueGetter? returnValue, CompilationContext context)
    {
        context.ValidateReturn(keywordToken, returnValue?.GetValueType() ?? typeof(void));
        this.returnValue = returnValue;
        // The value is read as the context's return type, which need not be the expression's own.
        returnType = context.GetReturnType();
    }

    public override Step BindStep() =>
        returnValue is null ? _ => FlowState.Return : BuiltInTypes.Dispatch(returnType, new Returning(returnValue));

    private readonly struct Returning(IValueGetter returnValue) : ITypeAction<Step>
    {
        public Step Run<T>()
        {
            var getValue = returnValue.GetAs<T>();
            return context =>
            {
                context.Result.Set(getValue(context));
                return FlowState.Return;
            };
        }
    }
}
