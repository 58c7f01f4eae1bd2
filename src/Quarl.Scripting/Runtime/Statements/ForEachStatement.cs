/*
 * Runs a body for the items of a collection. The constructor settles the item type while the
 * script is parsed, and BindStep dispatches on it, so that Looping binds the getter, the setter
 * and the body once for that type. The resulting step goes through the items until they run out or
 * a pass ends the loop.
 */
using System.Collections;

namespace Quarl.Scripting;

public sealed class ForEachStatement : Statement
{
    private readonly IExecutable declarationStatement;
    private readonly IValue loopVariable;
    private readonly IValueGetter containerExpression;
    private readonly IExecutable? loopBody;
    private readonly Type itemType;

    public ForEachStatement(
        IExecutable declarationStatement,
        IValue loopVariable,
        IValueGetter containerExpression,
        IExecutable? loopBody,
        KeywordToken keywordToken)
    {
        this.declarationStatement = declarationStatement;
        this.loopVariable = loopVariable;
        this.containerExpression = containerExpression;
        this.loopBody = loopBody;
        itemType = FindItemType(containerExpression.GetValueType(), loopVariable.GetValueType(), keywordToken);
    }

    public override Step BindStep() => BuiltInTypes.Dispatch(itemType, new Looping(this));

    private static Type FindItemType(Type container, Type variable, KeywordToken keyword)
    {
        if (!typeof(IEnumerable).IsAssignableFrom(container))
        {
            throw new ScriptParsingException(keyword, $"Collection of ForEach statement is not an Enumerable collection: {container.Name}");
        }
        Type[] itemTypes =
        [
            .. from type in container.GetInterfaces().Prepend(container)
               where type.IsGenericType && type.GetGenericTypeDefinition() == typeof(IEnumerable<>)
               select type.GetGenericArguments()[0],
        ];
        // The first item type that the variable can take wins, with the container's own type tried
        // before its interfaces. A collection that is only a plain IEnumerable yields no item type
        // and is refused here, with Object named in the message.
        return Array.Find(itemTypes, type => variable.AssignableOrConvertibleFromType(type))
            ?? throw new ScriptParsingException(
                keyword,
                $"Collection items of type ({(itemTypes.FirstOrDefault() ?? typeof(object)).Name}) "
                + $"not assignable to declared item type: {variable.Name}");
    }

    private readonly struct Looping(ForEachStatement statement) : ITypeAction<Step>
    {
        public Step Run<T>()
        {
            var declare = statement.declarationStatement.GetStep();
            var getItems = statement.containerExpression.GetAs<IEnumerable?>();
            // T is the type of the items, not of the variable: for int items and a long variable,
            // the setter takes an int.
            var setItem = statement.loopVariable.SetAs<T>();
            var pass = statement.loopBody.GetOptionalStep();
            return context =>
            {
                // The declaration runs once, before the collection is read; each pass then
                // overwrites the same variable.
                declare(context);
                var items = getItems(context) ?? throw new ScriptRuntimeException("The collection of a foreach loop is null.");
                foreach (var item in items as IEnumerable<T> ?? items.Cast<T>())
                {
                    // Checked before each pass, so that a loop without a body also comes by here.
                    context.EnsureMayGoOn();
                    setItem(context, item);
                    if (pass(context).EndsLoop(out var state)) return state;
                }

                return FlowState.Nominal;
            };
        }
    }
}
