namespace Quarl.Scripting;

/// <summary>The declaration of a local variable. Every pass of a loop runs it again and finds the variable fresh.</summary>
public sealed class DeclarationOperation : Statement
{
    private readonly IdentifierExpression variable;
    private readonly IValueGetter? initializer;

    /// <param name="initializer">Without one, the variable starts at the default value of its type.</param>
    public DeclarationOperation(
        IdentifierToken identifierToken, Type valueType, CompilationContext context, IValueGetter? initializer = null)
    {
        variable = new IdentifierExpression(context.DeclareVariable(identifierToken, valueType));
        this.initializer = initializer;
    }

    /// <summary>A declaration with a value, or null for a constant, which leaves nothing to run.</summary>
    public static DeclarationOperation? CreateDeclaration(
        IdentifierToken identifierToken, Type valueType, IValueGetter initializer, bool isConstant, CompilationContext context)
    {
        if (!valueType.AssignableOrConvertibleFromType(initializer.GetValueType()))
        {
            initializer = NarrowLiteral(identifierToken, valueType, initializer);
        }
        if (!isConstant) return new DeclarationOperation(identifierToken, valueType, context, initializer);
        if (initializer is not LiteralToken literal)
        {
            throw new ScriptParsingException(identifierToken, "Constants cannot be initialized with non-constant values.");
        }
        context.DeclareConstant(identifierToken, valueType, literal);
        return null;
    }

    public override Step BindStep()
    {
        var type = variable.GetValueType();
        return variable.Assign(initializer ?? new ConstantToken(default, type.GetDefaultValue(), type));
    }

    /// <summary>Whole numbers are spelled as <c>int</c>; where a small type is declared, they count as what they fit in.</summary>
    private static ConstantToken NarrowLiteral(IdentifierToken identifierToken, Type valueType, IValueGetter initializer)
    {
        if (initializer is not LiteralToken literal || !valueType.IsSmallIntegralType())
        {
            throw new ScriptParsingException(
                identifierToken,
                $"Incompatible type in declaration.  Expected type {valueType.Name}, Received {initializer.GetValueType().Name}");
        }
        var value = literal.GetAs<int>()(null!);
        try
        {
            return new ConstantToken(literal, Convert.ChangeType(value, valueType), valueType);
        }
        catch (OverflowException)
        {
            throw new ScriptParsingException(
                identifierToken, $"Value {value} is out of range for {identifierToken} of type {valueType.Name}");
        }
    }
}
