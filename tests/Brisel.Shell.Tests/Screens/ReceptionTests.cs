using Quarl.Data;
using Quarl.Host;

namespace Brisel.Shell.Tests;

/// <summary>Who sits at the first screen, and what they are asked, without the screen.</summary>
public sealed class ReceptionTests : IDisposable
{
    private readonly HeadlessHost host = new();
    private readonly Reception reception = new();
    private Activity? wanted;

    public void Dispose() => host.Dispose();

    /// <summary>
    /// Names are people who say theirs: Ada has two batteries to choose from, Eva has a study besides, and Pia has a battery of her own.
    /// Whoever "starts" presses the button of what is shown.
    /// </summary>
    [Theory]
    [InlineData("open", "starts", "AskName Numbers")]
    [InlineData("open", "starts, Ada", "Begin Numbers")]
    [InlineData("open", "Ada, starts", "Begin Numbers")]
    [InlineData("open", "Ada, visits the settings, starts", "Begin Numbers")]
    // Whoever has begun something is asked whether it was them, wherever the name was typed.
    [InlineData("open", "Ada, plays, starts", "AskWhetherAgain Numbers")]
    [InlineData("open", "Ada, plays, waits, starts", "AskWhetherAgain Numbers")]
    [InlineData("open", "Ada, plays, Eva, picks Numbers, starts", "Begin Numbers")]
    [InlineData("open", "Ada, plays, Eva, Ada, starts", "AskWhetherAgain Numbers")]
    [InlineData("locked", "Ada, plays, starts, Ada", "AskWhetherAgain Numbers")]
    // People at home play several in a row. After a pause it may be somebody else.
    [InlineData("open", "Ada, plays, picks Words, starts", "Begin Words")]
    [InlineData("open", "Ada, plays, picks Words, waits, starts", "AskWhetherSame Words")]
    [InlineData("open", "Ada, plays, waits, picks Words, starts", "AskWhetherSame Words")]
    [InlineData("open", "Ada, plays, picks Words, sleeps, starts", "AskWhetherSame Words")]
    [InlineData("open", "Ada, plays slowly, picks Words, starts", "AskWhetherSame Words")]
    [InlineData("open", "Ada, waits, Ada, starts", "Begin Numbers")]
    [InlineData("open", "Ada, waits, plays, picks Words, starts", "Begin Words")]
    [InlineData("new", "Ada, plays, waits, picks Words, starts", "AskWhetherSame Words")]
    // On a locked device one participant follows another.
    [InlineData("locked", "Ada, starts", "Begin Numbers")]
    [InlineData("locked", "Ada, plays, picks Words, starts", "AskName Words")]
    [InlineData("locked", "Ada, plays, picks Words, starts, Ada", "Begin Words")]
    [InlineData("locked", "Ada, reads, reads, starts", "Begin Numbers")]
    [InlineData("locked", "Ada, waits, starts", "AskName Numbers")]
    [InlineData("locked", "Ada, sleeps, starts", "AskName Numbers")]
    // Whoever goes on with another's study takes a session away from them, wherever the number was typed.
    [InlineData("open", "starts, Eva", "Begin Study")]
    [InlineData("open", "Eva, starts", "Begin Study")]
    [InlineData("open", "Eva, leaves, starts", "AskWhetherSame Study")]
    [InlineData("open", "Eva, plays, Ada, Eva, starts", "AskWhetherSame Study")]
    [InlineData("open", "Eva, plays, starts", "AskWhetherSame Study")]
    [InlineData("open", "Eva, plays, waits, starts", "AskWhetherSame Study")]
    [InlineData("locked", "Eva, plays, starts", "AskName Study")]
    [InlineData("locked", "Eva, plays, starts, Eva", "AskWhetherSame Study")]
    // Whoever is signed in on another screen is mostly enrolled there, and somebody else sits down.
    [InlineData("locked", "enrols Eva, starts", "AskWhetherSame Study")]
    [InlineData("locked", "enrols Ada, visits the settings, starts", "AskWhetherSame Numbers")]
    [InlineData("locked", "enrols Ada, picks Words, starts", "AskWhetherSame Words")]
    [InlineData("locked", "Ada, plays, enrols Eva, starts", "AskWhetherSame Study")]
    [InlineData("locked", "enrols Eva Ada, starts, Eva", "Begin Study")]
    [InlineData("locked", "enrols Eva, Ada, starts", "Begin Numbers")]
    [InlineData("locked", "Ada, visits the settings, starts", "Begin Numbers")]
    [InlineData("locked", "Ada, gets a study, starts", "AskWhetherSame Study")]
    // Whoever looks after an open device may do that for themselves, but not for several people.
    [InlineData("open", "enrols Eva, starts", "Begin Study")]
    [InlineData("open", "Ada, gets a study, starts", "Begin Study")]
    [InlineData("open", "enrols Ada Eva, starts", "AskWhetherSame Study")]
    [InlineData("open", "Ada, enrols Eva, starts", "AskWhetherSame Study")]
    [InlineData("open", "enrols Ada Eva, Ada, starts", "Begin Numbers")]
    // The next one may find another screen, and look around there.
    [InlineData("locked", "Ada, leaves the settings open, starts", "AskWhetherSame Numbers")]
    [InlineData("open", "Ada, leaves the settings open, starts", "AskWhetherSame Numbers")]
    [InlineData("open", "Ada, leaves the settings open, Ada, starts", "Begin Numbers")]
    // A study comes first, but not before what its participant has pressed.
    [InlineData("open", "picks Words, Eva, starts", "Begin Words")]
    [InlineData("open", "picks Words, starts, Eva", "Begin Words")]
    [InlineData("open", "Ada, picks Words, Eva, starts", "Begin Study")]
    [InlineData("locked", "Ada, plays, picks Words, starts, Eva", "Begin Words")]
    [InlineData("locked", "Ada, plays, starts, Eva", "Begin Study")]
    [InlineData("locked", "picks Words, waits, starts, Eva", "Begin Study")]
    // Not everybody has what was pressed before they came.
    [InlineData("open", "starts, Pia", "TellMissing Tones")]
    [InlineData("open", "Pia, starts", "Begin Tones")]
    public void What_comes_next_goes_by_who_was_here_and_what_they_did(string device, string happened, string next)
    {
        Administrator.LogIn();
        if (device == "open") Administrator.Unlock();
        if (device == "locked")
        {
            Administrator.SetPassword("secret");
            Administrator.Lock();
        }
        reception.Open();
        reception.Look(FindActivities());

        NextStep? step = null;
        foreach (var deed in happened.Split(", ")) step = Do(deed) ?? step;
        Assert.Equal(next, $"{step} {reception.Chosen!.Name}");
    }

    /// <summary>The administrator opens the settings of a locked device, and returns from there, or somebody else does.</summary>
    [Theory]
    [InlineData("Ada, opens, works, works, returns", true)]
    [InlineData("Ada, opens, rests, returns", false)]
    // Whoever comes next presses more than the button that leads back.
    [InlineData("Ada, opens, rests, works, returns", false)]
    [InlineData("Ada, opens, sleeps, works, returns", false)]
    // A pause on the first screen was over before.
    [InlineData("waits, Ada, opens, works, returns", true)]
    public void What_is_left_open_closes_after_a_pause_anywhere_and_participants_stay_signed_in(string happened, bool isOpen)
    {
        Administrator.LogIn();
        Administrator.SetPassword("secret");
        Administrator.Lock();
        Press();
        foreach (var deed in happened.Split(", ")) Do(deed);
        Assert.Equal((isOpen, "Ada"), (Administrator.HasAccess, PlayerData.UserName));
    }

    private NextStep? Do(string deed)
    {
        switch (deed.Split(' '))
        {
            case ["picks", var name]:
                Press();
                reception.Pick(FindActivities().First(activity => activity.Name == name));
                return null;
            case ["starts"]:
                Press();
                return reception.Start(wanted = reception.Chosen!);
            // Somebody plays, and the last button is pressed at once, or long after.
            case ["plays", ..] words:
                reception.Begin();
                Press();
                host.Sleep(words.Length == 1 ? 30 : 301);
                return Return();
            case ["enrols", .. var names]:
                Press();
                Reception.Leave();
                foreach (var name in names) SignIn(name);
                return Return();
            case ["gets", ..]:
                Press();
                Reception.Leave();
                PlayerData.SetString(ProtocolManager.ProtocolKey, "Weeks");
                return Return();
            case ["leaves", "the", ..]:
                Press();
                Reception.Leave();
                host.StandStill(301);
                Press();
                host.Sleep(30);
                return Return();
            case ["leaves"]:
                PlayerData.TakePart();
                return null;
            case ["visits", ..]:
                Press();
                reception.Open();
                return null;
            case ["opens"]:
                Press();
                Reception.Leave();
                Administrator.LogIn("secret");
                return null;
            case ["works"]:
                host.Sleep(200);
                Press();
                return null;
            case ["rests"]:
                host.StandStill(301);
                return null;
            case ["returns"]:
                Press();
                reception.Open();
                return null;
            case ["reads"]:
                host.Sleep(200);
                reception.Watch();
                Press();
                reception.Watch();
                return null;
            case ["waits"]:
                host.Sleep(301);
                reception.Watch();
                return null;
            case ["sleeps"]:
                host.Sleep(10000);
                return null;
            default:
                Press();
                reception.Watch();
                SignIn(deed);
                reception.Look(FindActivities());
                return wanted is null ? null : reception.Start(wanted);
        }
    }

    private void SignIn(string name)
    {
        Press();
        if (!Users.Names.Contains(name)) Users.Create(name);
        PlayerData.LogIn(name);
        if (name == "Eva") PlayerData.SetString(ProtocolManager.ProtocolKey, "Weeks");
    }

    private NextStep? Return()
    {
        Press();
        reception.Open();
        reception.Look(FindActivities());
        return null;
    }

    private void Press()
    {
        host.PressKey(Key.F1);
        host.StepFrame();
    }

    private static List<Activity> FindActivities() =>
        PlayerData.UserName == "Pia" ? [Battery("Tones")]
        : ProtocolManager.Protocol != "" ? [new("Study", () => "", PlaySession) { IsStudy = true }, Battery("Numbers"), Battery("Words")]
        : [Battery("Numbers"), Battery("Words")];

    private static void PlaySession()
    {
        PlayerData.TakePart();
        ProtocolManager.MoveTo(1);
    }

    private static Activity Battery(string name) => new(name, () => "", () =>
    {
        PlayerData.TakePart();
        BatteryHistory.OfCurrentUser.NoteBegun(name);
    }) { IsBattery = true };
}
