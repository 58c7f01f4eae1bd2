using System.Runtime.CompilerServices;

namespace Quarl.Scripting;

/// <summary>One call of a script function: its variables, its result and the script that it belongs to.</summary>
public sealed class FunctionRuntimeContext(ScriptRuntimeContext scriptContext, int localCount, CancellationToken cancellation = default)
{
    private readonly Slot[] locals = localCount == 0 ? [] : new Slot[localCount];

    private Slot result;

    public ScriptRuntimeContext ScriptContext { get; } = scriptContext;

    /// <summary>
    /// Ends the run that the app started. Functions that its script calls run without one: only the time budget ends those.
    /// </summary>
    public CancellationToken Cancellation { get; } = cancellation;

    /// <summary>The value that the function returns. Nothing is in it until a return statement ran.</summary>
    public ref Slot Result => ref result;

    /// <summary>The variable with the place that the compiler gave it.</summary>
    public ref Slot Local(int slot) => ref locals[slot];

    /// <summary>Ends the run where it has been cancelled or has used up what it may. Every pass of a loop asks.</summary>
    public void EnsureMayGoOn()
    {
        Cancellation.ThrowIfCancellationRequested();
        ScriptContext.GlobalContext.EnsureWithinLimits();
    }
}

/// <summary>
/// Holds one value of any type. Numbers and other small structures lie in it as they are, so no loop boxes them.
/// Who reads must name the type that was written: <see cref="BuiltInTypes.Dispatch"/> leads to the right one.
/// </summary>
public struct Slot
{
    private long bits;
    private object? reference;

    public T Get<T>() => IsSmallValue<T>() ? Unsafe.As<long, T>(ref bits) : (T)reference!;

    public void Set<T>(T value)
    {
        if (IsSmallValue<T>()) Unsafe.As<long, T>(ref bits) = value;
        else reference = value;
    }

    /// <summary>A slot that scripts read as a variable of the given type.</summary>
    internal static Slot Of(Type type, object? value) => BuiltInTypes.Dispatch(type, new Unboxing(value));

    internal object? GetBoxed(Type type) => BuiltInTypes.Dispatch(type, new Boxing(this));

    [MethodImpl(MethodImplOptions.AggressiveInlining)]
    private static bool IsSmallValue<T>() =>
        !RuntimeHelpers.IsReferenceOrContainsReferences<T>() && Unsafe.SizeOf<T>() <= sizeof(long);

    private readonly struct Unboxing(object? value) : ITypeAction<Slot>
    {
        public Slot Run<T>()
        {
            var slot = default(Slot);
            slot.Set((T)value!);
            return slot;
        }
    }

    private readonly struct Boxing(Slot slot) : ITypeAction<object?>
    {
        public object? Run<T>() => slot.Get<T>();
    }
}
