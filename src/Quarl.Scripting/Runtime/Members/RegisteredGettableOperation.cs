/*
 * Reads, and where possible writes, one field or property through reflection. Create chooses
 * between the two classes. The Bind methods do the lookup work once and return delegates, which
 * evaluate the target anew from the context at each use.
 */
using System.Reflection;

namespace Quarl.Scripting;

/// <summary>A field or a property of a registered type. Without a value before the dot, it is a static one.</summary>
public class RegisteredGettableOperation(IValueGetter? value, MemberInfo member, Token source) : IValueGetter
{
    private readonly Type memberType = member is PropertyInfo property ? property.PropertyType : ((FieldInfo)member).FieldType;

    protected MemberInfo Member { get; } = member;

    /// <summary>
    /// CanWrite is also true for a private or init setter, so a property with one becomes settable.
    /// </summary>
    public static RegisteredGettableOperation Create(IValueGetter? value, MemberInfo member, Token source) =>
        member is FieldInfo { IsInitOnly: true } or PropertyInfo { CanWrite: false }
            ? new RegisteredGettableOperation(value, member, source)
            : new RegisteredSettableOperation(value, member, source);

    /// <summary>What stands before the dot.</summary>
    protected IValueGetter? Value { get; } = value;

    protected Token Source { get; } = source;

    public Type GetValueType() => memberType;

    public Delegate BindGetter()
    {
        // A const field needs no target and can't change, so its value is read once, while
        // binding.
        if (Member is FieldInfo { IsLiteral: true } constant)
        {
            return new ConstantToken(Source, constant.GetValue(null), memberType).BindGetter();
        }
        var getTarget = BindTarget();
        Func<object?, object?> read = Member is PropertyInfo property
            ? MethodInvoker.Create(property.GetMethod!).Invoke
            : ((FieldInfo)Member).GetValue;
        // The delegate yields object whatever the member's type is, so values of value types come
        // boxed.
        return (Getter<object?>)(context => read(getTarget(context)));
    }

    public Exception Refusal(Type requested) => new ScriptRuntimeException(
        $"Tried to retrieve {Member.MemberType} {Member.Name} with type {memberType.Name} as type {requested.Name}");

    public override string ToString() => $"{GetType()}: From {Source}.";

    /// <summary>
    /// Reflection ignores the target of a static member, so null will do.
    /// </summary>
    protected Getter<object?> BindTarget() => Value?.GetAs<object?>() ?? (_ => null);
}

/// <summary>One that scripts may also write, whoever else its setter is meant for.</summary>
public sealed class RegisteredSettableOperation(IValueGetter? value, MemberInfo member, Token source)
    : RegisteredGettableOperation(value, member, source), IValue
{
    public Delegate BindSetter()
    {
        // Dispatch gets the member's type, for which Run makes the Setter<T>; the value is boxed
        // again on its way into reflection.
        if (Member is FieldInfo field) return BuiltInTypes.Dispatch(GetValueType(), new Writing(BindTarget(), field.SetValue));
        MethodInvoker setter = MethodInvoker.Create(((PropertyInfo)Member).SetMethod!);
        return BuiltInTypes.Dispatch(GetValueType(), new Writing(BindTarget(), (target, content) => setter.Invoke(target, content)));
    }

    /// <summary>
    /// A static member has nothing before the dot to keep. Otherwise the operation is rebuilt on
    /// the kept value, with the same member and source.
    /// </summary>
    public IValue Settle(CompilationContext context) => Value is null ? this : new SettledPlace(
        context, [(Value, Value.GetValueType())], kept => new RegisteredSettableOperation(kept[0], Member, Source));

    private readonly struct Writing(Getter<object?> getTarget, Action<object?, object?> write) : ITypeAction<Delegate>
    {
        public Delegate Run<T>()
        {
            // A lambda in a struct can't capture the parameters of its primary constructor, hence
            // the local copies.
            var target = getTarget;
            var store = write;
            return (Setter<T>)((context, content) => store(target(context), content));
        }
    }
}
