using Quarl.Host;

namespace Quarl.Scripting;

/// <summary>How a value is handed to a function.</summary>
public enum ArgumentType
{
    Standard, In, Ref, Out, Params,
}

/// <summary>An argument as a call writes it.</summary>
public readonly record struct InvocationArgument(IExpression Expression, ArgumentType ArgumentType)
{
    public Type GetValueType() => Expression is ITypedValue value
        ? value.GetValueType()
        : throw new ScriptRuntimeException($"Unable to get ValueType: {Expression}");
}

/// <summary>A parameter as a function declares it.</summary>
public sealed record ArgumentData
{
    public ArgumentData(IdentifierToken identifierToken, Type valueType, ArgumentType argumentType)
    {
        IdentifierToken = identifierToken;
        var byReference = valueType.IsByRef;
        ValueType = byReference ? valueType.GetElementType()! : valueType;
        ArgumentType = byReference && argumentType == ArgumentType.Standard ? ArgumentType.Ref : argumentType;
    }

    public ArgumentData(string name, Type valueType, ArgumentType argumentType = ArgumentType.Standard)
        : this(new IdentifierToken(default, name), valueType, argumentType)
    {
    }

    public IdentifierToken IdentifierToken { get; }

    public Type ValueType { get; }

    public ArgumentType ArgumentType { get; }

    /// <summary>Whether an argument of exactly this type and kind is given.</summary>
    public bool Matches(Type valueType, ArgumentType argumentType) => Takes(argumentType) && ValueType == valueType;

    /// <summary>Whether an argument of this type and kind can be converted to what the function takes.</summary>
    public bool LooselyMatches(Type valueType, ArgumentType argumentType) => Takes(argumentType) && ArgumentType switch
    {
        ArgumentType.Ref => ValueType == valueType,
        ArgumentType.Out => valueType.IsAssignableFrom(ValueType),
        _ => ValueType.AssignableOrConvertibleFromType(valueType),
    };

    private bool Takes(ArgumentType given) => ArgumentType switch
    {
        ArgumentType.Params => false,
        ArgumentType.In => given is ArgumentType.In or ArgumentType.Standard,
        _ => given == ArgumentType,
    };

    public override string ToString()
    {
        var kind = ArgumentType == ArgumentType.Standard ? "" : ArgumentType.ToString().ToLowerInvariant() + " ";
        return $"{ValueType.Name} {kind}{IdentifierToken.Identifier}";
    }
}

/// <summary>The name, the result and the parameters of a script function.</summary>
public sealed class FunctionSignature(IdentifierToken identifierToken, Type? returnType = null, params ArgumentData[] arguments)
{
    public FunctionSignature(string name, Type? returnType = null, params ArgumentData[] arguments)
        : this(new IdentifierToken(default, name), returnType, arguments)
    {
    }

    public IdentifierToken IdentifierToken { get; } = identifierToken;

    public string Name => IdentifierToken.Identifier;

    public Type ReturnType { get; } = returnType ?? typeof(void);

    public IReadOnlyList<ArgumentData> Arguments { get; } = arguments;

    /// <summary>Tells this function from every other, also from one that is written the same.</summary>
    public Guid Id { get; } = MakeId();

    /// <summary>Whether both declare the same name, result and parameter types.</summary>
    public bool Matches(FunctionSignature other) =>
        Name == other.Name && ReturnType == other.ReturnType
        && Arguments.Select(argument => argument.ValueType).SequenceEqual(other.Arguments.Select(argument => argument.ValueType));

    /// <summary>Whether arguments of these types and kinds fit exactly.</summary>
    public bool MatchesArgs(IReadOnlyList<(Type Type, ArgumentType Kind)> arguments) =>
        MatchesAll(arguments, (declared, given) => declared.Matches(given.Type, given.Kind));

    /// <summary>Whether arguments of these types and kinds fit after conversions.</summary>
    public bool LooselyMatchesArgs(IReadOnlyList<(Type Type, ArgumentType Kind)> arguments) =>
        MatchesAll(arguments, (declared, given) => declared.LooselyMatches(given.Type, given.Kind));

    /// <summary>Nobody needs to guard against forged ids, and asking the system for each costs more than to parse the function.</summary>
    private static Guid MakeId()
    {
        Span<byte> bytes = stackalloc byte[16];
        Chance.Shared.NextBytes(bytes);
        return new Guid(bytes);
    }

    private bool MatchesAll(
        IReadOnlyList<(Type Type, ArgumentType Kind)> arguments, Func<ArgumentData, (Type Type, ArgumentType Kind), bool> matches)
    {
        if (arguments.Count != Arguments.Count) return false;
        for (var i = 0; i < arguments.Count; i++)
        {
            if (!matches(Arguments[i], arguments[i])) return false;
        }

        return true;
    }

    public override string ToString() => $"{ReturnType.Name} {Name}({string.Join(", ", Arguments)})";
}
