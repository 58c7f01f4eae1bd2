namespace Quarl.Scripting;

/// <summary>The registration of a type whose methods make text of real numbers: here they do it like <see cref="ValueText"/>.</summary>
internal sealed class TextRegistration(IRegistration host) : IRegistration
{
    private static readonly ClassRegistration Texts = new(fullRegistration: true);

    public IExpression? GetPropertyExpression(Type type, IValueGetter? value, string propertyName, Token source) =>
        host.GetPropertyExpression(type, value, propertyName, source);

    public IExpression? GetMethodExpression(
        Type type, IValueGetter? value, Type[]? genericMethodArguments, InvocationArgument[] args, string methodName, Token source)
    {
        var given = (methodName, value) switch
        {
            (nameof(ValueText.Format), null) => args,
            (nameof(ValueText.ToString), { } number) => [new InvocationArgument(number, ArgumentType.Standard), .. args],
            _ => null,
        };
        var text = given is null
            ? null
            : Texts.GetMethodExpression(typeof(ValueText), null, genericMethodArguments, given, methodName, source);
        return text ?? host.GetMethodExpression(type, value, genericMethodArguments, args, methodName, source);
    }
}
