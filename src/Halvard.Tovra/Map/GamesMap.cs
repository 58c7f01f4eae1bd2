using System.Numerics;
using Quarl.Host;

namespace Halvard.Tovra;

/// <summary>The map: a crystal for each game, lights for those that were played, and the portal that opens after the last.</summary>
internal sealed class GamesMap : MapPage
{
    private const double FlashTime = 0.8;

    /// <summary>What the narrowest screen has room for. Everything keeps its place there, whatever shape the window has.</summary>
    private static readonly Vector2 Land = new(2048, 1536);

    private static readonly Vector2 PlatformPlace = new(0, -60);

    private readonly List<Artifact> artifacts = [];
    private string[] news = [];
    private GamePopup popup = null!;

    public new User User => base.User;

    public Platform Platform { get; private set; } = null!;

    /// <summary>How many games there are in a playthrough.</summary>
    public int Total { get; private set; }

    /// <summary>How many of them were played in this one.</summary>
    public int Played { get; private set; }

    /// <summary>Whether a game was played since the map was last seen.</summary>
    public bool HasNews => news.Length > 0;

    /// <summary>Whether the guide explains the map. Whoever changes the language meanwhile hears it from the beginning.</summary>
    public bool IsExplained { get; set; }

    /// <summary>Whether somebody looks at a game.</summary>
    public bool ShowsGame => popup.IsOpen;

    /// <summary>Lets people choose a game, as soon as the guide has told them what there is to know.</summary>
    public void ActivateGames()
    {
        foreach (var artifact in artifacts) artifact.IsActive = true;
        if (User.GamesMapDialogStage == MapStage.Playing) return;
        User.GamesMapDialogStage = MapStage.Playing;
        User.Save();
    }

    /// <summary>Lights a light for each game that was played since the map was last seen.</summary>
    public void AcknowledgeGames()
    {
        foreach (var name in news)
        {
            var light = Platform.TurnOnLight();
            var artifact = artifacts.First(artifact => artifact.GameName == name);
            artifact.Disable();
            if (!GlobalConfig.GamesStayOpen) artifact.Retire(light);
        }
        User.UnacknowledgedGames.Clear();
        User.Save();
    }

    protected override void OnCreated()
    {
        var games = GlobalConfig.ActiveGames;
        Total = games.Count;
        Played = games.Count(game => User.HavePlayedGameForThisSession(game.Name));

        // The study may have taken a game from the map since it was played.
        news = [.. User.UnacknowledgedGames.Distinct().Where(name => games.Any(game => game.Name == name))];

        Node.AddLandscape(MapPictures.MapBackground);
        var land = Node.Add("Land").At(Align.Center, default, Land);
        foreach (var game in GlobalSettings.Games.Where(games.Contains)) AddArtifact(land, game);
        Portal portal = new(GlobalSettings.EndingOf(User.TimesFinishedGame));
        portal.Taken += () => Run(Travel());
        Platform = land.Add("Platform").At(Align.Center, PlatformPlace, Platform.Size).Add(new Platform { Portal = portal });
        Platform.DrawLights(Played, Played - news.Length, Total);

        GameCounter.AddTo(Node, Played, Total);
        Node.Add(new PexaTextBubble(this, SpeechBubble.AddTo(Node)));
        popup = Node.Add("Popup").Fill().Add<GamePopup>();
    }

    private void AddArtifact(Node land, SuiteGame game)
    {
        var isNew = news.Contains(game.Name);
        var state = isNew || GlobalConfig.GamesStayOpen ? ArtifactState.Open
            : User.HavePlayedGameForThisSession(game.Name) ? ArtifactState.Cleared
            : GlobalConfig.IsGameLocked(User, game) ? ArtifactState.Locked
            : ArtifactState.Open;
        var artifact = land.Add("Artifact").At(Align.Center, game.Place, Artifact.Size).Add(new Artifact(game, state));
        artifact.Chosen += chosen => popup.Open(chosen);
        artifacts.Add(artifact);
    }

    /// <summary>Ends the playthrough, and leads through the portal.</summary>
    private IEnumerator<Wait?> Travel()
    {
        User.MarkCurrentPlaythroughAsEnded();
        User.Save();
        var flash = Node.Add("TravelFlash").Fill();
        flash.Add(new Box());
        yield return flash.Add(new Group { Opacity = 0 }).Fade(1, FlashTime);
        Panel.ShowConclusion();
    }
}
