namespace Halvard.Tovra.RizUruReze;

internal enum Rule { Shape, Color }

internal enum Glyph { Sun, Moon }

internal enum GlyphColor { Orange, Purple }

/// <summary>The left button is for orange and for the sun, the right one for purple and for the moon.</summary>
internal enum Side { Left, Right }

/// <param name="IsSwitch">Whether the rule is another than in the trial before.</param>
/// <param name="IsCongruent">Whether the right answer is that of the trial before.</param>
internal readonly record struct RuleTrial(Rule Rule, Glyph Glyph, GlyphColor Color, bool IsSwitch = false, bool IsCongruent = false)
{
    public Side Answer => AnswerTo(Rule, Glyph, Color);

    /// <summary>The same trial in its place: what came before decides whether it is a switch.</summary>
    public RuleTrial After(RuleTrial? before) =>
        this with { IsSwitch = before is not null && Rule != before.Value.Rule, IsCongruent = Answer == before?.Answer };

    public static Side AnswerTo(Rule rule, Glyph glyph, GlyphColor color) => (Side)(rule == Rule.Shape ? (int)glyph : (int)color);
}
