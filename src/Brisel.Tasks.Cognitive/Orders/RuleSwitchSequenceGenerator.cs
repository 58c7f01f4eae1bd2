using Quarl.Mathematics;

namespace Brisel.Tasks.Cognitive;

/// <summary>
/// The trials of both rule switch tasks, and their order. Something is shown that has a shape and a color; one rule asks for the
/// one, one for the other.
/// </summary>
public static class RuleSwitchSequenceGenerator
{
    private const int LongestRun = 4;

    /// <summary>The rule: what is asked for.</summary>
    public enum ProblemType { Color, Shape }

    public enum StimShape { Square, Circle }

    public enum StimColor { Red, Blue }

    public static IReadOnlyList<Trial> ColorPractice { get; } =
    [
        new(ProblemType.Color, StimShape.Square, StimColor.Blue),
        new(ProblemType.Color, StimShape.Circle, StimColor.Red),
    ];

    public static IReadOnlyList<Trial> ColorRemedial { get; } =
    [
        new(ProblemType.Color, StimShape.Circle, StimColor.Blue),
        new(ProblemType.Color, StimShape.Square, StimColor.Red),
    ];

    public static IReadOnlyList<Trial> ShapePractice { get; } =
    [
        new(ProblemType.Shape, StimShape.Circle, StimColor.Red),
        new(ProblemType.Shape, StimShape.Square, StimColor.Blue),
    ];

    public static IReadOnlyList<Trial> ShapeRemedial { get; } =
    [
        new(ProblemType.Shape, StimShape.Square, StimColor.Blue),
        new(ProblemType.Shape, StimShape.Circle, StimColor.Red),
    ];

    public static IReadOnlyList<Trial> MixedPractice { get; } =
    [
        new(ProblemType.Shape, StimShape.Square, StimColor.Red),
        new(ProblemType.Shape, StimShape.Circle, StimColor.Blue),
        new(ProblemType.Color, StimShape.Circle, StimColor.Red),
        new(ProblemType.Color, StimShape.Square, StimColor.Blue),
    ];

    public static IReadOnlyList<Trial> MixedRemedial { get; } =
    [
        new(ProblemType.Color, StimShape.Circle, StimColor.Blue),
        new(ProblemType.Shape, StimShape.Circle, StimColor.Blue),
        new(ProblemType.Color, StimShape.Square, StimColor.Red),
        new(ProblemType.Shape, StimShape.Square, StimColor.Red),
    ];

    /// <summary>
    /// An order in which no rule, shape or color comes more than four times in a row. With one rule alone, that rule has no limit.
    /// </summary>
    /// <param name="sets">How often each shape comes in each color, by each rule.</param>
    public static List<Trial> GenerateStimList(int sets, params IEnumerable<ProblemType> rules) => new Generator(sets, rules).GenerateTrials();

    /// <summary>The answers are shown as things too: a red square on the left, a blue circle on the right.</summary>
    public readonly record struct Answer(StimShape Shape, StimColor Color)
    {
        public static Answer Left => new(StimShape.Square, StimColor.Red);

        public static Answer Right => new(StimShape.Circle, StimColor.Blue);
    }

    public readonly record struct Trial(ProblemType Rule, StimShape Shape, StimColor Color)
    {
        /// <summary>Whether both rules ask for the same answer.</summary>
        public bool IsCongruent => Shape == StimShape.Square == (Color == StimColor.Red);

        public bool IsMatchedBy(Answer? answer) => Rule == ProblemType.Color ? answer?.Color == Color : answer?.Shape == Shape;
    }

    /// <inheritdoc cref="GenerateStimList"/>
    internal class Generator(int sets, IEnumerable<ProblemType> rules) : ElementTypeSequenceGenerator([.. KindsOf(rules).Select(_ => sets)])
    {
        protected int Sets { get; } = sets;

        protected Trial[] Kinds { get; } = KindsOf(rules);

        public List<Trial> GenerateTrials() => [.. GenerateFullList()!.Select(kind => Kinds[kind])];

        /// <summary>Equal numbers always fit, so the limits never loosen.</summary>
        protected override bool InitializeAttempt(int attemptNumber)
        {
            base.InitializeAttempt(attemptNumber);
            LimitRuns(LongestRun, kind => Kinds[kind].Rule);
            LimitRuns(LongestRun, kind => Kinds[kind].Shape);
            LimitRuns(LongestRun, kind => Kinds[kind].Color);
            return true;
        }

        private static Trial[] KindsOf(IEnumerable<ProblemType> rules) =>
        [
            .. from rule in rules
               from shape in Enum.GetValues<StimShape>()
               from color in Enum.GetValues<StimColor>()
               select new Trial(rule, shape, color),
        ];
    }
}
