namespace Quarl.Scripting;

/// <summary>Values with operators between them that most people take from left to right, though the language has an order for them.</summary>
/// <param name="Units">Every second one is an operator.</param>
/// <param name="Order">These operators, in the order of the language.</param>
internal sealed record Chain(ParsingUnit[] Units, Operator[] Order)
{
    private const int Trials = 200;

    /// <summary>The chains in an expression that the language doesn't take from left to right.</summary>
    public static IEnumerable<Chain> FindMixed(List<ParsingUnit> units, Operator[] order)
    {
        for (var first = 0; first < units.Count; first++)
        {
            var last = first;
            var isMixed = false;
            for (int loosest = 0, rank; last + 2 < units.Count && (rank = Array.IndexOf(order, units[last + 1].OperatorType)) >= 0; last += 2)
            {
                isMixed |= rank < loosest;
                loosest = Math.Max(loosest, rank);
            }
            if (isMixed) yield return new([.. units[first..(last + 1)]], order);
            first = last;
        }
    }

    /// <summary>Whether there are values for which it matters.</summary>
    public bool Matters()
    {
        Random random = new(Trials);
        for (var trial = 0; trial < Trials; trial++)
        {
            try
            {
                if (Matters(random, withRests: trial % 2 > 0)) return true;
            }
            catch (ScriptParsingException)
            {
                // There is no result with these values, or none at all from left to right.
            }
        }
        return false;
    }

    private bool Matters(Random random, bool withRests)
    {
        List<ParsingUnit> units = [.. Units.Select(unit => Fill(unit, random, withRests))];
        var plain = units[0].AsValueGetter!;
        for (var i = 1; i < units.Count; i += 2)
        {
            plain = (IValueGetter)Expression.Combine(plain, units[i + 1].AsValueGetter!, (OperatorToken)units[i].FirstToken);
        }
        foreach (var operatorType in Order) Expression.ReduceBinaryOperator(operatorType, units);
        return !(plain is LiteralToken expected && units[0].Expression is LiteralToken real && Equals(expected.Value, real.Value));
    }

    /// <summary>Puts a number in the place of one that only the run will tell.</summary>
    /// <param name="withRests">Whether whole numbers are taken for real ones: what is done with them may be meant so.</param>
    private static ParsingUnit Fill(ParsingUnit unit, Random random, bool withRests)
    {
        if (unit.AsValueGetter is not { } value || value is LiteralToken || !BuiltInTypes.IsNumeric(value.GetValueType())) return unit;
        var number = random.Next(2) == 0 ? random.Next(1, 4) : (int)Math.Pow(10, 6 * random.NextDouble());
        var type = withRests && value.GetValueType().IsIntegralType() ? typeof(double) : value.GetValueType();
        return ParsingUnit.Of(unit.FirstToken, new CastOperation(new LiteralToken<int>(unit.FirstToken, number), type).Evaluate(unit.FirstToken, type));
    }
}
