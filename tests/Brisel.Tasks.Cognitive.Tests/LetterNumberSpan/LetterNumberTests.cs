/*
 * Checks the letter-number span: its logs, how it settles on a length, its typing by pad and
 * keyboard, its speech and the making of its sequences. Most tests let a LetterNumberParticipant
 * with a given span play and compare its diary with the records; those about single presses drive
 * the host themselves. In the trial log the first record holds the parameters and the last closes
 * it, so both are cut off before trials are compared. Files, player data and logs belong to the
 * task host, which is disposed after each test.
 */
using System.Text.Json.Nodes;
using Brisel.Shell;
using Brisel.Testing;
using Quarl.Data;
using Quarl.Host;

namespace Brisel.Tasks.Cognitive.Tests;

public sealed class LetterNumberTests : IDisposable
{
    private readonly TaskHost task = new(StageKind.Of<LetterNumberStageInfo, LetterNumberSpanPanel>());

    public void Dispose() => task.Dispose();

    [Theory]
    [InlineData(5, false)]
    [InlineData(5, true)]
    public void The_log_holds_what_the_participant_saw_and_did(int span, bool hasKeyboard)
    {
        var participant = new LetterNumberParticipant(task.Host, span) { HasKeyboard = hasKeyboard };
        task.Play(participant.Play, new LetterNumberStageInfo());
        var records = TaskHost.Records("LetterNumberSpanTrial");
        Assert.Equal(["Event", "t", "Parameters"], records[0]!.AsObject().Select(field => field.Key));
        Assert.Equal(
            "Type=LetterNumberTask ShowScore=true SkipEndScreen=false EnableLivesAlgorithm=false MinSequenceLength=4 MaxSequenceLength=8 "
            + "EnableAudio=false AudioGender=Male AudioSoundLevel=75 StageLabel=Letter/Number Task",
            string.Join(' ', records[0]!["Parameters"]!.AsObject().SkipLast(1).Select(setting => $"{setting.Key}={setting.Value}")));
        var trials = records.Skip(1).SkipLast(1).Select(record => record!).ToArray();
        Assert.Equal(
            participant.Diary.Select(trial => $"{trial.Sequence} {trial.Numbers} {trial.Letters}"),
            trials.Select(trial => $"{trial["Sequence"]} {trial["NumberInput"]} {trial["LetterInput"]}"));
        // The participant's own clock, in seconds, runs from the first digit to the last "Done",
        // pauses between keys included. The log has milliseconds, hence the division, and a tenth
        // of a second is allowed for frames.
        Assert.All(participant.Diary.Zip(trials), trial => Assert.Equal(
            trial.First.Seconds, (Read(trial.Second, "LetterEndTime") - Read(trial.Second, "NumberStartTime")) / 1000, 0.1));
        Assert.All(trials, trial =>
        {
            // A second and a half for each character.
            var length = $"{trial["Sequence"]}".Length;
            Assert.Equal(1.5 * length, (Read(trial, "PresentationEndTime") - Read(trial, "PresentationStartTime")) / 1000, 0.1);
            // With a span of 5, up to five characters are kept whole. Of six, the first is pushed
            // out, so the answer lacks it and must count as wrong.
            Assert.Equal(length <= 5, trial["IsCorrect"]!.GetValue<bool>());
        });
        Assert.Empty(task.Host.Problems);
    }

    /// <param name="span">How many characters somebody can keep in mind.</param>
    /// <param name="target">The length around which the assessment lies.</param>
    [Theory]
    [InlineData(0, 4, 10, 0, 0)]
    [InlineData(5, 6, 5, 6, 5)]
    [InlineData(18, 8, 5, 12, 15)]
    public void The_assessment_lies_around_what_somebody_can_just_do(int span, int target, int practised, int hits, int longest)
    {
        // The assessment has three sequences of each length from target - 2 to target + 1. For
        // target 6 these are 4, 5, 6 and 7; a span of 5 manages the first two lengths, which makes
        // 6 hits and a longest sequence of 5. A span of 0 manages none, and one of 18 manages all
        // 12.
        var participant = new LetterNumberParticipant(task.Host, span);
        task.Play(participant.Play, new LetterNumberStageInfo());
        var trials = TaskHost.Records("LetterNumberSpanTrial").Skip(1).SkipLast(1).ToLookup(trial => $"{trial!["Stage"]}", trial => $"{trial!["Sequence"]}");
        Assert.Equal(practised, trials["Practice"].Count());
        // Sorted by length, because only the mix of lengths is fixed here, not the order in which
        // they come.
        Assert.Equal(
            Enumerable.Range(target - 2, 4).SelectMany(length => Enumerable.Repeat(length, 3)),
            trials["Assessment"].Select(sequence => sequence.Length).Order());
        // The default 0 is no target of any case, so a value that was never stored fails here.
        Assert.Equal(target, PlayerData.GetInt("LNTargetLength", 0));

        var summary = TaskHost.Records("BatteryLog").Single()!.AsObject();
        Assert.Equal(
            $"Element=0 Hit={hits} Miss={12 - hits} StartingSequenceLength=2 LongestPerfectSequence={longest} "
            + $"EndingSequenceLength={trials["Assessment"].Last().Length}",
            string.Join(' ', TaskHost.OwnFields(summary).Take(6).Select(field => $"{field.Key}={field.Value}")));
        // The lookup keeps its stages in order of first appearance, so this also asks that the
        // summary lists the sequences stage by stage.
        Assert.Equal(trials.SelectMany(stage => stage), summary["TrialSequences"]!.AsArray().Select(sequence => $"{sequence}"));
        Assert.Equal("Regular", $"{summary["StimSet"]}");
        Assert.Contains($"Hits: {hits}", participant.Pages[^1]);
    }

    [Fact]
    public void Only_the_last_character_can_be_taken_back_and_the_log_remembers_it()
    {
        task.Begin(new LetterNumberStageInfo());
        task.Host.Press("Next");
        task.Host.Run(1);
        task.Host.Press("Practice");
        task.Host.RunUntil(() => task.Host.Scenes.Find("Pad") is not null);
        task.Host.Run(0.5);
        // The sequence is 6F. No character comes twice, so a second press that follows at once means nothing.
        foreach (var key in new[] { Key.Keypad7, Key.Digit6, Key.Digit6, Key.Backspace, Key.Backspace, Key.Enter, Key.Enter }) task.Host.PressKey(key);
        task.Host.Run(0.5);
        foreach (var key in new[] { "G", "Delete", "F", "Done" }) task.Host.Press($"Pad/{key}");
        task.Host.Run(1);
        Assert.True(task.Host.Scenes.Find("Feedback")!.Active);
        BatteryManager.AbortBattery();
        task.Host.Run(0.5);

        var trial = TaskHost.Records("LetterNumberSpanTrial")[1]!;
        Assert.Equal("7 F False", $"{trial["NumberInput"]} {trial["LetterInput"]} {trial["IsCorrect"]!.GetValue<bool>()}");
        // The second 6 and the second Backspace leave no entry, and neither does the Enter that
        // ends the digits. A key is "+" only in its right place: 6 belongs to the sequence but was
        // typed after 7, so it gets "-", while F is the first letter and gets "+". The 7 that
        // stays makes the trial wrong.
        Assert.Equal(
            "7- 6- Delete- G- Delete- F+ Done-",
            string.Join(' ', trial["KeysPressed"]!.AsArray().Select(key => $"{key!["KeyPressed"]}{(key["CorrectOrder"]!.GetValue<bool>() ? "+" : "-")}")));
    }

    /// <summary>They press before the pad is there, and take their time for the second press.</summary>
    [Fact]
    public void Whoever_presses_enter_too_early_or_twice_leaves_no_pad_empty()
    {
        task.Begin(new LetterNumberStageInfo());
        task.Host.Press("Next");
        task.Host.Run(1);
        task.Host.Press("Practice");
        task.Host.RunUntil(() => task.Host.Scenes.Find("Pad") is not null);
        task.Host.PressKey(Key.Enter);
        task.Host.PressKey(Key.Digit6);
        task.Host.PressKey(Key.Enter);
        task.Host.Run(0.6);
        // This Enter, 0.6 seconds after the digits were ended and with no letter typed, must not
        // end the letters, so the pad still has its F. The one after another 0.6 seconds does end
        // them and brings the feedback.
        task.Host.PressKey(Key.Enter);
        task.Host.Run(0.6);
        Assert.NotNull(task.Host.Scenes.Find("Pad/F"));
        task.Host.PressKey(Key.Enter);
        task.Host.Run(0.5);
        Assert.True(task.Host.Scenes.Find("Feedback")!.Active);
    }

    /// <summary>
    /// The second case lacks only the recording of Z. That is enough for the whole task to fall
    /// back to "Regular", rather than to leave one character silent.
    /// </summary>
    [Theory]
    [InlineData("123456789ABCDEFGHJKLMNPQRSTVWYZ", "Audio Female")]
    [InlineData("123456789ABCDEFGHJKLMNPQRSTVWY", "Regular")]
    public void Sequences_are_spoken_if_every_character_has_a_recording(string recorded, string stimSet)
    {
        SpokenCharacters.Write(recorded);
        task.Play(
            new LetterNumberParticipant(task.Host, span: 0).Play,
            new LetterNumberStageInfo { EnableAudio = true, AudioGender = Stimuli.LetterNumberGender.Female });
        Assert.Equal(stimSet, $"{TaskHost.Records("BatteryLog").Single()!["StimSet"]}");
        // Both sides must be true or both false: spoken sequences bring more than 100,000 audible
        // samples, while without speech other short sounds may stay below that.
        Assert.Equal(stimSet != "Regular", task.Host.Played.Count(sample => Math.Abs(sample) > 0.001) > 100_000);
    }

    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void Whoever_quits_leaves_the_task_alone(bool hasHeadphones)
    {
        SpokenCharacters.Write("123456789ABCDEFGHJKLMNPQRSTVWYZ");
        var participant = new LetterNumberParticipant(task.Host, span: 0);
        // Two stages are needed: the first is quit after one trial, with sound on, and the second
        // must then run through and have a log without any trace of the interruption.
        task.Begin(new LetterNumberStageInfo { EnableAudio = true }, new LetterNumberStageInfo());
        participant.PlayUntil(() => participant.Diary.Count == 1);
        task.Host.HasHeadphones = hasHeadphones;
        task.Host.Run(0.5);
        task.Host.Press("Quit");
        task.Host.Run(0.5);
        task.Host.Press("Yes, quit");
        task.Host.Run(1);
        // A new participant, because the old one may still remember characters seen before the
        // quit.
        new LetterNumberParticipant(task.Host, span: 0).Play();
        var logs = TaskHost.Logs("LetterNumberSpanTrial");
        Assert.Equal(2, logs.Length);
        Assert.DoesNotContain(logs[1], record => record!["Interruptions"] is not null);
    }

    [Fact]
    public void Sequences_are_never_half_sorted_and_share_nothing_with_the_one_before()
    {
        var sequences = new LetterNumberSequences();
        var before = "";
        for (var i = 0; i < 400; i++)
        {
            // Runs through 0 to 20 again and again, so lengths below 1 and above 18 are tried too
            // and must be brought to these limits.
            var length = i % 21;
            var sequence = sequences.Next(length);
            Assert.Equal(Math.Clamp(length, 1, 18), sequence.Length);
            Assert.Equal(sequence.Length, sequence.Distinct().Count());
            Assert.True(sequence.Zip(sequence.Skip(1)).All(pair => char.IsDigit(pair.First) != char.IsDigit(pair.Second)));
            foreach (var kind in new Func<char, bool>[] { char.IsDigit, char.IsLetter })
            {
                char[] characters = [.. sequence.Where(kind)];
                char[] sorted = [.. characters.Order()];
                // No character may be followed, among those of its kind, by its next one in sorted
                // order. Digits 2 9 4 pass, as their ranks are 0, 2, 1; 4 9 2 fail, as their ranks
                // 1, 2 follow each other although the numbers lie apart. Two digits must therefore
                // come in falling order.
                Assert.DoesNotContain(
                    characters.Zip(characters.Skip(1)), pair => Array.IndexOf(sorted, pair.Second) == Array.IndexOf(sorted, pair.First) + 1);
            }
            // Only short sequences must have nothing in common with the one before; longer ones
            // may share characters. The kind that comes first changes each time, whatever the
            // length.
            if (sequence.Length <= 5 && before.Length <= 5) Assert.Empty(sequence.Intersect(before));
            if (before != "") Assert.NotEqual(char.IsDigit(before[0]), char.IsDigit(sequence[0]));
            before = sequence;
        }
    }

    private static double Read(JsonNode record, string field) => record[field]!.GetValue<double>();
}
