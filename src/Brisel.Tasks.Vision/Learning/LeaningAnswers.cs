using System.Numerics;
using Quarl.Host;

namespace Brisel.Tasks.Vision;

/// <summary>The two answers of the tasks that ask which way a patch leaned.</summary>
internal static class LeaningAnswers
{
    private const double LeaningLeft = 0.25;

    /// <summary>Their pictures lean to both sides of what the stimuli do. "Left" is always the counterclockwise answer.</summary>
    public static void AddLeaningAnswers(this PLScreen screen, IOrientations stimuli)
    {
        var centre = stimuli.GetLastingCenter();
        screen.AddAnswers(
            Create(0, -Vector2.UnitX, "Left", centre + LeaningLeft, Key.Left, Key.A),
            Create(1, Vector2.UnitX, "Right", centre - LeaningLeft, Key.Right, Key.D));
    }

    /// <summary>Shows a patch as large as its node and at full contrast, with the stripes that it had.</summary>
    public static void ShowSolution(this Node place, GaborFeatures features) => AddGabor(place, features with { Contrast = 1, Dither = 1 });

    private static PLAnswer Create(int answer, Vector2 side, string text, double orientation, params Key[] keys) => new(
        answer, side, text, place => AddGabor(place, new(1, orientation, 0, 5)),
        place =>
        {
            var line = place.Add("Line").At(Align.Center, default, new(12, place.Height));
            line.Rotation = (float)orientation * 180;
            line.Add(new Box { Tint = Theme.Text, Corner = 6, CatchesPointer = false });
        },
        keys);

    private static void AddGabor(Node place, GaborFeatures features)
    {
        var gabor = new Gabor(place);
        // The ends of a patch are too faint to be seen.
        gabor.Node.At(Align.Center, default, place.Size * 1.4f);
        gabor.Show(features);
    }
}
