using System.Numerics;
using Brisel.Shell;
using Quarl.Host;

namespace Brisel.Tasks.Cognitive;

/// <summary>A row on a page of instructions that shows what to tap. The arrow at its end leads on.</summary>
internal sealed class D2Sample
{
    private const float Height = 540;
    private const float HandSize = 150;

    private readonly D2Stimulus[] stimuli;
    private readonly CancellationRow row;
    private readonly Node area;

    public D2Sample(Node page, string signs)
    {
        stimuli = [.. signs.Select(D2Stimulus.Of)];
        area = page.Miniature("Sample", new(Theme.PageWidth - 2 * Theme.Edge, Height));
        row = new(area, Height, Array.ConvertAll(stimuli, stimulus => stimulus.AddTo));
    }

    /// <summary>Marks all targets at once.</summary>
    public void ShowAll()
    {
        for (var place = 0; place < stimuli.Length; place++) ShowWhetherToTap(place);
    }

    /// <summary>Lets a hand go along the row and tap the targets.</summary>
    /// <param name="steps">How many seconds it takes to each place.</param>
    public IEnumerator<Wait?> Play(double[] steps)
    {
        var hand = area.Image(Drawings.Hand, "Hand");
        hand.CatchesPointer = false;
        hand.Node.At(Align.MiddleLeft, new(-HandSize, -HandSize), new(HandSize));
        for (var place = 0; place < stimuli.Length; place++)
        {
            var target = area.FromWorld(row.NodeOf(place).WorldPosition);
            yield return hand.Move(target - area.Size * (Align.MiddleLeft - area.Pivot) - new Vector2(0, HandSize * 0.6f), steps[place]);
            ShowWhetherToTap(place);
        }
        hand.Node.Destroy();
    }

    /// <summary>Waits for the arrow.</summary>
    public IEnumerator<Wait?> AskForArrow(Action goOn)
    {
        row.NextPressed += goOn;
        yield return row.Ask();
    }

    private void ShowWhetherToTap(int place)
    {
        if (!stimuli[place].IsTarget) return;
        row.ShowFace(place, isHappy: true);
        // Beside the marks of a letter, one more could be mistaken for a part of it.
        if (!stimuli[place].IsLetter) row.Check(place);
    }
}
