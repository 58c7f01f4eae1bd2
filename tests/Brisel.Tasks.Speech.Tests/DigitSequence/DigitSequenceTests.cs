/*
 * Plays the digit task on a simulated host and compares what a listener or scripted keys put in
 * with the records the task leaves. The constructor writes the Spanish recordings first, since the
 * sounds of these runs come from them. One test lets a DigitSkill answer, one presses the keys
 * itself, and one starts no run but asks an assessment for its faults.
 */
using Brisel.Shell;
using Brisel.Stimuli;
using Brisel.Tasks.Psychoacoustic;
using Brisel.Testing;
using Brisel.Tests;
using Quarl.Host;
using Quarl.Parameters;

namespace Brisel.Tasks.Speech.Tests;

public sealed class DigitSequenceTests : SpeechTests<DigitSequenceTask, DigitSequencePanel>
{
    public DigitSequenceTests() => Host.Await(Material.Recordings.WriteSpanishDigits(Recordings.FolderOf(ModuleType.Digits_SP), null, default));

    [Fact]
    public void A_run_finds_how_many_digits_somebody_can_repeat()
    {
        Listener.Learn(new DigitSkill(DigitSkill.Learn(AVDATLanguage.Spanish)) { Span = 5 });
        // The template is told not to decrease the count, so right answers lead to longer
        // sequences until a span of 5 is passed and the run settles near it.
        Begin<DigitSequenceStimulus>(
            task => task.DigitLanguage = AVDATLanguage.Spanish,
            digits =>
            {
                digits.Choose<ControlledDigitCount>("DigitCount");
                digits.TransformCollection.Add(Assessments.Level(60));
            },
            template => ((SimpleIntLinearSteps)((ControlledIntParameterTemplate)template).StepTemplate).DecreaseParameter = false);
        PlayToTheEnd();

        Assert.InRange(Result, 4.5, 6);
        Assert.Equal(
            Listener.Diary.Select(trial => trial.Answer),
            Trials.Select(trial => string.Join(' ', trial!["Responses"]!.AsArray())));
        // Of six digits the first comes back as 0, so 1 2 3 4 5 6 is answered 0 2 3 4 5 6 and must
        // be marked wrong.
        Assert.All(Trials, trial => Assert.Equal(trial!["Targets"]!.AsArray().Count <= 5, (bool)trial["CorrectResponse"]!));
        Assert.Equal(
            ["Trial", "Targets", "Responses", "AllInputs", "CorrectResponse", "PresentationTime", "InputTimes", "Sound", "Parameters"],
            Trials[0]!.AsObject().Select(value => value.Key));
    }

    /// <summary>Where digits are only heard, nobody has to remember them.</summary>
    [Fact]
    public void Digits_that_get_fewer_after_right_answers_are_marked_where_they_are_typed()
    {
        Assert.EndsWith("Let it rise: switch \"Decrease Value On Step Down\" off.", FindMark<DigitSequenceTask>(_ => { }));
        Assert.EndsWith("Let it rise: list its values the other way round.", FindMark<DigitSequenceTask>(List("7, 6, 5, 4, 3")));
        Assert.Null(FindMark<DigitSequenceTask>(List("3, 4, 5, 6, 7")));
        Assert.Null(FindMark<FourInterval>(_ => { }));

        static Action<ControlledParameterTemplate> List(string values) => template => template.Choose<SimpleIntListSteps>("StepTemplate", steps => steps.ValueList = values);

        // Returns the message of the one fault or null; two faults would make SingleOrDefault
        // throw. The callback fills in the count while the stimulus is added, which has to happen
        // before a template is led from it.
        static string? FindMark<T>(Action<ControlledParameterTemplate> lead) where T : ITaskConfiguration
        {
            ControlledDigitCount count = null!;
            var test = Assessments.New(stimuli => stimuli.Add<DigitSequenceStimulus>("Digits", digits => count = digits.Choose<ControlledDigitCount>("DigitCount")));
            test.Choose<T>("TaskConfiguration");
            test.Templates.LeadFromOnlySource(count);
            lead(test.Templates.Single());
            return test.FindFaults().SingleOrDefault()?.Message;
        }
    }

    [Fact]
    public void Only_a_whole_answer_can_be_submitted_also_while_digits_are_still_heard()
    {
        Begin<DigitSequenceStimulus>(
            task => (task.DigitLanguage, task.Interruptible) = (AVDATLanguage.Spanish, true),
            digits => digits.TransformCollection.Add(Assessments.Level(60)));
        Host.RunUntil(() => Host.Shows("_ _ _"));
        // Three places are open. The Delete between the digits takes back the 0, and Submit is
        // refused while only the 4 is there, as is Enter after the 2.
        foreach (var key in new[] { "Submit", "Delete", "4", "0", "Delete", "Submit" }) Host.Press(key);
        foreach (var key in new[] { Key.Digit2, Key.Enter, Key.Keypad7, Key.Digit5 }) Host.PressKey(key);
        Assert.True(Host.Shows("4 2 7"));
        Host.PressKey(Key.Enter);
        Host.Run(0.3);
        Assert.True(Host.Shows("Incorrect"));
        Assert.All(Host.PlayedWithin(0.2), sample => Assert.Equal(0, sample));
        BatteryManager.AbortBattery();
        Host.Run(0.5);

        var trial = Trials.Single()!;
        // The inputs keep more than the answer: the deleted 0 is followed by -1 and the surplus 5
        // is listed, while refused submits and the Delete on an empty answer leave no trace.
        Assert.Equal("[4,2,7] [4,0,-1,2,7,5]", $"{trial["Responses"]!.ToJsonString()} {trial["AllInputs"]!.ToJsonString()}");
    }
}
