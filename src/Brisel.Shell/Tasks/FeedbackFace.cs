/*
 * Keeps one image, hidden from the start, that is visible only while the steps of Show run.
 */
using Quarl.Host;

namespace Brisel.Shell;

/// <summary>Says after a practice trial, in every language, whether the answer was right.</summary>
public sealed class FeedbackFace
{
    private readonly VectorImage face;

    public FeedbackFace(Node parent)
    {
        face = parent.Image(Drawings.HappyFace, "Feedback");
        face.Node.Size = new(400);
        face.Node.Active = false;
    }

    public Wait Show(bool isCorrect, double seconds)
    {
        return Wait.For(Steps());

        IEnumerator<Wait?> Steps()
        {
            // Set while the image is still hidden, so the face of the trial before doesn't flash
            // up.
            face.Picture = isCorrect ? Drawings.HappyFace : Drawings.SadFace;
            face.Node.Active = true;
            try
            {
                yield return Wait.Shown(seconds);
            }
            finally
            {
                // Also runs when the steps are disposed early, so the face doesn't stay.
                face.Node.Active = false;
            }
        }
    }
}
