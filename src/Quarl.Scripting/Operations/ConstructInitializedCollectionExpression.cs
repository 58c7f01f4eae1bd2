/*
 * Extends plain object construction: the base class's delegate creates the collection, then each
 * item is evaluated and added through a method found once at binding.
 */
using System.Reflection;

namespace Quarl.Scripting;

/// <summary><c>new</c> for a collection, with its first items in curly brackets.</summary>
public sealed class ConstructInitializedCollectionExpression(Type objectType, InvocationArgument[] args, IValueGetter[] items)
    : ConstructObjectExpression(objectType, args)
{
    public override Delegate BindGetter()
    {
        var create = (Getter<object?>)base.BindGetter();
        var itemType = GetValueType().GetInitializerItemType()!;
        var getters = Array.ConvertAll(items, item => item.GetBoxed(itemType));
        MethodInvoker add = MethodInvoker.Create(GetAddMethod(itemType));
        return (Getter<object?>)(context =>
        {
            var collection = create(context);
            // Items are evaluated and added one at a time in written order, so the last one ends
            // up on top of a stack.
            foreach (var getter in getters) add.Invoke(collection, getter(context));
            return collection;
        });
    }

    /// <summary>
    /// The collection type must be generic, as GetGenericTypeDefinition throws otherwise. Stack and
    /// queue have no Add, hence the other names; the method must take a single item.
    /// </summary>
    private MethodInfo GetAddMethod(Type itemType)
    {
        var type = GetValueType();
        var definition = type.GetGenericTypeDefinition();
        var name = definition == typeof(Stack<>) ? "Push" : definition == typeof(Queue<>) ? "Enqueue" : "Add";
        return type.GetMethod(name, [itemType])!;
    }
}
