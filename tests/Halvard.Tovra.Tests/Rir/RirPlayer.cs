using Quarl.Host;

namespace Halvard.Tovra.Tests;

/// <summary>Somebody who presses when the rocket rises.</summary>
public sealed class RirPlayer(HeadlessHost host, bool byTouch) : GamePlayer(host, "UFOTask", byTouch)
{
    /// <param name="Seconds">Null if nothing was pressed.</param>
    public readonly record struct Memory(int Section, bool Rises, double? Seconds);

    public List<Memory> Diary { get; } = [];

    /// <summary>Says after how many seconds to press, by section and by whether the rocket rises; null doesn't press.</summary>
    public Func<int, bool, double?> Think { get; set; } = (_, rises) => rises ? 0.35 : null;

    protected override void Act(Node task)
    {
        if (task.Find("Symbol") is not { } rocket) return;
        var rises = rocket.Rotation == 0;
        var seconds = Think(Section, rises);
        Diary.Add(new(Section, rises, seconds));
        if (seconds is { } time) PressAfter(time, "Rises", Key.J);
        Host.RunUntil(() => task.Find("Symbol") is null);
    }
}
