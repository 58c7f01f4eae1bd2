using Quarl.Host;

namespace Brisel.Shell;

/// <summary>
/// The answers that can be given to a stimulus, with their buttons and keys. <see cref="Ask"/> waits until the stimulus is on the
/// screen, and takes the time from there.
/// </summary>
/// <example>
/// <code>
/// answers = Room.Add(new Answers&lt;Side&gt;());
/// answers.Add(buttons, "Left", Side.Left, Key.Left);
/// answers.Add(buttons, "Right", Side.Right, Key.Right);
///
/// ShowStimulus();
/// yield return answers.Ask(seconds: 15);
/// Log(answers.Reaction);
/// </code>
/// </example>
public sealed class Answers<T> : Component where T : struct
{
    private readonly List<(Button Button, T Answer, Key[] Keys)> choices = [];
    private (Button Button, Key[] Keys)? submit;
    private T? chosen;
    private bool open;
    private Routine? highlight;

    /// <summary>The reaction to the stimulus that was asked about last.</summary>
    public Reaction<T> Reaction { get; private set; } = null!;

    /// <summary>For how many seconds the button that was pressed lights up.</summary>
    public double HighlightSeconds { get; init; }

    /// <summary>Whether somebody is choosing another answer, as while they move something. Until they have, none can be made final.</summary>
    public bool IsChanging
    {
        set
        {
            if (submit is { Button: var button }) button.Interactable = !value && chosen is not null;
        }
    }

    /// <summary>The buttons begin or cease to take answers.</summary>
    public event Action<bool>? Opened;

    /// <summary>An answer was chosen that isn't final yet: see <see cref="AddSubmit"/>.</summary>
    public event Action<T>? Chosen;

    /// <summary>Adds an answer. It counts from the moment in which its button or one of its keys goes down.</summary>
    public Button Add(Node parent, string text, T answer, params Key[] keys) => Add(parent, text, answer, ButtonStyle.Normal, keys);

    public Button Add(Node parent, string text, T answer, ButtonStyle style, params Key[] keys)
    {
        var button = parent.Button(text, () => Choose(answer), style);
        button.ActsOnPress = true;
        button.Interactable = open;
        button.Colors = button.Colors.WithoutHover;
        choices.Add((button, answer, keys));
        return button;
    }

    /// <summary>Adds an answer with a picture in place of its text.</summary>
    public Button Add(Node parent, string name, VectorPicture picture, T answer, params Key[] keys)
    {
        var button = Add(parent, name, answer, keys);
        button.Text = "";
        button.Picture = button.Node.Image(picture, "Picture");
        button.Picture.Node.Fill(48);
        button.Picture.CatchesPointer = false;
        return button;
    }

    /// <summary>
    /// Adds a button that makes an answer final. Without it the first answer counts, with it the one that was chosen last.
    /// </summary>
    public Button AddSubmit(Node parent, string text, params Key[] keys)
    {
        var button = parent.Button(text, Submit, ButtonStyle.Primary);
        button.ActsOnPress = true;
        button.Interactable = false;
        submit = (button, keys);
        return button;
    }

    /// <summary>Gives an answer that has no button of its own, or gives it in place of a participant.</summary>
    public void Choose(T answer)
    {
        if (!open) return;
        if (submit is not { Button: var button })
        {
            Reaction?.Respond(answer);
            return;
        }
        chosen = answer;
        button.Interactable = true;
        Chosen?.Invoke(answer);
    }

    public Button ButtonFor(T answer) => choices.Find(choice => choice.Answer.Equals(answer)).Button;

    /// <summary>Asks about what has just been put on the screen.</summary>
    /// <param name="seconds">How long there is an answer to be given, from the moment in which the display shows the stimulus.</param>
    /// <param name="cueSeconds">How long the stimulus itself stays, if that is less, and nobody answers before.</param>
    /// <param name="hideCue">Takes the stimulus away: after that time, or at the answer.</param>
    public Wait Ask(double seconds = double.PositiveInfinity, double cueSeconds = double.PositiveInfinity, Action? hideCue = null)
    {
        return Wait.For(Steps());

        IEnumerator<Wait?> Steps()
        {
            SetOpen(true);
            try
            {
                var onset = new Onset();
                yield return onset;
                Reaction = new(onset);
                yield return Reaction.Within(Math.Min(cueSeconds, seconds));
                hideCue?.Invoke();
                if (Reaction.Response is null && cueSeconds < seconds) yield return Reaction.Within(seconds);
            }
            finally
            {
                SetOpen(false);
            }
        }
    }

    protected override void OnDisabled() => SetOpen(false);

    private void SetOpen(bool value)
    {
        if (open == value) return;
        open = value;
        if (value) Engine.Input.AskAnew();
        foreach (var (button, _, _) in choices) button.Interactable = value;
        chosen = null;
        if (submit is { Button: var submitButton }) submitButton.Interactable = false;
        if (value)
        {
            Node.GetAbove<QuickPresses>()?.Expect();
            Engine.Input.Claim(this, TakeKey);
        }
        else
        {
            Engine.Input.Release(this);
        }
        Opened?.Invoke(value);
        if (value || HighlightSeconds <= 0 || !Running || Reaction?.Response is not { } answer) return;
        highlight?.Stop();
        highlight = Run(Highlight(ButtonFor(answer)));
    }

    private IEnumerator<Wait?> Highlight(Button button)
    {
        var (face, text) = (button.Colors, button.TextColors);
        button.Colors = face with { Disabled = Theme.Accent.Towards(Color.White, 0.2f) };
        button.TextColors = text with { Disabled = Theme.OnAccent };
        try
        {
            yield return Wait.Seconds(HighlightSeconds);
        }
        finally
        {
            (button.Colors, button.TextColors) = (face, text);
        }
    }

    private bool TakeKey(KeyEvent key)
    {
        // A key that is still held has answered the stimulus before.
        if (submit is { Keys: var keys } && keys.Contains(key.Key))
        {
            if (!key.Repeated) submit.Value.Button.UseByKey();
            return true;
        }
        var choice = choices.FindIndex(choice => choice.Keys.Contains(key.Key) && choice.Button is { Running: true, Usable: true });
        if (choice < 0) return false;
        if (!key.Repeated) choices[choice].Button.UseByKey();
        return true;
    }

    private void Submit()
    {
        if (chosen is { } answer) Reaction?.Respond(answer);
    }
}
