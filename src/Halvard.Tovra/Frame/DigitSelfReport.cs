/*
 * Offers a row of hand pictures, one for each possible answer, and passes the chosen finger's name
 * to the caller, who must store it and lead on.
 */
using Brisel.Shell;
using Quarl.Host;

namespace Halvard.Tovra;

/// <summary>Lets somebody say with which finger they have played.</summary>
internal static class DigitSelfReport
{
    /// <summary>
    /// Text is a key for Say; Finger goes untranslated into the session's FingerUsed.
    /// </summary>
    private static readonly (string Text, VectorPicture Picture, string Finger)[] Answers =
        [("Games_IndexFinger", Drawings.Hand, "index"), ("Games_Thumb", Pictures.Thumb, "thumb")];

    public static void AddTo(Node page, Action<string> answered)
    {
        var row = page.Row("Fingers", 2 * Theme.Gap, Margins.Sides(0, Theme.Edge), alignment: Align.Center);
        foreach (var (text, picture, finger) in Answers) row.AddHand(GameTexts.Say(text), picture, WritingHand.IsLeft, () => answered(finger));
    }
}
