using System.Text.Json.Nodes;
using Brisel.Shell;
using Quarl.Data;
using Quarl.Host;
using static Halvard.Tovra.GameTexts;

namespace Halvard.Tovra;

/// <summary>The window of the map. It shows people the page that is due: questions about themselves, a welcome, or the map.</summary>
public sealed class GamesPanel : ModePanel
{
    public const string Window = "GamesMap";

    /// <summary>Whoever comes back to the app so long after the map was opened begins with the page that is due.</summary>
    private static readonly TimeSpan LongAbsence = TimeSpan.FromHours(3);

    private static readonly string[] LanguageNames = [.. GameLanguage.All.Select(language => language.OwnName)];

    private DateTimeOffset shownSince;
    private bool isOpen;

    /// <summary>The door to the map on the first screen.</summary>
    public static Activity Activity { get; } = new("Games", () => "A map with games to play again and again. It remembers how far you have come.", Enter)
    {
        IsOffered = () => GlobalConfig.IsOn,
        Words = () => SayNameWords(),
    };

    /// <summary>Who takes part, since the window was last shown. Whoever changes it saves it.</summary>
    internal User User { get; private set; } = null!;

    /// <summary>The window has opened, or a game from it is over.</summary>
    public override void FocusAcquired()
    {
        shownSince = Time.UtcNow;
        User = User.Load();
        PlayerData.TakePart();
        if (isOpen) GoOn();
        else if (Account.IsUsed) Show(new PreLoadUser());
        else Open(null);
    }

    /// <summary>Opens the map, now that it is known what somebody has done on other devices.</summary>
    /// <param name="record">What a study's database has told of them; null where it knows nothing.</param>
    internal void Open(JsonObject? record)
    {
        if (record is not null)
        {
            ParticipantRecord.MergeInto(User, record);
            User.Save(isNew: false);
        }
        CloseForgottenSession();
        Account.Send();
        OpenUnread();
    }

    /// <summary>Opens the map with what this device knows. Nobody can tell then whether a playthrough was forgotten, or went on elsewhere.</summary>
    internal void OpenUnread()
    {
        isOpen = true;
        GoOn();
    }

    /// <summary>Shows the page that is due now.</summary>
    internal void GoOn() => Show(
        !User.IsComplete ? new Introduction()
        : User.GamesMapDialogStage == MapStage.Ended ? new WelcomeBack()
        : new GamesMap());

    /// <summary>Shows where the portal has led.</summary>
    internal void ShowConclusion() => Show(new Conclusion());

    internal static void Leave() => MenuManager.PopWindowState();

    protected override void OnFocusChanged(bool focused)
    {
        if (!focused || Time.UtcNow - shownSince <= LongAbsence) return;
        isOpen = false;
        FocusAcquired();
    }

    /// <param name="chosen">What somebody has chosen on the page. It is theirs once they have given their name there.</param>
    private static NameWords SayNameWords(GameLanguage? chosen = null)
    {
        // Who took part before may speak another language than the next.
        var language = chosen ?? (PlayerData.IsLoggedIn ? GlobalConfig.Language : GameLanguage.Current);
        return new()
        {
            Title = Say("Name_Title"),
            Back = Say("Name_Back"),
            Field = Say("Name_Field"),
            Continue = Say("Games_Continue"),
            Welcome = Say("Name_Welcome"),
            OrPress = Say("Name_OrPress"),
            Letters = Say("Name_Letters"),
            TooLong = Say("Name_TooLong"),
            Taken = Say("Name_Taken"),
            Known = Say("Name_Known"),
            Lost = Say("Name_Lost"),
            Spelled = name => Say("Name_Spelled", new { Name = name }),
            Damaged = Say("Name_Damaged"),
            DamagedHelp = name => Say("Name_DamagedHelp", new { Name = name }),
            BeginAnew = Say("Name_BeginAnew"),
            UseAnother = Say("Name_UseAnother"),
            FullDisk = Say("Name_FullDisk"),
            FullDiskHelp = Say("Name_FullDiskHelp"),
            Matches = Say("Name_Matches"),
            New = Say("Name_New"),
            Same = name => Say("Name_Same", new { Name = name }),
            Yes = Say("Name_Yes"),
            Another = Say("Name_Another"),
            Languages = LanguageNames,
            Language = GameLanguage.All.IndexOf(language),
            In = other => SayNameWords(GameLanguage.All[other]),
            Given = () =>
            {
                if (chosen is not null) GameLanguage.Choose(chosen);
            },
        };

        string Say(string key, object? values = null) => GameTexts.Say(language, key, values);
    }

    private static void Enter()
    {
        MenuManager.PushCurrentWindowState();
        MenuManager.Show(Window);
    }

    internal void Show(MapPage page)
    {
        page.Panel = this;
        Node.DestroyChildren();
        Node.Add(page.GetType().Name).Fill().Add(page);
        var corner = Node.Row("Corner", padding: Margins.All(Theme.Edge), alignment: Align.UpperRight).Fill();
        if (page is not (Conclusion or PreLoadUser))
        {
            corner.DropDown(LanguageNames, GameLanguage.All.IndexOf(GameLanguage.Current), language =>
            {
                GameLanguage.Choose(GameLanguage.All[language]);
                if (page is GamesMap map) Show(new GamesMap { IsExplained = map.IsExplained });
                else FocusAcquired();
            }).Node.Sized(width: 420);
        }
        corner.Button(Say("Games_Quit"), Leave);
    }

    /// <summary>Whoever has left a playthrough for too long begins a new one.</summary>
    private void CloseForgottenSession()
    {
        var last = User.UpdatedAt == 0 ? User.CreatedAt : User.UpdatedAt;
        if (last == 0 || User.GamesMapDialogStage == MapStage.Ended) return;
        var days = (Time.UtcNow.ToUnixTimeSeconds() - last) / TimeSpan.SecondsPerDay;
        if (days < GlobalConfig.DaysBeforeClosingSession) return;
        User.ResetSessionByInactivity();
        User.Save(isNew: false);
    }
}
