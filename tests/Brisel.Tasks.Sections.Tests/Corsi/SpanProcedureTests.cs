/*
 * Drives the Corsi span procedures directly, with no task or screen around them. LengthsOf is the
 * shared loop: it sets a procedure up, takes the sequence length it offers, answers for the
 * imagined person and goes on until the procedure ends. The tests then look at the span found, at
 * the course of lengths or at the number of trials. The headless host serves as the clock, which
 * matters just where a time limit is tested.
 */
using Brisel.Tasks.Cognitive;
using Quarl.Host;
using Quarl.Parameters;

namespace Brisel.Tasks.Sections.Tests;

public sealed class SpanProcedureTests : IDisposable
{
    /// <summary>Gives the procedures their time.</summary>
    private readonly HeadlessHost host = new();

    /// <summary>Each with what it finds in somebody who fails everything.</summary>
    public static TheoryData<Type, int> Procedures => new()
    {
        { typeof(CorsiBlocksLivesAlgorithm), -1 },
        { typeof(CorsiBlocksStandardAlgorithm), -1 },
        { typeof(CorsiBlocksCustomTrialLength), -1 },
        { typeof(CorsiLivesAlgorithm), 1 },
        { typeof(CorsiStandardAlgorithm), 1 },
        { typeof(CorsiFixedAlgorithm), 0 },
    };

    public void Dispose() => host.Dispose();

    [Theory]
    [MemberData(nameof(Procedures))]
    public void Each_finds_how_much_somebody_remembers(Type type, int lowest)
    {
        // The fixed seed gives the same lapses in each run, so the result below can't change from
        // one run to the next.
        var random = new Random(3);
        Assert.Equal(5, Play(length => length <= 5));
        Assert.Equal(10, Play(_ => true));
        Assert.Equal(lowest, Play(_ => false));
        // Even who knows a sequence errs in every twentieth.
        var spans = Enumerable.Range(0, 50).Select(_ => Play(length => length <= 5 && random.Next(20) > 0)).Order().ToArray();
        // With 50 sorted spans this is the upper of the two middle ones. Single runs may end too
        // low because of a lapse; the middle one must still find 5.
        Assert.Equal(5, spans[25]);

        // A new procedure for each call, so that lives and lengths from the run before don't leak
        // into the next.
        int Play(Func<int, bool> remembers) => LengthsOf((ISpanProcedure)Activator.CreateInstance(type)!, remembers).Span;
    }

    /// <summary>
    /// Name, answers in order, and the length expected at each answer. In the first row three right
    /// ones lead from 2 to 5, two wrong ones at 5 lead back to 3, a right one leads to 4, and two
    /// wrong ones there end it.
    /// </summary>
    public static TheoryData<string, string, string> Courses => new()
    {
        // One right answer leads on; two wrong ones in a row cost a life, and two lengths.
        { "blocks lives", "+++--+--", "2 3 4 5 5 3 4 4" },
        { "blocks lives", "----", "2 2 2 2" },
        // Below the threshold, which can't lie above the longest, it goes on in any case.
        { "blocks standard", "------+---", "2 2 3 3 4 4 5 5 6 6" },
        { "blocks standard to 4", "------", "2 2 3 3 4 4" },
        { "lives", "+++--+--", "2 3 4 5 5 3 4 4" },
        { "lives, two to advance", "+-+-+-+--+--", "2 2 2 3 3 3 3 4 4 2 2 2" },
        { "standard", "-------+-+--", "2 2 3 3 4 4 5 5 6 6 7 7" },
        { "standard, short", "+++--", "2 3 4 5 5" },
        { "fixed", "+-+", "4 2 6" },
    };

    [Theory]
    [MemberData(nameof(Courses))]
    public void The_lengths_follow_from_the_answers(string name, string answers, string lengths)
    {
        ISpanProcedure procedure = name switch
        {
            "blocks lives" => new CorsiBlocksLivesAlgorithm(),
            "blocks standard" => new CorsiBlocksStandardAlgorithm(),
            "blocks standard to 4" => new CorsiBlocksStandardAlgorithm { SequenceLengthThreshold = 9, MaxSequenceLength = 4 },
            "lives" => new CorsiLivesAlgorithm(),
            "lives, two to advance" => new CorsiLivesAlgorithm { MinimumCorrectToAdvance = 2 },
            "standard" => new CorsiStandardAlgorithm(),
            "standard, short" => new CorsiStandardAlgorithm { ShortCircuiting = true },
            _ => new CorsiFixedAlgorithm { Trials = "4, 2, 6" },
        };
        // Counts the answers used up. A procedure that asks for more than the row holds fails on
        // the index, and one that stops too soon fails on the last assertion.
        var answer = 0;
        Assert.Equal(lengths, string.Join(' ', LengthsOf(procedure, _ => answers[answer++] == '+').Lengths));
        Assert.Equal(answers.Length, answer);
    }

    /// <param name="least">Seconds, of which each trial takes ten.</param>
    [Theory]
    [InlineData(0, 35, 4)]
    [InlineData(100, 1000, 10)]
    public void A_run_lasts_as_long_as_it_should(double least, double most, int trials)
    {
        foreach (var type in new[] { typeof(CorsiLivesAlgorithm), typeof(CorsiStandardAlgorithm) })
        {
            // With at most 35 seconds and all answers right, the fourth trial ends at 40 and is
            // the last. With at least 100 seconds, errors from length 3 on would end it early, but
            // it has to go on to the tenth trial.
            var procedure = (CorsiProgression)Activator.CreateInstance(type)!;
            procedure.TimeConstraint = new AlgorithmMinMaxTimeConstraint { MinimumTime = least, MaximumTime = most };
            var (lengths, span) = LengthsOf(procedure, length => length < 3 || least == 0, seconds: 10);
            Assert.Equal(trials, lengths.Count);
            Assert.True(span >= 2);
        }
    }

    /// <summary>
    /// An empty entry, an empty list and lengths below 2 or above 10 are faults; 2 and 10
    /// themselves pass.
    /// </summary>
    [Theory]
    [InlineData("2, 3,, 4", false)]
    [InlineData("1, 2", false)]
    [InlineData("11", false)]
    [InlineData("", false)]
    [InlineData("10,2", true)]
    public void Lengths_that_no_sequence_has_are_refused(string trials, bool isFine) =>
        Assert.Equal(isFine, new CorsiFixedAlgorithm { Trials = trials }.FindFault() is null);

    [Fact]
    public void Own_sequences_replace_the_others_of_their_length()
    {
        // Signs count blocks from one and go on with letters, so "a2b" becomes 9, 1, 10.
        var sequences = new CustomSequences { CustomSequencesString = "a2b, 11\n 1 12345678912" }.Create();
        Assert.Equal([9, 1, 10], sequences.Next(3));
        Assert.Equal([0, 0], sequences.Next(2));
        // None of the own sequences has ten blocks, so these come from the others, and twelve in a
        // row must differ.
        Assert.Equal(12, Enumerable.Range(0, 12).Select(_ => CorsiSequences.Name(sequences.Next(10))).Distinct().Count());
        Assert.NotNull(new CustomSequences { CustomSequencesString = "12 102" }.FindFault());
    }

    private (List<int> Lengths, int Span) LengthsOf(ISpanProcedure procedure, Func<int, bool> remembers, double seconds = 0)
    {
        procedure.BuildPartialPropertyGroup();
        procedure.Initialize();
        List<int> lengths = [];
        do
        {
            // Noted before the answer is given, because the answer may change the difficulty.
            lengths.Add(procedure.Difficulty);
            // Stops a procedure that would never end.
            Assert.True(lengths.Count < 200);
            if (seconds > 0) host.Run(seconds);
        }
        while (procedure.SubmitTrialResult(remembers(lengths[^1])));
        return (lengths, procedure.Threshold);
    }
}
