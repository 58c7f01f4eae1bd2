namespace Quarl.Host;

/// <summary>Advances the running routines, each at most once in a phase.</summary>
internal sealed class RoutineRunner
{
    private readonly List<Routine> routines = [];
    private readonly List<(Routine Routine, long Frame)> failed = [];
    private readonly Queue<Routine> done = new();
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
            else if (routine.WaitsIn == phase && (phase != RoutinePhase.Frame || routine.WaitsSince < Time.Frame)) GoOn(routine);
        }
        // Who waits for another's end goes on at once, as after steps that stand in its own place.
        while (done.TryDequeue(out var other))
        {
            for (var i = 0; i < routines.Count; i++)
                if (routines[i].WaitsFor(other)) GoOn(routines[i]);
        }
        if (!ended) return;
        ended = false;
        routines.RemoveAll(routine => routine.Ended);
    }

    private void GoOn(Routine routine)
    {
        Advance(routine);
        if (routine.Ended) done.Enqueue(routine);
    }

    private void Advance(Routine routine)
    {
        if (routine.Advance()) return;
        ended = true;
        if (routine.Failure is not null) failed.Add((routine, Time.Frame));
    }

    /// <summary>Logs the failures that nobody has taken on by the end of the next frame: all who wait have looked by then.</summary>
    public void ReportFailures()
    {
        if (failed.Count == 0) return;
        failed.RemoveAll(failure =>
        {
            if (failure.Frame == Time.Frame) return false;
            failure.Routine.ReportFailure();
            return true;
        });
    }
}
