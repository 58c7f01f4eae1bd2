/*
 * Evaluates the arguments, lets reflection choose a public constructor that fits the resulting
 * values, and afterwards writes changed arguments back to their places.
 */
using System.Reflection;

namespace Quarl.Scripting;

/// <summary><c>new</c> with the arguments of a constructor, which is chosen when the script runs.</summary>
public class ConstructObjectExpression(Type objectType, InvocationArgument[] args) : IValueGetter
{
    /// <summary>
    /// OptionalParamBinding lets a call leave out trailing optional parameters. DoNotWrapExceptions
    /// lets an exception from the constructor come out as itself, not inside a
    /// TargetInvocationException.
    /// </summary>
    private const BindingFlags Constructor =
        BindingFlags.CreateInstance | BindingFlags.Public | BindingFlags.Instance | BindingFlags.OptionalParamBinding
        | BindingFlags.DoNotWrapExceptions;

    public Type GetValueType() => objectType;

    public virtual Delegate BindGetter()
    {
        // Readable arguments go by the type they really deliver, which can be wider than the
        // static one after an operator has promoted its result.
        var types = Array.ConvertAll(
            args, argument => argument.Expression is IValueGetter value ? value.ResultType : argument.GetValueType());
        var getArgs = args.GetArgs(types);
        var writeBack = args.HandlePostInvocation(types);
        return (Getter<object?>)(context =>
        {
            var values = getArgs(context);
            var result = Create(values);
            // This must follow the construction, because the constructor call puts its ref and out
            // results into the same array that is written back from here.
            writeBack?.Invoke(context, values);
            return result;
        });
    }

    public Exception Refusal(Type requested) => new ScriptRuntimeException(
        $"Tried to retrieve result of object construction of type {objectType.Name} as type {requested.Name}");

    private object Create(object?[] values)
    {
        try
        {
            return Activator.CreateInstance(objectType, Constructor, null, values, null)!;
        }
        catch (MissingMethodException exception)
        {
            // The message lists the types of the actual values, since these and not the static
            // types decided the search.
            var types = string.Join(", ", values.Select(value => Variable.TypeOf(value).Name));
            throw new ScriptRuntimeException($"Type {objectType.Name} has no constructor which takes types {types}", exception);
        }
    }
}
