namespace Quarl.Scripting;

/// <summary>
/// Reads a value from a running function. Expression nodes are checked once, when the parser builds them, and then turn
/// themselves into such delegates, so running a script looks nothing up and boxes no number.
/// </summary>
public delegate T Getter<out T>(FunctionRuntimeContext context);

/// <summary>Writes a value to a place of a running function.</summary>
public delegate void Setter<in T>(FunctionRuntimeContext context, T value);

/// <summary>Runs a statement in a running function.</summary>
public delegate FlowState Step(FunctionRuntimeContext context);

/// <summary>What a statement tells the one around it.</summary>
public enum FlowState
{
    Nominal, LoopContinue, LoopBreak, Return,
}

/// <summary>Any node of the tree that a script is parsed into.</summary>
public interface IExpression;

public interface ITypedValue
{
    /// <summary>The node's static type, which all type checks go by.</summary>
    Type GetValueType();
}

/// <summary>A readable value. Callers read it through <see cref="TypedRetrieval.GetAs{T}"/>.</summary>
public interface IValueGetter : IExpression, ITypedValue
{
    /// <summary>
    /// The type of the values that really come out. It differs from the static type only where an operator
    /// promotes its result: minus a <c>byte</c> counts as a <c>byte</c>, but is a negative <c>int</c>.
    /// </summary>
    Type ResultType => GetValueType();

    /// <summary>The division of whole numbers that has left out a rest, where its result goes into this value.</summary>
    OperatorToken? Quotient => null;

    /// <summary>
    /// The delegate that evaluates the node: a <see cref="Getter{T}"/> of <see cref="ResultType"/>,
    /// or one of <c>object</c> that hands the value out boxed.
    /// </summary>
    Delegate BindGetter();

    /// <summary>Why the value can't be had as <paramref name="requested"/>.</summary>
    Exception Refusal(Type requested);
}

/// <summary>A writable place. Callers write it through <see cref="TypedRetrieval.SetAs{T}"/>.</summary>
public interface IValueSetter : IExpression, ITypedValue
{
    /// <summary>
    /// The delegate that writes the place: a <see cref="Setter{T}"/> of the node's type if that is a built-in value type
    /// (<see cref="BuiltInTypes.Dispatch"/>), else one of <c>object</c>.
    /// </summary>
    Delegate BindSetter();
}

/// <summary>A variable, an element or a member that can be read and written.</summary>
public interface IValue : IValueGetter, IValueSetter
{
    /// <summary>
    /// The same place for whoever reads it and then writes it, once each: what leads there is evaluated only when it is read.
    /// </summary>
    IValue Settle(CompilationContext context);
}

/// <summary>What may stand as a statement. Callers run it through <see cref="TypedRetrieval.GetStep"/>.</summary>
public interface IExecutable : IExpression
{
    Step BindStep();
}
