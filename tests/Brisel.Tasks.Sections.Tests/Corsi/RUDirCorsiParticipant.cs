using Brisel.Tasks.Cognitive.Tests;
using Quarl.Host;

namespace Brisel.Tasks.Sections.Tests;

/// <summary>Somebody who does the Corsi task in sections. They know where the callers live, and send one in four to the wrong planet.</summary>
public sealed class RUDirCorsiParticipant(HeadlessHost host, string window = "RUDirCorsiTask") : SequenceParticipant(host, window)
{
    /// <summary>The questions that were answered: who called, what was pressed, and whether it was right.</summary>
    public List<(bool IsAlien, string Pressed, bool IsRight)> Signals { get; } = [];

    /// <summary>How long a question takes, in seconds.</summary>
    public double SignalTime { get; set; } = 0.6;

    protected override void DoOther(Node task)
    {
        if (task.Find("Signal") is not { } signal) return;
        var isAlien = signal.Find("Astronaut") is null;
        var isLeft = signal.Find("Answers/Left")!.GetAll<VectorImage>().Single().Picture == (isAlien ? Pictures.AlienPlanet : Pictures.Earth);
        var isRight = Signals.Count % 4 < 3;
        var pressed = isLeft == isRight ? "Left" : "Right";
        Signals.Add((isAlien, pressed, isRight));
        Host.PressAfter(SignalTime, pressed);
        Host.RunUntil(() => task.Find("Signal") != signal);
    }
}
