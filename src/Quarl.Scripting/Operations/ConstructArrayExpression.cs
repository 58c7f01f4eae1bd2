/*
 * Creates a new array each time the node is evaluated, its length taken from a count expression or
 * from the number of initial items. Item getters are bound once, already converted to the element
 * type, and run in order after the length is known.
 */
namespace Quarl.Scripting;

/// <summary><c>new int[3]</c>, with or without the first items.</summary>
public sealed class ConstructArrayExpression : IValueGetter
{
    private readonly Type arrayType;
    private readonly Type elementType;
    private readonly IValueGetter? arg;
    private readonly IValueGetter[]? initializer;

    public ConstructArrayExpression(Type arrayType, IValueGetter? arg, IValueGetter[]? initializer, Token source)
    {
        if (arg is null && initializer is null)
        {
            throw new ScriptParsingException(source, "Array construction requires either an element number or an initializer");
        }
        this.arrayType = arrayType;
        this.arg = arg;
        this.initializer = initializer;
        elementType = arrayType.GetElementType()!;
    }

    public Type GetValueType() => arrayType;

    public Delegate BindGetter()
    {
        var items = Array.ConvertAll(initializer ?? [], item => item.GetBoxed(elementType));
        // Without a count expression the number of items decides, so the check below can't fail
        // then.
        var length = arg?.GetAs<int>() ?? (_ => items.Length);
        return (Getter<object?>)(context =>
        {
            var count = length(context);
            // A larger count is allowed and leaves the rest at the element type's default: a count
            // of 3 with items 1 and 2 gives 1, 2, 0. Without items this test is skipped, and a
            // negative count fails in CreateInstance.
            if (items.Length > 0 && count < items.Length)
            {
                throw new ScriptRuntimeException(
                    $"Constructed an array with a count of {count} but an initializer list of {items.Length} elements");
            }
            Array array = Array.CreateInstance(elementType, count);
            for (var i = 0; i < items.Length; i++) array.SetValue(items[i](context), i);
            return array;
        });
    }

    public Exception Refusal(Type requested) => new ScriptRuntimeException(
        $"Tried to retrieve result of object construction of type {arrayType.Name} as type {requested.Name}");
}
