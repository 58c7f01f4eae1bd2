namespace Quarl.Scripting;

/// <summary>The number behind a value of an enumeration.</summary>
internal sealed class EnumNumber(IValueGetter value) : IValueGetter
{
    /// <summary>The value itself, unless it is one of an enumeration.</summary>
    public static IValueGetter Of(IValueGetter value) => value.GetValueType().IsEnum ? new EnumNumber(value) : value;

    public Type GetValueType() => typeof(int);

    public Delegate BindGetter()
    {
        var read = value.GetAs<object?>();
        return (Getter<int>)(context => Convert.ToInt32(read(context)));
    }

    public Exception Refusal(Type requested) => value.Refusal(requested);
}
