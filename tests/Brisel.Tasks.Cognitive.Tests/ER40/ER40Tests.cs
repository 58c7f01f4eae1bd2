/*
 * Plays the emotion recognition task with a simulated participant and checks its log, its summary,
 * its handling of damaged pictures and its practice. The constructor fills the picture library
 * with images whose width encodes the emotion, and the ER40Participant reads the emotion back from
 * that width. Think fixes the answers and their times before play, and the diary then supplies
 * what the records should say. One test leaves the participant aside and checks the order of
 * emotions from ConstructSet directly.
 */
using Brisel.Shell;
using Brisel.Stimuli;
using Brisel.Testing;
using Quarl.Host;
using static Brisel.Tasks.Cognitive.ER40SetMaker;

namespace Brisel.Tasks.Cognitive.Tests;

public sealed class ER40Tests : IDisposable
{
    private readonly TaskHost task = new(StageKind.Of<ER40StageInfo, ER40Panel>());
    private readonly ER40Participant participant;

    public ER40Tests()
    {
        participant = new(task.Host);
        foreach (var emotion in Enum.GetValues<Emotion>())
        {
            var folder = Directory.CreateDirectory(Path.Combine(ModuleLibrary.Get(ModuleType.ER40).Location, $"{emotion}")).FullName;
            // The participant takes 1 from the width to get the emotion, so this sum and that
            // subtraction must change together.
            using var picture = new Picture((int)emotion + 1, 5);
            File.WriteAllBytes(Path.Combine(folder, $"{emotion} 1.png"), picture.ToPng());
        }
    }

    public void Dispose() => task.Dispose();

    /// <summary>The face goes after 5 seconds; an answer counts until 12 seconds have passed.</summary>
    [Fact]
    public void The_log_holds_what_the_participant_saw_and_did()
    {
        var number = 0;
        participant.Patience = 12;
        // The first part sees number before it is raised, the second part after. The first answer
        // is thus wrong after 7 seconds, when the face has gone, the second right after 0.62, and
        // the fourth comes at 12.3, too late to count.
        participant.Think = () => (number++ % 3 > 0, (number % 4) switch { 0 => 12.3, 1 => 7, _ => 0.6 + number / 100.0 });
        task.Play(
            participant.Play,
            new ER40StageInfo { AssessmentRoundsPerStim = 4, CueTime = 5, ResponseTime = 12, PracticeNumberOfPossibleErrors = 4 });
        // The five practice trials hold two errors, within the four allowed, so practice isn't
        // repeated and the assessment starts at the sixth entry.
        var done = participant.Diary[5..];
        Assert.Equal(20, done.Count);
        // A late answer is logged as MAX with the limit of 12000 ms as its time, and it counts as
        // not correct.
        Assert.Equal(
            done.Select((trial, i) =>
                $"{i} {trial.Target} {trial.Answer?.ToString() ?? "MAX"} {trial.Answer == trial.Target} {Math.Min(12, trial.Seconds) * 1000:0.###}"),
            TaskHost.Records("ER40").Skip(1).SkipLast(1).Select(record =>
                $"{record!["Trial"]} {record["Target"]} {record["Response"]} {record["IsCorrect"]!.GetValue<bool>()} "
                + $"{record["ReactionTime"]!.GetValue<double>():0.###}"));

        var hits = done.FindAll(trial => trial.Answer == trial.Target);
        var summary = TaskHost.Records("BatteryLog").Single()!;
        // A miss is a wrong answer given in time. Trials without an answer are counted apart.
        Assert.Equal(
            $"{hits.Count} {done.Count(trial => trial.Answer is { } answer && answer != trial.Target)} {done.Count(trial => trial.Answer is null)}",
            $"{summary["TotalHits"]} {summary["TotalMisses"]} {summary["TotalNoResponses"]}");
        Assert.Equal(hits.Average(trial => trial.Seconds) * 1000, summary["TotalHitAverageReactionTime"]!.GetValue<double>(), 1e-6);
        Assert.Empty(task.Host.Problems);
    }

    [Fact]
    public void Another_face_that_feels_the_same_takes_the_place_of_a_damaged_one()
    {
        foreach (var emotion in Enum.GetValues<Emotion>())
        {
            var first = Path.Combine(ModuleLibrary.Get(ModuleType.ER40).Location, $"{emotion}", $"{emotion} 1.png");
            // The copy has to be made before the first file is emptied. It keeps the width, so the
            // participant still knows the emotion and can get all 4 * 5 = 20 right.
            File.Copy(first, first.Replace("1.png", "2.png"));
            File.WriteAllBytes(first, []);
        }
        task.Play(participant.Play, new ER40StageInfo { AssessmentRoundsPerStim = 4 });
        Assert.Equal("20", $"{TaskHost.Records("BatteryLog").Single()!["TotalHits"]}");
    }

    [Theory]
    [InlineData(true, 3, 5)]
    [InlineData(true, 4, 10)]
    [InlineData(false, 0, 0)]
    public void Whoever_errs_too_often_practises_once_more(bool practises, int errors, int practised)
    {
        // Errors are made by answering after 16 seconds, past the participant's patience of 15.
        // Three of them still pass the practice of five trials, while four bring five more.
        participant.Think = () => (true, errors-- > 0 ? 16 : 0.5);
        task.Play(participant.Play, new ER40StageInfo { EnableTutorial = practises, AssessmentRoundsPerStim = 1 });
        Assert.Equal(practised + 5, participant.Diary.Count);
        // Five assessed trials and the two records that frame them. Practice leaves none, however
        // often it is done.
        Assert.Equal(7, TaskHost.Records("ER40").Count);
    }

    [Theory]
    [InlineData(0)]
    [InlineData(1)]
    [InlineData(400)]
    public void No_emotion_comes_more_than_three_times_in_a_row(int rounds)
    {
        var set = ConstructSet(rounds);
        Assert.Equal(5 * rounds, set.Length);
        Assert.All(set.CountBy(emotion => emotion), emotion => Assert.Equal(rounds, emotion.Value));
        // Looks at each stretch of four neighbours, which must hold at least two emotions. A set
        // of 0 rounds is empty and skips the loop.
        for (var i = 3; i < set.Length; i++) Assert.NotEqual(1, set[(i - 3)..(i + 1)].Distinct().Count());
    }
}
