/*
 * Wraps another registration and sends some text conversions to ValueText instead. Format and
 * ToString become static calls there, and Parse and TryParse get their first argument passed
 * through AsNumber. What ValueText has no fitting method for goes on to the host, as do properties
 * and other methods.
 */
namespace Quarl.Scripting;

/// <summary>
/// The registration of a type whose methods make text of real numbers, or numbers of text: here they do it like <see cref="ValueText"/>.
/// </summary>
internal sealed class TextRegistration(IRegistration host) : IRegistration
{
    private static readonly ClassRegistration Texts = new(fullRegistration: true);

    public IExpression? GetPropertyExpression(Type type, IValueGetter? value, string propertyName, Token source) =>
        host.GetPropertyExpression(type, value, propertyName, source);

    public IExpression? GetMethodExpression(
        Type type, IValueGetter? value, Type[]? genericMethodArguments, InvocationArgument[] args, string methodName, Token source)
    {
        // The number becomes the first argument of the static method: x.ToString("F2") is looked
        // up as ValueText.ToString(x, "F2"). Integral types keep the host's ToString.
        var text = (methodName, value) switch
        {
            (nameof(ValueText.Format), null) => Call(methodName, args),
            (nameof(ValueText.ToString), { } number) when !type.IsIntegralType() =>
                Call(methodName, [new InvocationArgument(number, ArgumentType.Standard), .. args]),
            _ => null,
        };
        if (text is not null) return text;
        // Only the first argument is replaced, so the out argument of TryParse stays as it is and
        // the host still picks the overload.
        if (methodName is nameof(double.Parse) or nameof(double.TryParse) && args is [var typed, .. var others]
            && Call(nameof(ValueText.AsNumber), [typed]) is { } read)
        {
            args = [new InvocationArgument(read, ArgumentType.Standard), .. others];
        }
        return host.GetMethodExpression(type, value, genericMethodArguments, args, methodName, source);

        IExpression? Call(string name, InvocationArgument[] given) =>
            Texts.GetMethodExpression(typeof(ValueText), null, genericMethodArguments, given, name, source);
    }
}
