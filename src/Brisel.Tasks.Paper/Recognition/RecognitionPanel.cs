using Brisel.Shell;
using Quarl.Host;
using Quarl.Parameters;
using Quarl.Utility;

namespace Brisel.Tasks.Paper;

/// <summary>Was this word in the list? Who learned it, and can't say it by themselves, may still know it again.</summary>
public sealed class RecognitionPanel : WordListPanel<WordListRecognitionStageInfo>
{
    /// <summary>Between an answer and the next word, in seconds.</summary>
    private const double Pause = 0.5;

    private readonly List<RecognizedWord> results = [];
    private Answers<bool> answers = null!;

    protected override IEnumerator<Wait?> Present()
    {
        Title.SetText(Texts.RecognitionTitleText);
        Instructions.SetText(Texts.GetHelpLine(nameof(Texts.RecognitionTitleText)));
        answers = Tools.Add(new Answers<bool>());
        Tools.Add("Space").Flexible();
        var row = Tools.Row("Answers").Stretched();
        answers.Add(row, Texts.YesButtonText, true, YesNoKeys.Yes).Large().Node.Flexible();
        answers.Add(row, Texts.NoButtonText, false, YesNoKeys.No).Large().Node.Flexible();

        foreach (var word in StageInfo.GetWords())
        {
            if (results.Count > 0) yield return Wait.Shown(Pause);
            yield return InOneGo(() => Ask(word));
            var (reaction, isYes) = (answers.Reaction, answers.Reaction.Response == true);
            results.Add(new(
                word, reaction.PresentationTime, reaction.ResponseTime, reaction.UndisturbedTime, StageInfo.IsKnown(word) == isYes, isYes));
            KeepDraft();
        }
    }

    protected override void WriteRecord(BatteryLog log, Moment startTime) =>
        log.Write("WordListRecognition", startTime, RecognitionLog.Battery, (StageInfo, results));

    private IEnumerator<Wait?> Ask(string word)
    {
        Word.SetText(word);
        try
        {
            yield return answers.Ask();
        }
        finally
        {
            Word.SetText("");
        }
    }
}
