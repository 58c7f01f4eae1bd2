using System.Text.Json.Nodes;
using Quarl.Host;
using Quarl.Utility;

namespace Brisel.Shell;

/// <summary>
/// A stage in front of a participant. However it ends, the battery's log tells of it, and whether they have left before they were done.
/// </summary>
/// <param name="interruptions">When something interrupted the battery. A record in its log may span several stages.</param>
internal sealed class StageVisit(StagePanel panel, List<Moment> interruptions)
{
    private readonly Moment startTime = Epoch.Time;

    /// <summary>How often what is being played was interrupted, and of how many of these each of the task's logs has told.</summary>
    private int interrupted;
    private readonly Dictionary<GeneralBriselLog, int> told = [];

    /// <summary>The last record in the battery's log: when that began of which it tells, and when it was written.</summary>
    private (Moment Start, Moment End)? last;
    private bool isRecorded;
    private bool isOver;

    /// <summary>Whether what is written now doesn't come from the end of the stage.</summary>
    private bool isUnfinished;

    /// <summary>Whether the stage goes on all the same. The log's next record then takes the place of this one.</summary>
    public bool IsDraft { get; private set; }

    /// <summary>Something begins that has records of its own. What was interrupted before is none of theirs.</summary>
    public void NoteBeginning()
    {
        interrupted = 0;
        told.Clear();
    }

    /// <summary>Lets the next record of each log say that what it tells of was interrupted, and begun anew.</summary>
    public void NoteInterruption()
    {
        NoteWait();
        interrupted++;
    }

    /// <summary>The stage has waited where nothing could be interrupted, as on a page of text. Only how long it took has changed.</summary>
    public void NoteWait()
    {
        if (!isOver) interruptions.Add(Epoch.Time);
    }

    /// <summary>The battery's log has a record of the stage now.</summary>
    public void NoteRecord() => isRecorded = true;

    /// <summary>Adds to a record of the task what it must say about interruptions.</summary>
    /// <param name="isBeginning">Whether it only says that something begins. The trial that was interrupted follows.</param>
    public void Mark(JsonObject record, GeneralBriselLog log, bool isBeginning)
    {
        if (isOver) return;
        Tell(record, isBeginning ? 0 : interrupted - told.GetValueOrDefault(log));
        if (!isBeginning && !IsDraft) told[log] = interrupted;
    }

    /// <summary>Adds to a record of the task how often that was interrupted of which it tells. It went on all the same.</summary>
    /// <param name="start">When that began.</param>
    public void MarkWhole(JsonObject record, Moment start)
    {
        if (!isOver) Tell(record, CountSince(start));
    }

    /// <summary>Adds to a record of the battery's log what it must say about interruptions, whatever the task's records have told.</summary>
    /// <param name="start">When that began of which it tells. Where several tell of parts that follow each other, all may have the same.</param>
    public void Mark(JsonObject record, Moment start)
    {
        Tell(record, CountSince(last?.Start == start ? last.Value.End : start));
        if (IsDraft) return;
        last = (start, Epoch.Time);
        NoteBeginning();
    }

    public void WriteDraft(Action write)
    {
        (isUnfinished, IsDraft) = (true, true);
        Attempt(write);
        (isUnfinished, IsDraft) = (false, false);
    }

    /// <summary>The participant is done. They have seen the stage, so the log tells of it, also where the stage itself has nothing to say there.</summary>
    public void End()
    {
        if (!isOver && !isRecorded) LogManager.GetBatteryLog().WriteSeen(startTime, panel.Results);
        isOver = true;
    }

    /// <summary>The stage ends before its time. Unless everything was done by then, the log says so, whatever it has told of the stage before.</summary>
    /// <param name="isFailure">Whether the next record tells why.</param>
    public void Leave(bool isFailure = false)
    {
        if (isOver) return;
        isUnfinished = !panel.HasKeptResults;
        if (isUnfinished) isRecorded = false;
        Attempt(panel.Interrupt);
        if (!isFailure) Attempt(End);
        isOver = true;
    }

    private int CountSince(Moment start) => interruptions.Count(moment => moment.Real >= start.Real);

    private void Tell(JsonObject record, int count)
    {
        if (count > 0) record["Interruptions"] = count;
        if (isUnfinished && !isOver) record["IsInterrupted"] = true;
    }

    /// <summary>Whatever goes wrong with an unfinished stage is no reason for anything else to fail.</summary>
    private static void Attempt(Action write)
    {
        try
        {
            write();
        }
        catch (Exception failure)
        {
            Log.Error("The results of an interrupted stage can't be kept.", failure);
        }
    }
}
