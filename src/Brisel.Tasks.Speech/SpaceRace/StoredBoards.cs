namespace Brisel.Tasks.Speech;

/// <summary>
/// The boards with which races begin: a short, a medium and a long one, and again one of each that is as hard. For each row they show the
/// route, and how the pipes lie at the start.
/// </summary>
internal static class StoredBoards
{
    public static readonly IReadOnlyList<string> Colocated =
    [
        """
        ═════╗··  ││─││└┌─
        ·····╚╗·  ┘┌┌┘└┘┘─
        ······╚═  │┐─┌┘┐┘─
        ········  ─└┘─┘┘┘┘
        """,
        """
        ╔╗····╔═  ┐└─┌─┌┘│
        ╝╚══╗·║·  ┌┘││┘└─┌
        ····║·║·  ┘┐┘┐─││─
        ····╚═╝·  ─┘└└┘─┐└
        """,
        """
        ··╔═══╗·  ┐─└─││└┐
        ··╚╗·╔╝·  ┐└┐┘┘┘└─
        ·╔╗║·║··  └└┘─│──└
        ═╝╚╝·╚══  ─┌┘┐─┌││
        """,
    ];

    public static readonly IReadOnlyList<string> Separated =
    [
        """
        ········  ┌┌┐┐┌┌┌─
        ········  │┘┐└└┐┘┐
        ···╔╗···  ┘┘┐┐└┘┐└
        ═══╝╚═══  ──│┐┘│││
        """,
        """
        ══╗╔══╗·  ─│┌┐││└┌
        ··║║··╚╗  │─│─└┐┐└
        ··╚╝···║  ┌│┘┐┐─┌─
        ·······╚  ┘┘┘─┘──┌
        """,
        """
        ═╗╔╗···╔  │┘┐└┐┐┌┘
        ·╚╝║╔══╝  │┘┌│┘││┐
        ·╔═╝║···  ┐└│└│┘└│
        ·╚══╝···  ─┘││└└└─
        """,
    ];
}
