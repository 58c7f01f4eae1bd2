/*
 * Joins two operands into one string, turning whatever is not statically a string into text when
 * the node is evaluated. Two literals are joined at compile time.
 */
namespace Quarl.Scripting;

/// <summary><c>+</c> with a text on either side.</summary>
public sealed class ConcatenateOperator : IValueGetter
{
    /// <summary>A text that doubles with each pass of a loop fills the memory within a few of them.</summary>
    private const int LongestText = 1 << 26;

    private readonly IValueGetter arg1;
    private readonly IValueGetter arg2;

    private ConcatenateOperator(IValueGetter arg1, IValueGetter arg2)
    {
        this.arg1 = arg1;
        this.arg2 = arg2;
    }

    public static IValueGetter CreateConcatenateOperator(IValueGetter arg1, IValueGetter arg2)
    {
        var operation = new ConcatenateOperator(arg1, arg2);
        // Fold needs a token to report errors at, and a literal on the left supplies it; Fold
        // itself then checks that the right side is a literal too.
        return arg1 is LiteralToken source ? operation.Fold(source, arg1, arg2) : operation;
    }

    public Type GetValueType() => typeof(string);

    public Delegate BindGetter()
    {
        var left = GetText(arg1);
        var right = GetText(arg2);
        return (Getter<string>)(context => Join(left(context), right(context)));
    }

    public Exception Refusal(Type requested) =>
        new ScriptRuntimeException($"Concatenation operator can only return strings: type {requested.Name}");

    /// <summary>
    /// A null counts as empty. The lengths are added before anything is allocated: two texts of
    /// 40,000,000 characters make 80,000,000, which is above the limit of 67,108,864, so the join
    /// is refused.
    /// </summary>
    internal static string Join(string? left, string? right) =>
        (left?.Length ?? 0) + (right?.Length ?? 0) <= LongestText ? left + right : throw RunLimits.TooMuchMemory();

    internal static Getter<string?> GetText(IValueGetter arg)
    {
        if (arg.GetValueType() == typeof(string)) return arg.GetAs<string?>();
        var value = arg.GetAs<object?>();
        return context => ValueText.Of(value(context));
    }
}
