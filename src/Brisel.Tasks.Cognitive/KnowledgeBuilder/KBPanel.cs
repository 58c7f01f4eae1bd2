/*
 * Runs the quiz: it fetches the questions, explains, asks them round by round and says goodbye.
 * For each question, Ask draws it, shows it on a new KBScreen, waits for the answer, logs it,
 * comments and closes the screen. The level lives in a field, from which Ask draws its questions
 * and which MoveLevel changes between rounds.
 */
using Brisel.Shell;
using Brisel.Stimuli;
using Quarl.Host;

namespace Brisel.Tasks.Cognitive;

/// <summary>A quiz of general knowledge. How well a round went decides whether the next one is harder or easier.</summary>
public sealed class KBPanel : TaskPanel<KBStageInfo>
{
    /// <summary>Nobody should miss which level comes, in seconds.</summary>
    private const double ReadingTime = 0.5;

    private KBLog log = null!;
    /// <summary>
    /// MoveLevel changes it by at most one, and neither below 1 nor upwards from the highest level
    /// of the questions.
    /// </summary>
    private int level = 1;

    protected override IEnumerator<Wait?> Play()
    {
        var file = new FetchedFile<QuestionBank>(StageInfo.QuestionsJsonURL, QuestionBank.Read);
        yield return Wait.For(file.Fetch(Node));
        // Without questions the task ends here, before there is a log.
        if (file.Content is not { } questions) yield break;

        log = new(StageInfo, ScriptContext);
        yield return Explain(
            "",
            "You will be asked questions from different categories such as Vocabulary, Science, Geography, etc.\n"
            + "You will always be presented with a question and 4 answer alternatives.\nSelect one of the options.",
            "Continue");
        yield return Wait.For(Ask(questions));
        // More may follow in the battery.
        yield return Conclude("", "You are finished with the study.", "Continue", page => page.AddHelp("Please press \"Continue\" to go on."));
    }

    /// <summary>
    /// The log is null when the questions couldn't be had, and then there is nothing to write.
    /// </summary>
    protected override void WriteResults() => log?.LogEnd();

    private IEnumerator<Wait?> Ask(QuestionBank questions)
    {
        for (var round = 1; round <= StageInfo.Rounds; round++)
        {
            yield return Explain(
                $"Round {round} of {StageInfo.Rounds}", $"Be prepared to answer level {level} questions!", "Continue",
                seconds: round > 1 ? ReadingTime : 0);
            var hits = 0;
            for (var number = 0; number < StageInfo.Trials; number++)
            {
                // When no question can be drawn, the whole quiz ends and not just the round. Play
                // then goes on to its last page.
                if (questions.Draw(level) is not { } question) yield break;
                var screen = new KBScreen(Room, question);
                yield return screen.Answers.Ask();
                var reaction = screen.Answers.Reaction;
                // Logged before the comment, so the answer is kept even if somebody leaves while
                // reading it.
                log.LogAnswer(new(round, number, level, question, reaction));
                if (reaction.Response == question.Correct) hits++;
                yield return screen.Comment(question, reaction.Response == question.Correct);
                screen.Close();
            }
            // After the last round there is no level to move to. The cast keeps the fraction: 3 of
            // 4 is 0.75, where whole numbers would give 0.
            if (round < StageInfo.Rounds) yield return MoveLevel((double)hits / StageInfo.Trials, questions.HighestLevel);
        }
    }

    /// <summary>Goes to the level of the next round, and says so.</summary>
    private Wait MoveLevel(double share, int highest)
    {
        // Reaching the pass threshold is enough to go up, but the share must lie below the fail
        // threshold to go down. With thresholds of 0.75 and 0.5, a share of 0.75 goes up, 0.5
        // stays and 0.25 goes down. At the highest level a pass changes nothing, and at level 1
        // neither does a fail.
        var change = share >= StageInfo.PassThreshold ? (level < highest ? 1 : 0) : share < StageInfo.FailThreshold && level > 1 ? -1 : 0;
        level += change;
        var text = change switch
        {
            > 0 => "You will go up a difficulty level.",
            0 => "You will remain on the same difficulty level.",
            < 0 => "You will go down a difficulty level.",
        };
        // The cast cuts off the fraction, so 2 of 3 is shown as 66%.
        return Explain($"{(int)(share * 100)}% Correct", text, "Continue");
    }
}
