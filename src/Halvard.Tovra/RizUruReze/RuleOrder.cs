using Quarl.Mathematics;

namespace Halvard.Tovra.RizUruReze;

/// <summary>Finds an order in which the rule stays as often as it changes, and nothing can be foreseen.</summary>
internal sealed class RuleOrder : SequenceGenerator<RuleOrder.Kind>
{
    /// <summary>These lead to an order quickly, whatever the number of trials.</summary>
    public static readonly int[] Seeds =
    [
        2, 3, 4, 5, 6, 7, 9, 11, 12, 13, 14, 15, 17, 18, 21, 23, 25, 28, 29, 31, 33, 35, 36, 37, 38, 39, 40, 41, 42, 44, 45, 46, 47, 48, 51,
        52, 53, 55,
    ];

    /// <summary>So many mixed trials hold each kind as often as it may come. Then it begins anew.</summary>
    private const int Round = 40;

    /// <summary>A round may need more than one beginning.</summary>
    private const int MostAttempts = 10;

    private static readonly Kind[] Kinds =
    [
        .. from rule in Enum.GetValues<Rule>()
           from color in Enum.GetValues<GlyphColor>()
           from glyph in Enum.GetValues<Glyph>()
           from switches in new[] { true, false }
           select new Kind(rule, glyph, color, switches),
    ];

    private readonly SeededNumbers numbers;

    /// <summary>How many stays and how many switches may still come: now, and when this round began.</summary>
    private readonly int[] left;
    private readonly int[] leftAtStart;

    /// <summary>How often each kind has come in this round.</summary>
    private readonly Dictionary<Kind, int> used = [];

    /// <summary>The rounds that are finished.</summary>
    private readonly List<Kind> placed = [];

    /// <summary>Where those begin that have to fit each other.</summary>
    private int blockStart;
    private Rule? onlyRule;

    private RuleOrder(int trials, SeededNumbers numbers)
    {
        this.numbers = numbers;
        leftAtStart = [(trials + 1) / 2, trials / 2];
        left = [.. leftAtStart];
    }

    /// <summary>First the trials that have one rule only, then those in which it changes.</summary>
    public static RuleTrial[]? Find(RizUruRezeStageInfo settings, SeededNumbers numbers)
    {
        var (colors, shapes, mixed) = (settings.NumberOfColorOnlyTrials, settings.NumberOfShapeOnlyTrials, settings.NumberOfTrials);
        var search = new RuleOrder(colors + shapes + mixed, numbers);
        if (!search.AddBlock(colors, Rule.Color) || !search.AddBlock(shapes, Rule.Shape) || !search.AddBlock(mixed, null)) return null;
        return [.. search.placed.Select(kind => new RuleTrial(kind.Rule, kind.Glyph, kind.Color))];
    }

    protected override bool InitializeAttempt(int attemptNumber)
    {
        used.Clear();
        leftAtStart.CopyTo(left, 0);
        return attemptNumber < MostAttempts;
    }

    protected override Queue<Kind> GetShuffledNextOptions() => new(numbers.Shuffle(Kinds));

    protected override bool TryPushElement(Kind next)
    {
        if (!Fits(next)) return false;
        Count(next, 1);
        return base.TryPushElement(next);
    }

    protected override Kind PopElement()
    {
        var last = base.PopElement();
        Count(last, -1);
        return last;
    }

    private void Count(Kind kind, int change)
    {
        if (onlyRule is not null) return;
        used[kind] = used.GetValueOrDefault(kind) + change;
        left[kind.Switches ? 1 : 0] -= change;
    }

    /// <param name="only">Null where the rule changes.</param>
    private bool AddBlock(int trials, Rule? only)
    {
        (blockStart, onlyRule) = (placed.Count, only);
        for (; trials > 0; trials -= Round)
        {
            if (Generate(Math.Min(trials, Round)) is not { } round) return false;
            placed.AddRange(round);
            left.CopyTo(leftAtStart, 0);
        }
        return true;
    }

    private bool Fits(Kind next)
    {
        if (Repeats(3, kind => kind.Answer == next.Answer)) return false;
        if (Repeats(2, kind => kind.Glyph == next.Glyph && kind.Color == next.Color)) return false;
        if (onlyRule is { } rule) return next.Rule == rule;

        var place = placed.Count - blockStart + CurrentSequence.Count;
        if (place > 0 ? next.Switches != (next.Rule != Back(1).Rule) : next.Switches && blockStart == 0) return false;
        if (used.GetValueOrDefault(next) >= next.MostInRound) return false;
        return left[next.Switches ? 1 : 0] > 0 && !Repeats(3, kind => kind.Rule == next.Rule);
    }

    /// <summary>Whether so many trials before the next one are all the same in some way.</summary>
    private bool Repeats(int times, Predicate<Kind> isSame)
    {
        if (placed.Count - blockStart + CurrentSequence.Count < times) return false;
        for (var back = 1; back <= times; back++)
            if (!isSame(Back(back))) return false;
        return true;
    }

    private Kind Back(int trials) => trials <= CurrentSequence.Count ? CurrentSequence[^trials] : placed[^(trials - CurrentSequence.Count)];

    internal readonly record struct Kind(Rule Rule, Glyph Glyph, GlyphColor Color, bool Switches)
    {
        public Side Answer => RuleTrial.AnswerTo(Rule, Glyph, Color);

        /// <summary>Pictures whose shape and color ask for different buttons come four times as often.</summary>
        public int MostInRound => (int)Glyph == (int)Color ? 1 : 4;
    }
}
