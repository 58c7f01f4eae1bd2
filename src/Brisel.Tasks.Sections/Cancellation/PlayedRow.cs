using Brisel.Tasks.Cognitive;
using Quarl.Utility;

namespace Brisel.Tasks.Sections;

/// <summary>A row of pets, and what was tapped there.</summary>
/// <param name="number">Counts the section's rows from 0.</param>
internal sealed class PlayedRow(int number, Pets pets, bool[] targets)
{
    private readonly int[] animals = pets.Fill(targets);
    private readonly List<Action> actions = [];

    public enum ActionCode { ButtonPress = 1, NextPress = 8, TimeOut = 9 }

    /// <param name="Place">-1 where no pet was tapped.</param>
    /// <param name="Passed">How many places it lies from the last tap.</param>
    /// <param name="Age">Milliseconds since the row was shown.</param>
    /// <param name="Pause">Milliseconds since the action before, or since the row was shown.</param>
    public sealed record Action(PlayedRow Row, ActionCode Code, int Place, int Passed, double Age, double Pause)
    {
        public Moment Time => Row.ShownTime + Age;
    }

    public int Number => number;

    public Pets Pets => pets;

    public IReadOnlyList<int> Animals => animals;

    public IReadOnlyList<bool> Targets => targets;

    public IReadOnlyList<Action> Actions => actions;

    public int[] Taps => [.. actions.Where(action => action.Code == ActionCode.ButtonPress).Select(action => action.Place)];

    public int LastTapped => Taps is [.., var last] ? last : -1;

    public CancellationScore Score => CancellationScore.OfRow(targets, Taps);

    /// <summary>When the pause before the row began, in milliseconds since 1970.</summary>
    public Moment StartTime { get; } = Epoch.Time;

    /// <summary>When the display showed the row.</summary>
    public Moment ShownTime { get; set; }

    public Moment EndTime => actions[^1].Time;

    public bool TimedOut => actions[^1].Code == ActionCode.TimeOut;

    /// <summary>Takes a tap, if it lies to the right of the last one.</summary>
    public bool Tap(int place, double age)
    {
        if (place <= LastTapped) return false;
        Add(ActionCode.ButtonPress, place, place - Math.Max(LastTapped, 0), age);
        return true;
    }

    public void Leave(double age) => Add(ActionCode.NextPress, -1, animals.Length - Math.Max(LastTapped, 0), age);

    public void RunOut(double age) => Add(ActionCode.TimeOut, -1, 0, age);

    private void Add(ActionCode code, int place, int passed, double age) =>
        actions.Add(new(this, code, place, passed, age, age - (actions is [.., var last] ? last.Age : 0)));
}
