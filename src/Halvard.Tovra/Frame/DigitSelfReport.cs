using Quarl.Host;

namespace Halvard.Tovra;

/// <summary>Lets somebody say with which finger they have played.</summary>
internal static class DigitSelfReport
{
    private static readonly (string Text, string Finger)[] Answers = [("Games_IndexFinger", "index"), ("Games_Thumb", "thumb")];

    public static void AddTo(Node page, Action<string> answered)
    {
        var row = page.Row("Fingers", 2 * Theme.Gap, Margins.Sides(0, Theme.Edge), alignment: Align.Center);
        foreach (var (text, finger) in Answers) row.Button(GameTexts.Say(text), () => answered(finger)).Large();
    }
}
