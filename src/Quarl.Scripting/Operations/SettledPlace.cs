namespace Quarl.Scripting;

/// <summary>
/// An element or a member that is read and then written, as by <c>+=</c>. What leads there, such as a list and an index, is
/// evaluated in its order when the place is read, and kept until it is written: <c>counts[random.Next(3)] += 1</c> draws once.
/// </summary>
internal sealed class SettledPlace : IValue
{
    private readonly List<(IValue Kept, IValueGetter Value)> approach = [];
    private readonly IValue place;

    /// <param name="approach">What leads to the place, with the types in which it is needed.</param>
    /// <param name="reach">Finds the place from there.</param>
    public SettledPlace(CompilationContext context, (IValueGetter Value, Type Type)[] approach, Func<IValueGetter[], IValue> reach)
    {
        place = reach(Array.ConvertAll(approach, part => part.Value is LiteralToken ? part.Value : Keep(part.Value, part.Type)));

        IValue Keep(IValueGetter value, Type type)
        {
            var kept = new IdentifierExpression(context.PlaceTemporary(type));
            this.approach.Add((kept, value));
            return kept;
        }
    }

    public Type GetValueType() => place.GetValueType();

    public Delegate BindGetter() =>
        BuiltInTypes.Dispatch(GetValueType(), new Reading(place, [.. approach.Select(part => part.Kept.Assign(part.Value))]));

    public Delegate BindSetter() => place.BindSetter();

    public IValue Settle(CompilationContext context) => this;

    public Exception Refusal(Type requested) => place.Refusal(requested);

    public override string? ToString() => place.ToString();

    private readonly struct Reading(IValue place, Step[] approach) : ITypeAction<Delegate>
    {
        public Delegate Run<T>()
        {
            var steps = approach;
            var read = place.GetAs<T>();
            return (Getter<T>)(context =>
            {
                foreach (var step in steps) step(context);
                return read(context);
            });
        }
    }
}
