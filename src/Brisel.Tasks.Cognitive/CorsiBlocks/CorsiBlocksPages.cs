/*
 * Builds the pages that stand before and after the trials of Corsi blocks. Introduce puts an
 * explanation together and holds its button back for some seconds, and ShowScore makes the last
 * page from the totals in StageInfo. Both send their words through Fill, which swaps placeholders
 * for the names of stimulus and task. Play must have set the texts and the view before.
 */
using Brisel.Shell;
using Quarl.Host;

namespace Brisel.Tasks.Cognitive;

public sealed partial class NeoCorsiBlocksPanel
{
    /// <summary>Explains what comes. Nobody gets on before there was time to read it.</summary>
    /// <param name="again">Whether the same practice comes once more.</param>
    private IEnumerator<Wait?> Introduce(CorsiStage stage, bool again)
    {
        distractor.Reset();
        indicator.Text = IsPractice(stage) ? texts.PracticeButton : texts.ExplanationAssessment;
        // The two harder tasks get a further paragraph and 5 + 5 = 10 seconds to read it; the
        // simple one keeps 5.
        var (more, seconds) = StageInfo.CorsiTask switch
        {
            CorsiTask.ComplexCorsi => (texts.ExplanationComplexDesc, DefaultInstructionsTime + LongInstructionsBonusTime),
            CorsiTask.SequencingCorsi => (texts.ExplanationSequencingDesc, DefaultInstructionsTime + LongInstructionsBonusTime),
            _ => ("", DefaultInstructionsTime),
        };
        // Fill doesn't know {ORDER} or {ForwardOrReverse}, so both are replaced here. The further
        // paragraph is added before Fill runs, because it has placeholders of its own.
        var text = texts.PracticeDesc.Replace("{ORDER}", IsReverse(stage) ? texts.ExplanationOrderReverse : texts.ExplanationOrderSame);
        if (again) text = $"{texts.PracticeAgain} {text}";
        if (more != "") text += $"\n\n{more}";
        var title = (IsPractice(stage) ? texts.PracticeTitle : texts.AssessmentTitle)
            .Replace("{ForwardOrReverse}", IsReverse(stage) ? texts.ExplanationNameReverse : "");

        // Trim takes off the space that an empty {ForwardOrReverse} leaves in front. The example
        // is left out where there is a further paragraph.
        var read = Explain(Fill(title).Trim(), Fill(text), texts.LoadingButton, more == "" ? view.AddExample : null);
        ContinueButton.Interactable = false;
        yield return this.Animate(seconds, share => ContinueButton.Label!.Tint = Theme.Muted.WithAlpha((float)share)).With(Ease.Linear);
        ContinueButton.SetText(texts.ReadyButton);
        ContinueButton.Interactable = true;
        yield return read;
    }

    private Wait ShowScore()
    {
        var text = Fill(texts.EndScreenDesc);
        if (!StageInfo.ShowScore) return Conclude("", text, texts.ContinueButton);
        // Answers without a tap are misses already.
        var accuracy = 100.0 * StageInfo.TotalHits / Math.Max(1, StageInfo.TotalHits + StageInfo.TotalMisses);
        // A direction without a perfect sequence stands at -1. Forward 5 and reverse -1 give 5; -1
        // for both is shown as 0.
        var span = Math.Max(0, Math.Max(StageInfo.LongestForwardSequenceLength, StageInfo.LongestReverseSequenceLength));
        return Conclude(
            texts.EndScreenTitle,
            $"{text}\n\n{texts.EndScreenAccuracy}: {accuracy:F1}%\n\n{texts.EndScreenSpanLevel}: {span}",
            texts.ContinueButton);
    }

    /// <summary>Puts in what this battery's task is called, and what it shows.</summary>
    private string Fill(string text)
    {
        // {ANIMAL} becomes empty for blocks and for gophers alone, as there is no second kind to
        // name.
        var (name, other) = StageInfo.CorsiStimulusType switch
        {
            CorsiStimulusType.Blocks => (texts.StimulusNameBlocks, ""),
            CorsiStimulusType.Gophers => (texts.StimulusNameGophers, ""),
            CorsiStimulusType.DogsAndMonkeys => (texts.StimulusNameDogsMonkeys, texts.StimulusNameMonkeys),
            _ => (texts.StimulusNameDogsGophers, texts.StimulusNameGophers),
        };
        var action = StageInfo.CorsiStimulusType == CorsiStimulusType.Blocks ? texts.StimulusActionChangeColor : texts.StimulusActionAppear;
        var task = StageInfo.CorsiTask switch
        {
            CorsiTask.ComplexCorsi => texts.TaskNameComplexCorsi,
            CorsiTask.SequencingCorsi => texts.TaskNameSequencingCorsi,
            _ => texts.TaskNameSimpleCorsi,
        };
        return text.Replace("{NAME}", name).Replace("{ACTION}", action).Replace("{CorsiTaskName}", task).Replace("{ANIMAL}", other);
    }
}
