using System.Runtime.CompilerServices;

namespace Quarl.Scripting;

/// <summary>
/// The one way in which values leave and enter the tree: a caller names the type it wants. Whether the node can serve it is
/// decided from static types alone, here and once; then the value is widened where needed.
/// </summary>
public static class TypedRetrieval
{
    /// <summary>The delegate that evaluates a node as a <typeparamref name="T"/>.</summary>
    public static Getter<T> GetAs<T>(this IValueGetter node)
    {
        if (!typeof(T).AssignableOrConvertibleFromType(node.GetValueType())
            && !typeof(T).AssignableOrConvertibleFromType(node.ResultType))
        {
            throw node.Refusal(typeof(T));
        }
        using Nesting nesting = Nesting.Enter();
        Proofreader.Current?.CheckRest(node, typeof(T));
        var getter = node.BindGetter();
        var typed = getter as Getter<T> ?? BuiltInTypes.Dispatch(node.ResultType, new Reading<T>(getter));
        if (!nesting.IsDeep) return typed;
        return context =>
        {
            Nesting.EnsureStack();
            return typed(context);
        };
    }

    /// <summary>The delegate that evaluates a node as a type that is only known as a value, and boxes it.</summary>
    public static Getter<object?> GetBoxed(this IValueGetter node, Type type) => BuiltInTypes.Dispatch(type, new Boxing(node));

    /// <summary>
    /// The delegate that stores a <typeparamref name="T"/> in a place. That the place takes such values has been checked
    /// when the caller was built.
    /// </summary>
    public static Setter<T> SetAs<T>(this IValueSetter node)
    {
        var setter = node.BindSetter();
        return setter as Setter<T> ?? BuiltInTypes.Dispatch(node.GetValueType(), new Writing<T>(setter));
    }

    /// <summary>The delegate that stores boxed values of the given type in a place.</summary>
    public static Setter<object?> SetBoxed(this IValueSetter node, Type type) => BuiltInTypes.Dispatch(type, new Unboxing(node));

    /// <summary>The step that evaluates a value as the type of a place and stores it there.</summary>
    public static Step Assign(this IValueSetter node, IValueGetter value) =>
        BuiltInTypes.Dispatch(node.GetValueType(), new Assignment(node, value));

    /// <summary>The step that evaluates a value and stores it in a place that it need not fit: of a number, the low bits are kept.</summary>
    public static Step AssignTruncated(this IValueSetter node, IValueGetter value) =>
        BuiltInTypes.Dispatch(value.ResultType, new Assignment(node, value));

    /// <summary>The delegate that runs a statement.</summary>
    public static Step GetStep(this IExecutable node)
    {
        using Nesting nesting = Nesting.Enter();
        var step = node.BindStep();
        if (!nesting.IsDeep) return step;
        return context =>
        {
            Nesting.EnsureStack();
            return step(context);
        };
    }

    /// <summary>What a variable of this type holds before anything is stored in it.</summary>
    public static object? GetDefaultValue(this Type type) => type.IsValueType ? RuntimeHelpers.GetUninitializedObject(type) : null;

    private readonly struct Reading<TWanted>(Delegate getter) : ITypeAction<Getter<TWanted>>
    {
        public Getter<TWanted> Run<T>()
        {
            if (getter is not Getter<T> typed)
            {
                var boxed = (Getter<object?>)getter;
                typed = context => (T)boxed(context)!;
            }

            if (typed is Getter<TWanted> wanted) return wanted;
            var convert = Conversion<T, TWanted>.Convert;
            return context => convert(typed(context));
        }
    }

    private readonly struct Boxing(IValueGetter node) : ITypeAction<Getter<object?>>
    {
        public Getter<object?> Run<T>()
        {
            var typed = node.GetAs<T>();
            return typed as Getter<object?> ?? (context => typed(context));
        }
    }

    private readonly struct Writing<TGiven>(Delegate setter) : ITypeAction<Setter<TGiven>>
    {
        public Setter<TGiven> Run<T>()
        {
            var typed = (Setter<T>)setter;
            var convert = Conversion<TGiven, T>.Convert;
            return (context, value) => typed(context, convert(value));
        }
    }

    private readonly struct Unboxing(IValueSetter node) : ITypeAction<Setter<object?>>
    {
        public Setter<object?> Run<T>()
        {
            var typed = node.SetAs<T>();
            return typed as Setter<object?> ?? ((context, value) => typed(context, (T)value!));
        }
    }

    private readonly struct Assignment(IValueSetter place, IValueGetter value) : ITypeAction<Step>
    {
        public Step Run<T>()
        {
            var read = value.GetAs<T>();
            var write = place.SetAs<T>();
            return context =>
            {
                write(context, read(context));
                return FlowState.Nominal;
            };
        }
    }
}
