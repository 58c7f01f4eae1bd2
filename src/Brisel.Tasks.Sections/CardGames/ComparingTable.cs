using Quarl.Host;

namespace Brisel.Tasks.Sections;

/// <summary>Two piles of cards. The card that has more is the right one.</summary>
/// <param name="cardsBehind">How many cards of each pile can be seen behind the upper one.</param>
internal sealed class ComparingTable(Node room, IReadOnlyList<Comparison> pairs, bool isPractice, int cardsBehind) : CardTable
{
    private const double MarkTime = 0.5;
    private const double FeedbackTime = 1.5;

    private static readonly Color Chosen = Color.Rgb(0xFFEB04);

    private readonly ComparisonScreen screen = new(room);

    public override int Cards => pairs.Count;

    public override IEnumerator<Wait?> Play(int card)
    {
        screen.Show(pairs[card]);
        screen.ShowBehind(Math.Min(cardsBehind, pairs.Count - card - 1));
        yield return screen.Answers.Ask(TimeLeft);
        WasRight = screen.Answers.Reaction.Response is { } side ? side == pairs[card].More : null;
    }

    public override IEnumerator<Wait?> Respond(int card)
    {
        if (isPractice && WasRight is { } isRight)
        {
            Pause = FeedbackTime;
            screen.ShowsCards = false;
            yield return screen.Face.Show(isRight, FeedbackTime);
            yield break;
        }
        if (screen.Answers.Reaction.Response is { } side) screen.Outline(Chosen, side);
        else screen.OutlineBoth(Theme.Danger);
        Pause = MarkTime;
        yield return Wait.Seconds(MarkTime);
    }
}
