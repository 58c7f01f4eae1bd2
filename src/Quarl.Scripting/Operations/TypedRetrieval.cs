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
        if (!typeof(T).AssignableOrConvertableFromType(node.GetValueType()))
            throw node.Refusal(typeof(T));
        using Nesting nesting = Nesting.Enter();
        Delegate getter = node.BindGetter();
        Getter<T> typed = getter as Getter<T> ?? BuiltInTypes.Dispatch(node.ResultType, new Reading<T>(getter));
        if (!nesting.IsDeep)
            return typed;
        return context =>
        {
            Nesting.EnsureStack();
            return typed(context);
        };
    }

    /// <summary>The delegate that stores a <typeparamref name="T"/> in a place.</summary>
    public static Setter<T> SetAs<T>(this IValueSetter node)
    {
        Type type = node.GetValueType();
        if (!type.AssignableOrConvertableFromType(typeof(T)))
            throw new ScriptRuntimeException($"Tried to set {node} with type {type.Name} as type {typeof(T).Name}");
        Delegate setter = node.BindSetter();
        return setter as Setter<T> ?? BuiltInTypes.Dispatch(type, new Writing<T>(setter));
    }

    /// <summary>The step that evaluates a value as the type of a place and stores it there.</summary>
    public static Step Assign(this IValueSetter node, IValueGetter value) =>
        BuiltInTypes.Dispatch(node.GetValueType(), new Assignment(node, value));

    /// <summary>The delegate that runs a statement.</summary>
    public static Step GetStep(this IExecutable node)
    {
        using Nesting nesting = Nesting.Enter();
        Step step = node.BindStep();
        if (!nesting.IsDeep)
            return step;
        return context =>
        {
            Nesting.EnsureStack();
            return step(context);
        };
    }

    private readonly struct Reading<TWanted>(Delegate getter) : ITypeAction<Getter<TWanted>>
    {
        public Getter<TWanted> Run<T>()
        {
            if (getter is not Getter<T> typed)
            {
                var boxed = (Getter<object?>)getter;
                typed = context => (T)boxed(context)!;
            }
            if (typed is Getter<TWanted> wanted)
                return wanted;
            Func<T, TWanted> convert = Conversion<T, TWanted>.Convert;
            return context => convert(typed(context));
        }
    }

    private readonly struct Writing<TGiven>(Delegate setter) : ITypeAction<Setter<TGiven>>
    {
        public Setter<TGiven> Run<T>()
        {
            var typed = (Setter<T>)setter;
            Func<TGiven, T> convert = Conversion<TGiven, T>.Convert;
            return (context, value) => typed(context, convert(value));
        }
    }

    private readonly struct Assignment(IValueSetter place, IValueGetter value) : ITypeAction<Step>
    {
        public Step Run<T>()
        {
            Getter<T> read = value.GetAs<T>();
            var write = (Setter<T>)place.BindSetter();
            return context =>
            {
                write(context, read(context));
                return FlowState.Nominal;
            };
        }
    }
}
