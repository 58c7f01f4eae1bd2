namespace Quarl.Host;

/// <summary>
/// Lets the enter key lead from each question of a form to the next one, be it a field or a box, and from the last one on, unless an answer
/// can't be kept. It never ticks a box: a press does, and the space key. The form lies in a <see cref="ScrollView"/>.
/// </summary>
public sealed class FormKeys : Component
{
    private readonly List<FormQuestion> questions = [];
    private readonly Dictionary<FormQuestion, Node> problems = [];

    /// <summary>The question at which somebody was last, and whether they have just switched it.</summary>
    private (FormQuestion? Question, bool IsSwitched) last;

    /// <summary>What leads on after the last question.</summary>
    public required Button Then { get; init; }

    /// <param name="problem">Says that the answer can't be kept, as long as it is shown.</param>
    public void Add(TextField field, Node problem)
    {
        questions.Add(field);
        problems[field] = problem;
        field.Confirmed += LeadOn;
    }

    public void Add(Toggle box)
    {
        questions.Add(box);
        box.Changed += _ => last = (box, true);
        // What is typed after a press is meant for a field.
        box.Pressed += _ =>
        {
            if (Engine.Input.Focus == box) Engine.Input.Focus = null;
        };
    }

    /// <summary>Goes to the first question. Where that lies further down, the page still begins at its beginning.</summary>
    public void Begin()
    {
        if (questions.Count > 0 && HasBeenSeen(questions[0])) Engine.Input.Focus = questions[0];
    }

    protected override void OnEnabled() => Engine.Input.Claim(this, Take);

    protected override void OnFrame()
    {
        Follow();
        // Else nobody knows what the space key would tick.
        if (Engine.Input.Focus is Toggle box && questions.Contains(box)) Engine.Input.ShowFocus();
    }

    protected override void OnDisabled() => Engine.Input.Release(this);

    /// <summary>The enter key, unless a field has the focus, which tells of it. The space key goes on to a box that is in sight.</summary>
    private bool Take(KeyEvent key)
    {
        var input = Engine.Input;
        if (key.Key is Key.Space) return input.Focus is Toggle box && questions.Contains(box) && ComesBack(box);
        if (key.Key is not (Key.Enter or Key.KeypadEnter) || input.Haste.HoldsBack(Node)) return false;
        // Whoever still reads what stands above the first question reads on.
        var isHere = input.Focus is { } focus ? questions.Contains(focus) : last.Question is not null || questions.Exists(HasBeenSeen);
        if (!isHere) return false;
        if (!key.Repeated && !input.IsTooEarly(Node)) LeadOn();
        return true;
    }

    private void LeadOn()
    {
        Follow();
        var (from, isSwitched) = last;
        // People also tick boxes after they have filled in all else.
        var next = questions.Skip(questions.IndexOf(from!) + 1).FirstOrDefault(question => !isSwitched || !question.IsFilledIn);
        // The key also ends what a scanner reads, so it takes nobody away from what they haven't read yet.
        next ??= questions.Find(question => problems.TryGetValue(question, out var problem) && problem.Active);
        // What is asked may be longer than the page.
        if (next is null || from is not null && !HasBeenSeen(from))
        {
            Then.UseByKey();
            return;
        }
        var view = Node.GetAbove<ScrollView>()!;
        var isNew = !HasBeenSeen(next);
        // What is asked stands above a field.
        view.LeadTo(Node.Children.Single(part => next.Node.IsWithin(part)));
        if (isNew) view.Focus(next);
        else Engine.Input.Focus = next;
    }

    /// <summary>Notices to which question somebody has gone by themselves.</summary>
    private void Follow()
    {
        if (Engine.Input.Focus is FormQuestion focused && focused != last.Question && questions.Contains(focused)) last = (focused, false);
    }

    /// <summary>Whether somebody has scrolled on from a box. It comes back into sight: nobody ticks what they don't see.</summary>
    private static bool ComesBack(Toggle box)
    {
        var face = box.Node.GetAll<ToggleFace>().Single().Node;
        var (low, high) = ScrollView.FindInSight(face);
        if (high.Y - low.Y > face.Height / 2) return false;
        face.GetAbove<ScrollView>()!.Show(face);
        return true;
    }

    private static bool HasBeenSeen(FormQuestion question) => question.Node.GetAbove<ScrollView>()!.HasShown(question.Node);
}
