using Quarl.Host;

namespace Brisel.Shell;

/// <summary>What a dialog shall show, and what follows from its answer.</summary>
internal sealed record DialogRequest
{
    public required string Header { get; init; }

    public required string Body { get; init; }

    public required IReadOnlyList<(string Label, ModalDialog.Response Response)> Buttons { get; init; }

    /// <summary>What the escape key answers; null: the last of the buttons.</summary>
    public ModalDialog.Response? Escape { get; init; }

    public (TextFieldKind Kind, string Text)? Field { get; init; }

    public (string Text, bool On)? Toggle { get; init; }

    public required Action<DialogAnswer> Answered { get; init; }

    public Func<DialogAnswer, Task>? Work { get; init; }

    public bool CloseFirst { get; init; } = true;

    public string? WaitingMessage { get; init; }
}

internal readonly record struct DialogAnswer(ModalDialog.Response Response, string Text, bool On);
