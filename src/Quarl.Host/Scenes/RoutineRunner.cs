namespace Quarl.Host;

/// <summary>Advances the running routines, each at most once in a phase.</summary>
internal sealed class RoutineRunner
{
    private readonly List<Routine> routines = [];
    private readonly List<Routine> failed = [];
    private bool ended;

    public void Start(Routine routine)
    {
        Advance(routine);
        if (!routine.Ended) routines.Add(routine);
    }

    public void Run(RoutinePhase phase)
    {
        // Routines that begin meanwhile join in the next phase.
        var count = routines.Count;
        for (var i = 0; i < count; i++)
        {
            var routine = routines[i];
            if (routine.Ended) ended = true;
            else if (routine.WaitsIn == phase && (phase != RoutinePhase.Frame || routine.WaitsSince < Time.Frame)) Advance(routine);
        }
        if (!ended) return;
        ended = false;
        routines.RemoveAll(routine => routine.Ended);
    }

    private void Advance(Routine routine)
    {
        if (routine.Advance()) return;
        ended = true;
        // Whoever waits for the routine may start waiting later in this frame, so its failure is told at the frame's end.
        if (routine.Failure is not null) failed.Add(routine);
    }

    /// <summary>Logs the failures that nobody has taken on by the end of the next frame.</summary>
    public void ReportFailures()
    {
        if (failed.Count == 0) return;
        failed.RemoveAll(routine =>
        {
            if (routine.WaitsSince + 2 > Time.Frame) return false;
            routine.ReportFailure();
            return true;
        });
    }
}
