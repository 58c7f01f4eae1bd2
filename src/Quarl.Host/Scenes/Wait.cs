namespace Quarl.Host;

/// <summary>
/// What a step of a routine waits for before the next. A plain <c>yield return null</c> waits for the next frame; tasks
/// and other routines can be yielded as they are.
/// </summary>
public abstract class Wait
{
    public static readonly Wait NextFrame = new Moment(RoutinePhase.Frame);

    /// <summary>Goes on when the current frame has been drawn.</summary>
    public static readonly Wait EndOfFrame = new Moment(RoutinePhase.EndOfFrame);

    public static readonly Wait FixedStep = new Moment(RoutinePhase.FixedStep);

    /// <summary>Goes on in the later frame that is nearest to this much scaled time away.</summary>
    public static Wait Seconds(double seconds)
    {
        var end = Time.Now + seconds;
        return new Condition(() => Time.Now >= end - Time.Delta / 2);
    }

    /// <summary>
    /// Leaves what has just been put on the screen there for this long: for the nearest number of refreshes, counted from the
    /// one that shows it first. See <see cref="Onset"/>.
    /// </summary>
    public static Wait Shown(double seconds)
    {
        return For(Steps());

        IEnumerator<Wait?> Steps()
        {
            var onset = new Onset();
            yield return onset;
            yield return onset.After(seconds);
        }
    }

    /// <summary>Goes on after so many seconds of real time, which no scale touches.</summary>
    public static Wait RealSeconds(double seconds)
    {
        var end = Time.Real + seconds;
        return new Condition(() => Time.Real >= end);
    }

    /// <summary>Goes on in the first later frame in which the condition holds.</summary>
    public static Wait Until(Func<bool> condition) => new Condition(condition);

    /// <summary>Runs other steps to their end first, as if they stood in place of this line.</summary>
    public static Wait For(IEnumerator<Wait?> steps) => new Nested(steps);

    /// <summary>Goes on when the task has ended; its failure becomes the routine's.</summary>
    public static Wait For(Task task) => new TaskEnd(task);

    /// <summary>Ends the routine and leaves a value for whoever waits for it.</summary>
    public static Wait Return(object? value) => new ReturnValue(value);

    public static implicit operator Wait(Task task) => For(task);

    internal virtual RoutinePhase Phase => RoutinePhase.Frame;

    /// <summary>Whether the wait is over. Throws what the awaited thing failed with.</summary>
    internal abstract bool IsOver();

    private sealed class Moment(RoutinePhase phase) : Wait
    {
        internal override RoutinePhase Phase => phase;

        internal override bool IsOver() => true;
    }

    private sealed class Condition(Func<bool> condition) : Wait
    {
        internal override bool IsOver() => condition();
    }

    private sealed class TaskEnd(Task task) : Wait
    {
        internal override bool IsOver()
        {
            if (!task.IsCompleted) return false;
            task.GetAwaiter().GetResult();
            return true;
        }
    }

    internal sealed class Nested(IEnumerator<Wait?> steps) : Wait
    {
        public IEnumerator<Wait?> Steps => steps;

        internal override bool IsOver() => true;
    }

    internal sealed class ReturnValue(object? value) : Wait
    {
        public object? Value => value;

        internal override bool IsOver() => true;
    }
}

internal enum RoutinePhase { Frame, FixedStep, EndOfFrame }
