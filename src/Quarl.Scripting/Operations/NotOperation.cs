/*
 * Inverts a boolean: CreateNotOperation checks the operand's type while the tree is built and
 * passes the new node to Fold, and BindGetter binds the operand as a bool.
 */
namespace Quarl.Scripting;

public sealed class NotOperation : IValueGetter
{
    private readonly IValueGetter arg;

    /// <summary>
    /// Private, so that a node exists only once the factory has found its operand to be a bool.
    /// </summary>
    private NotOperation(IValueGetter arg) => this.arg = arg;

    public static IValueGetter CreateNotOperation(IValueGetter arg, OperatorToken token)
    {
        if (arg.GetValueType() != typeof(bool))
        {
            throw new ScriptParsingException(
                token, $"Argument of Operator {token} is not boolean: type {arg.GetValueType().Name}.");
        }
        return new NotOperation(arg).Fold(token, arg);
    }

    public Type GetValueType() => typeof(bool);

    public Delegate BindGetter()
    {
        var value = arg.GetAs<bool>();
        return (Getter<bool>)(context => !value(context));
    }

    public Exception Refusal(Type requested) =>
        new ScriptRuntimeException($"Tried to retrieve result of Not operator at type {requested.Name}");
}
