/*
 * Records a quiz in its own log and adds up hits and levels for the battery's summary. The
 * constructor opens the log and writes the start record, LogAnswer takes each answer as it comes,
 * and LogEnd writes the summary and then the end record. KBPanel puts the Answer together; the
 * Trial table takes its fields from there, while the summary reads the counts that LogAnswer has
 * kept in this object.
 */
using Brisel.Shell;
using Brisel.Stimuli;
using Quarl.Mathematics;
using Quarl.Scripting;
using Quarl.Utility;

namespace Brisel.Tasks.Cognitive;

/// <summary>What the quiz writes down: each answer, and at the end a summary for the battery.</summary>
internal sealed class KBLog
{
    private static readonly LogRecord<KBLog> Start = new("KnowledgeBuilder", "When the quiz begins:")
    {
        { "Event", "\"Start\".", _ => "Start" },
        { "Time", "ms since 1970", "When it began.", log => log.startTime },
        { "parameters", "The stage's settings.", log => log.stageInfo.Serialize() },
    };

    /// <summary>
    /// Target and Response are texts, looked up in the question's answers by their index. Response
    /// takes the index without a check, so an answer may be logged only once something was pressed.
    /// </summary>
    private static readonly LogRecord<Answer> Trial = new("KnowledgeBuilder", "After each answer:")
    {
        { "Event", "\"Trial\".", _ => "Trial" },
        { "Round", "Number of the round, from 1.", answer => answer.Round },
        { "Trial", "Number of the question in its round, from 0.", answer => answer.Number },
        {
            "Level", "The level of the round, from 1. Once all its questions were asked, the nearest level that has some helps out.",
            answer => answer.Level
        },
        { "Topic", "What the question is about.", answer => answer.Question.Topic },
        { "Question", "The question.", answer => answer.Question.Text },
        { "Target", "The right answer.", answer => answer.Question.Answers[answer.Question.Correct] },
        { "Response", "The answer that was given.", answer => answer.Question.Answers[answer.Reaction.Response!.Value] },
        { "IsCorrect", "Whether they are the same.", answer => answer.IsHit },
        { "PresentationTime", "ms since 1970", "When the display showed the question.", answer => answer.Reaction.PresentationTime },
        { "ResponseTime", "ms since 1970", "When the answer was pressed.", answer => answer.Reaction.ResponseTime },
        { "ReactionTime", "ms", "From the one to the other.", answer => answer.Reaction.ReactionTime },
    };

    private static readonly LogRecord<KBLog> End = new("KnowledgeBuilder", "When the quiz ends:")
    {
        { "Event", "\"End\".", _ => "End" },
        { "Time", "ms since 1970", "When it ended.", _ => Epoch.Time },
    };

    /// <summary>
    /// The second lambda of TotalHitAccuracy is false as long as nothing was answered, since there
    /// is no share of zero trials.
    /// </summary>
    private static readonly LogRecord<KBLog> Summary = new("BatteryLog", "`KnowledgeBuilder`: the quiz has ended.")
    {
        { "Parameters", "The stage's settings.", log => log.stageInfo.Serialize() },
        { "HighestLevel", "The highest level that was played.", log => log.highestLevel },
        { "LastLevel", "The level of the last round.", log => log.lastLevel },
        { "TotalHits", "How many answers were right.", log => log.total.Hits },
        { "TotalMisses", "How many were wrong.", log => log.total.Misses },
        { "TotalHitAccuracy", "Share of right answers, from 0 to 1.", log => log.total.HitAccuracy, log => log.total.Trials > 0 },
    };

    private readonly KBStageInfo stageInfo;
    private readonly GeneralBriselLog log;
    /// <summary>
    /// Set before the constructor's body runs; the start record and the battery's summary share it.
    /// </summary>
    private readonly Moment startTime = Epoch.Time;
    private readonly TrialStats total = new();
    /// <summary>
    /// Both levels are 0 until an answer is logged. As the quiz starts at level 1, a 0 in the
    /// summary means that no question was answered.
    /// </summary>
    private int highestLevel;
    private int lastLevel;

    public KBLog(KBStageInfo stageInfo, GlobalRuntimeContext scriptContext)
    {
        this.stageInfo = stageInfo;
        log = LogManager.CreateGeneralLog("KnowledgeBuilder", stageInfo.Serialize(), scriptContext.Serialize());
        log.Write(Start, this);
    }

    /// <summary>
    /// Answers at levels 1, 2 and 1 leave highestLevel at 2 and lastLevel at 1. Levels are taken
    /// from answers and not from rounds, so a level that was announced but had no answer doesn't
    /// appear in the summary.
    /// </summary>
    public void LogAnswer(in Answer answer)
    {
        log.Write(Trial, answer, answer.Reaction.PresentationTime);
        answer.Reaction.CountIn(answer.IsHit, total);
        lastLevel = answer.Level;
        highestLevel = Math.Max(highestLevel, lastLevel);
    }

    public void LogEnd()
    {
        // The summary reads the counts as they are at this moment, so no answer may be logged
        // later.
        LogManager.GetBatteryLog().Write("KnowledgeBuilder", startTime, Summary, this);
        log.Write(End, this);
    }

    public readonly record struct Answer(int Round, int Number, int Level, QuizQuestion Question, Reaction<int> Reaction)
    {
        /// <summary>
        /// Compares indexes and not texts. A missing response is null and equals no index.
        /// </summary>
        public bool IsHit => Reaction.Response == Question.Correct;
    }
}
