using Quarl.Data;
using Quarl.Host;

namespace Brisel.Shell;

/// <summary>Words for what went wrong.</summary>
public static class Fault
{
    /// <summary>
    /// Logs a fault and words it for whoever sits here: the administrator reads what is wrong, a participant what that means for
    /// them.
    /// </summary>
    public static (string Header, string Body) Describe(string header, string body, string forParticipants)
    {
        Log.Error($"{header}: {body}");
        return Administrator.ShowsEverything
            ? (header, body)
            : ("Something went wrong. It isn't your fault.", forParticipants + " Please tell the person who looks after this study.");
    }

    public static void Show(string header, string body, string forParticipants, Action? then = null)
    {
        var (title, text) = Describe(header, body, forParticipants);
        ModalDialog.ShowSimpleModal(ModalDialog.Mode.Accept, title, text, _ => then?.Invoke());
    }
}
