/*
 * Leads through up to three slides on one card: average stars, scores and endings. `FindSlides`
 * picks them by the study's settings and gives each a method that fills it; `Show` builds one at a
 * time and waits for its button. Scores come from the user's record, while games come from
 * `GlobalConfig.ActiveGames`.
 */
using Quarl.Host;
using static Halvard.Tovra.GameTexts;

namespace Halvard.Tovra;

/// <summary>What somebody has reached, on slides that follow each other.</summary>
internal sealed class ConclusionSlides(User user)
{
    /// <summary>
    /// Headings and scores share this width, which keeps them in columns whatever the length of the
    /// text.
    /// </summary>
    private const float ScoreWidth = 230;
    private const int EndingsInRow = 2;

    private readonly record struct Slide(string Title, string Description, Action<Node> AddContent);

    /// <summary>Shows them on a card. Whoever has seen the last one is done.</summary>
    public IEnumerator<Wait?> Show(Node card)
    {
        // Never empty, since the endings are always shown; so there is always a last slide to
        // carry the closing button.
        var slides = FindSlides().ToArray();
        foreach (var (number, slide) in slides.Index())
        {
            card.DestroyChildren();
            var page = card.Column(slide.Title, Theme.Gap, Margins.All(Theme.Edge), Align.UpperCenter).Fill().Stretched();
            page.Text(Say(slide.Title), Theme.TitleSize, bold: true, alignment: Align.Center);
            page.Text(Say(slide.Description), Theme.ReadingSize, alignment: Align.Center);
            slide.AddContent(page.Column("Content", Theme.Gap, alignment: Align.Center).Flexible().Stretched());
            // Declared inside the loop, so each slide waits for a press of its own button.
            var done = false;
            var isLast = number == slides.Length - 1;
            page.Row("Bottom", alignment: Align.Center)
                .Button(Say(isLast ? "Conclusion_Done" : "Games_Next"), () => done = true, ButtonStyle.Primary).Large();
            yield return Wait.Until(() => done);
        }
    }

    /// <summary>Those on which there is something to see.</summary>
    private IEnumerable<Slide> FindSlides()
    {
        if (GlobalConfig.ShowStars) yield return new("Conclusion_Scores", "Conclusion_ScoresDescription", AddSectionScores);
        if (GlobalConfig.ShowScore) yield return new("Conclusion_HighScores", "Conclusion_HighScoresDescription", AddHighScores);
        yield return new("Conclusion_Endings", "Conclusion_EndingsDescription", AddEndings);
    }

    private void AddSectionScores(Node content)
    {
        // Games without a score give null, which `OfType` drops: they don't lower the average,
        // though they appear below with no star lit.
        int[] stars = [.. GlobalConfig.ActiveGames.Select(FindStars).OfType<int>()];
        // `Average` throws on an empty list, hence the 0. Halves go to the even number: 3 and 4
        // stars give 3.5 and so 4, but 4 and 5 give 4.5 and also 4.
        StarsRow.AddTo(content, stars.Length == 0 ? 0 : (int)Math.Round(stars.Average(), MidpointRounding.ToEven));
        var games = content.Row("Games", Theme.Gap, alignment: Align.Center);
        foreach (var game in GlobalConfig.ActiveGames)
        {
            var place = games.Column(game.Name, Theme.SmallGap, alignment: Align.Center).Flexible();
            place.Image(MapPictures.Icon(game.Name), "GameIcon").Node.Sized(230, 230);
            place.Text(Say(game.Title.NameKey), bold: true, alignment: Align.Center);
            StarsRow.AddSmallTo(place, FindStars(game) ?? 0);
        }
    }

    private void AddHighScores(Node content)
    {
        var fromRight = GameLanguage.Current.IsRightToLeft;
        var heading = content.Row("Heading", Theme.Gap, Margins.Sides(Theme.Gap, 0), fromRight ? Align.MiddleLeft : Align.MiddleRight);
        AddScore(heading, Say("Conclusion_CurrentScore"), Theme.SmallSize);
        AddScore(heading, Say("Conclusion_HighScore"), Theme.SmallSize);
        if (fromRight) Mirror(heading);
        foreach (var game in GlobalConfig.ActiveGames)
        {
            var row = content.Row(game.Name, Theme.Gap, Margins.Sides(Theme.Gap, Theme.SmallGap));
            row.Add(new Box { Tint = Theme.Sunken, Corner = Theme.Corner });
            row.Image(MapPictures.Icon(game.Name), "GameIcon").Node.Sized(150, 150);
            row.Text(Say(game.Title.NameKey), bold: true).Node.Flexible();
            if (GlobalConfig.ShowStars) StarsRow.AddSmallTo(row, FindStars(game) ?? 0);
            var score = user.FindGameScore(game.Name);
            // Without a record the score is null, which fails the comparison with zero, so the
            // field stays empty but keeps its width.
            AddScore(row, WriteReached(score?.Score), Theme.SmallestReadingSize);
            AddScore(row, WriteReached(score?.HighScore), Theme.SmallestReadingSize, bold: true);
            if (fromRight) Mirror(row);
        }
    }

    /// <summary>Below zero nobody has reached anything yet.</summary>
    private static string WriteReached(double? score) => score >= 0 ? Write(score.Value) : "";

    private static void Mirror(Node row)
    {
        // Putting each child first in turn reverses the row: icon, name, score becomes score,
        // name, icon. So this has to come after the last child was added.
        foreach (var child in row.Children) child.Order = 0;
    }

    private static void AddScore(Node row, string text, float size, bool bold = false) =>
        row.Text(text, size, bold, Align.MiddleRight).Node.Sized(width: ScoreWidth);

    private void AddEndings(Node content)
    {
        // Numbered before they are split into rows, so the number counts through all endings.
        foreach (var part in GlobalSettings.Endings.Index().Chunk(EndingsInRow))
        {
            var row = content.Row("Endings", Theme.Gap).Flexible().Stretched();
            foreach (var (number, ending) in part)
            {
                var portrait = row.Add($"Portrait{ending}").Flexible();
                portrait.Add<Clip>();
                // After two finished playthroughs, endings 0 and 1 show their landscapes and the
                // rest the unknown picture.
                portrait.AddLandscape(number < user.TimesFinishedGame ? MapPictures.Landscape(ending) : MapPictures.Unknown);
            }
        }
    }

    /// <summary>What the latest score of a game is worth, by the game's own rules.</summary>
    private int? FindStars(SuiteGame game) =>
        user.FindGameScore(game.Name) is { } score ? Stars.For((int)score.Score, game.Title) : null;
}
