namespace Quarl.Scripting;

/// <summary>A variable that a script declares outside its functions.</summary>
public abstract class ScriptDeclaration
{
    private readonly IValueGetter? initializer;
    private readonly int localCount;

    protected ScriptDeclaration(IdentifierToken identifierToken, Type valueType, IValueGetter? initializer, CompilationContext context)
    {
        context.DeclareVariable(identifierToken, valueType);
        if (initializer is not null && !valueType.AssignableOrConvertibleFromType(initializer.GetValueType()))
        {
            throw new ScriptParsingException(
                identifierToken,
                $"Incompatible type in declaration.  Expected type {valueType.Name}, Received {initializer.GetValueType().Name}");
        }
        this.initializer = initializer;
        localCount = context.ScriptContext.TemporaryCount;
        KeyInfo = new KeyInfo(valueType, identifierToken.Identifier);
    }

    public KeyInfo KeyInfo { get; }

    /// <summary>What the variable begins with, at its type; null if that is the default value.</summary>
    internal Getter<object?>? BindInitializer() => initializer?.GetBoxed(KeyInfo.ValueType);

    /// <summary>The variable that a script being prepared gets. Its initializer may read what was declared before.</summary>
    internal abstract Variable Execute(ScriptRuntimeContext context);

    protected object? GetInitialValue(ScriptRuntimeContext context) => BindInitializer() is { } getter
        ? getter(new FunctionRuntimeContext(context, localCount))
        : KeyInfo.ValueType.GetDefaultValue();
}

/// <summary>A variable of the script alone. Each preparation of the script has its own.</summary>
public sealed class MemberDeclaration(
    IdentifierToken identifierToken, Type valueType, IValueGetter? initializer, CompilationContext context)
    : ScriptDeclaration(identifierToken, valueType, initializer, context)
{
    internal override Variable Execute(ScriptRuntimeContext context) =>
        Variable.Create(KeyInfo.Key, KeyInfo.ValueType, GetInitialValue(context));
}

/// <summary>
/// A variable that the scripts of a battery share. The first to declare it <c>global</c> gives it its initial value;
/// <c>extern</c> asks for one that something earlier has provided.
/// </summary>
public sealed class GlobalDeclaration : ScriptDeclaration
{
    public GlobalDeclaration(
        IdentifierToken identifierToken, Type valueType, bool isExtern, IValueGetter? initializer, CompilationContext context)
        : base(identifierToken, valueType, initializer, context)
    {
        if (isExtern && initializer is not null)
        {
            throw new ScriptParsingException(
                identifierToken, "Invalid declaration.  Extern declarations cannot have initializations.");
        }
        IsExtern = isExtern;
    }

    public bool IsExtern { get; }

    internal override Variable Execute(ScriptRuntimeContext context)
    {
        if (context.GlobalContext.Bind(KeyInfo) is { } existing) return existing;
        return IsExtern
            ? throw new ScriptRuntimeException($"Extern Variable does not already exist: {KeyInfo.Key}")
            : context.GlobalContext.Add(KeyInfo, GetInitialValue(context));
    }
}
