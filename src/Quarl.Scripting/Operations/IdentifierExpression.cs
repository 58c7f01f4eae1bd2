/*
 * Reads and writes a variable through a slot number fixed at compile time. Binding picks between a
 * slot of the running function and one of the script context, so the delegates don't test this
 * again.
 */
using System.Runtime.CompilerServices;

namespace Quarl.Scripting;

/// <summary>A variable in an expression. The compiler has found its place, so nothing is looked up by name while it runs.</summary>
public sealed class IdentifierExpression : IValue
{
    private readonly VariableData variable;

    /// <summary>
    /// An undeclared name fails here, while parsing, so a node always has a variable behind it.
    /// </summary>
    public IdentifierExpression(IdentifierToken identifier, CompilationContext context)
        : this(context.FindVariable(identifier.Identifier)
               ?? throw new ScriptParsingException(identifier, $"Identifier {identifier.Identifier} used without first declaring it."))
    {
    }

    public IdentifierExpression(VariableData variable) => this.variable = variable;

    public Type GetValueType() => variable.ValueType;

    public Delegate BindGetter() => BuiltInTypes.Dispatch(variable.ValueType, new Reading(variable));

    public Delegate BindSetter() => BuiltInTypes.Dispatch(variable.ValueType, new Writing(variable));

    /// <summary>
    /// A plain variable has no inner expressions to evaluate, so reading and then writing the same
    /// node can't repeat any work.
    /// </summary>
    public IValue Settle(CompilationContext context) => this;

    public Exception Refusal(Type requested) => new ScriptRuntimeException(
        $"Unable to implicitly cast identifier {this} of type {variable.ValueType.Name} to type {requested.Name}");

    public override string ToString() => variable.IdentifierToken.Identifier;

    private readonly struct Reading(VariableData variable) : ITypeAction<Delegate>
    {
        public Delegate Run<T>()
        {
            var slot = variable.Slot;
            return variable.IsLocal
                ? (Getter<T>)(context => context.Local(slot).Get<T>())
                : (Getter<T>)(context => Unsafe.As<Variable<T>>(context.ScriptContext.GetVariable(slot)).Content);
        }
    }

    private readonly struct Writing(VariableData variable) : ITypeAction<Delegate>
    {
        public Delegate Run<T>()
        {
            var slot = variable.Slot;
            // Writing must pick the same store, slot and T as Reading, or a value written would
            // not be the one read back.
            return variable.IsLocal
                ? (Setter<T>)((context, value) => context.Local(slot).Set(value))
                : (Setter<T>)((context, value) => Unsafe.As<Variable<T>>(context.ScriptContext.GetVariable(slot)).Content = value);
        }
    }
}
