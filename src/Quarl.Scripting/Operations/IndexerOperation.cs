/*
 * Reads and writes one element of an indexable container. The constructor settles the container,
 * key and element types and refuses unsuitable pairs while parsing. Binding then chooses the
 * access: arrays directly, lists directly for reading where the element type allows it, and
 * everything else through the reflected indexer. Container and index are evaluated anew on each
 * read or write unless the place has been settled first.
 */
using System.Collections;
using System.Reflection;

namespace Quarl.Scripting;

/// <summary>An element of an array, a list, a ring buffer or a dictionary.</summary>
public sealed class IndexerOperation : IValue
{
    private readonly IValueGetter containerArg;
    private readonly IValueGetter indexArg;
    private readonly Type containerType;
    private readonly Type indexerType;
    private readonly Type getType;
    private readonly PropertyInfo indexer;
    private readonly Token source;

    public IndexerOperation(IValueGetter containerArg, IValueGetter indexArg, Token source)
    {
        this.containerArg = containerArg;
        this.indexArg = indexArg;
        this.source = source;
        containerType = containerArg.GetValueType();
        indexerType = containerType.GetIndexingType()
            ?? throw new ScriptParsingException(source, $"Indexer used on non-Indexable type: type {containerType.Name}");
        getType = containerType.GetIndexingReturnType()!;
        var indexType = indexArg.GetValueType();
        // The index may be of another type as long as it converts to the key type; the conversion
        // happens when the getters are bound.
        if (!indexerType.AssignableOrConvertibleFromType(indexType))
        {
            throw new ScriptParsingException(source, $"Indexer value must be of type {indexerType.Name}: type {indexType.Name}");
        }

        // A string takes an index by its type, but offers no indexer of this name: its characters can't be had this way.
        indexer = (containerType.IsArray ? typeof(IList) : containerType).GetProperty("Item")
            ?? throw new ScriptParsingException(source, $"Failed to get indexGetter for type: type {containerType.Name}");
    }

    public Type GetValueType() => getType;

    public Delegate BindGetter() => BuiltInTypes.Dispatch(getType, new Reading(this));

    public Delegate BindSetter() => BuiltInTypes.Dispatch(getType, new Writing(this));

    /// <summary>
    /// Container and index are replaced by kept values in a new node of the same kind. With an
    /// index such as Next(), reading and then writing would otherwise call it twice and might hit
    /// two different elements.
    /// </summary>
    public IValue Settle(CompilationContext context) => new SettledPlace(
        context, [(containerArg, containerType), (indexArg, indexerType)], kept => new IndexerOperation(kept[0], kept[1], source));

    public Exception Refusal(Type requested) =>
        new ScriptRuntimeException($"Tried to retrieve result of Indexing with type {getType.Name} as type {requested.Name}");

    private readonly struct Reading(IndexerOperation operation) : ITypeAction<Delegate>
    {
        public Delegate Run<T>()
        {
            // T is object for element types other than bool, char and numbers. A string[] still
            // passes, since it can be used as object[], but an array of enumeration values can't
            // and takes the reflected route below.
            if (typeof(T[]).IsAssignableFrom(operation.containerType))
            {
                var array = operation.containerArg.GetAs<T[]>();
                var position = operation.indexArg.GetAs<int>();
                return (Getter<T>)(context => array(context)[position(context)]);
            }

            // This needs an exact match, so it serves lists of bool, char, numbers and object. A
            // List of string has T as object, is no List of object, and goes on to the reflected
            // indexer.
            if (operation.containerType == typeof(List<T>))
            {
                var list = operation.containerArg.GetAs<List<T>>();
                var position = operation.indexArg.GetAs<int>();
                return (Getter<T>)(context =>
                {
                    // The index is evaluated before the list, unlike in the array branch. If the
                    // index expression assigns another list to the variable, the element comes
                    // from the new one.
                    var index = position(context);
                    return list(context)[index];
                });
            }

            MethodInvoker read = MethodInvoker.Create(operation.indexer.GetMethod!);
            var container = operation.containerArg.GetAs<object?>();
            // The key is converted to the indexer's own parameter type before boxing, so a
            // dictionary with long keys gets a long even from an int index.
            var key = operation.indexArg.GetBoxed(operation.indexerType);
            return (Getter<T>)(context =>
            {
                var index = key(context);
                return (T)read.Invoke(container(context), index)!;
            });
        }
    }

    private readonly struct Writing(IndexerOperation operation) : ITypeAction<Delegate>
    {
        public Delegate Run<T>()
        {
            if (typeof(T[]).IsAssignableFrom(operation.containerType))
            {
                var array = operation.containerArg.GetAs<T[]>();
                var position = operation.indexArg.GetAs<int>();
                // The value is already computed when the setter is called; then come the array and
                // the index. Storing through object[] still checks the real element type, so a
                // wrong object in a string[] throws.
                return (Setter<T>)((context, value) => array(context)[position(context)] = value);
            }

            // Lists have no branch of their own for writing and come here with dictionaries. The
            // indexer must have a setter, since MethodInvoker can't be created from null.
            MethodInvoker write = MethodInvoker.Create(operation.indexer.SetMethod!);
            var container = operation.containerArg.GetAs<object?>();
            var key = operation.indexArg.GetBoxed(operation.indexerType);
            return (Setter<T>)((context, value) =>
            {
                // As in the reflected read, the key is evaluated before the container, so both
                // directions run side effects in the same order.
                var index = key(context);
                write.Invoke(container(context), index, value);
            });
        }
    }
}
