namespace Quarl.Scripting;

/// <summary>
/// One pass over the units of an expression. It writes its shorter result over what has been read, so it takes linear time
/// however much it joins.
/// </summary>
internal struct Reduction
{
    private readonly List<ParsingUnit> units;
    private int read;
    private int written;

    private Reduction(List<ParsingUnit> units) => this.units = units;

    /// <summary>Makes one unit of an operator and its operands, or answers null for a unit that stays as it is.</summary>
    public delegate ParsingUnit? Join(ref Reduction pass, ParsingUnit unit);

    public static void Run(List<ParsingUnit> units, Join join)
    {
        var pass = new Reduction(units);
        while (pass.read < units.Count)
        {
            var unit = units[pass.read++];
            var result = join(ref pass, unit) ?? unit;
            units[pass.written++] = result;
        }

        units.RemoveRange(pass.written, units.Count - pass.written);
    }

    /// <summary>Takes the operand before an operator if it is a variable or another place that can be changed.</summary>
    public ParsingUnit? TryTakeLastValue() => written > 0 && units[written - 1].AsValue is not null ? units[--written] : null;

    /// <summary>Takes the operand before an operator.</summary>
    public ParsingUnit TakeLast(ParsingUnit unit) => written > 0
        ? units[--written]
        : throw new ScriptParsingException(
            unit.FirstToken, $"Expression began with a {unit.OperatorType} operator: {unit.FirstToken}");

    /// <summary>Takes the operand after an operator.</summary>
    public ParsingUnit TakeNext(ParsingUnit unit) => TryTakeNext() ?? throw new ScriptParsingException(
        unit.FirstToken, $"Expression ended with a {unit.OperatorType} operator: {unit.FirstToken}");

    public ParsingUnit? TryTakeNext() => read < units.Count ? units[read++] : null;

    /// <summary>Takes the value that a prefix applies to.</summary>
    public IValueGetter TakeOperand(ParsingUnit unit, string prefix)
    {
        var operand = TryTakeNext()
            ?? throw new ScriptParsingException(unit.FirstToken, $"Unable to parse {prefix}: No following value");
        return operand.AsValueGetter ?? throw new ScriptParsingException(
            operand.FirstToken, $"Unable to parse {prefix}: Following value is not value not retrievable: {operand.FirstToken}");
    }
}
