namespace Brisel.Shell;

/// <summary>What the question for somebody's name says. Activities in other languages bring their own.</summary>
public sealed record NameWords
{
    public string Title { get; init; } = "Who is taking part?";

    public string Back { get; init; } = "← Back";

    public string Field { get; init; } = "Name or number";

    public string Continue { get; init; } = "Continue";

    public string Welcome { get; init; } = "Type your name, or the number that you were given.";

    /// <summary>Follows the welcome where names are listed.</summary>
    public string OrPress { get; init; } = "Or press your name below.";

    public string Letters { get; init; } = "Please use only letters from A to Z, digits, blanks and ! - _ . * ' ( )";

    public string TooLong { get; init; } = "Please choose a shorter name.";

    public string Taken { get; init; } = "This name can't be used. Please choose another.";

    public string Known { get; init; } = "Welcome back! Press Continue to go on.";

    public string Lost { get; init; } = "What you did here before is lost. Press Continue to begin anew.";

    /// <summary>For a name that can't be written as it was typed.</summary>
    public Func<string, string> Spelled { get; init; } = name => $"Your name will be written {name} here. Press Continue to begin.";

    /// <summary>Heads the message that what was kept for somebody can't be read.</summary>
    public string Damaged { get; init; } = "This name can't be opened";

    public Func<string, string> DamagedHelp { get; init; } = name =>
        $"What was kept for {name} can't be read. It isn't your fault. Please tell the person who looks after this study.";

    public string BeginAnew { get; init; } = "You can also begin anew.";

    public string UseAnother { get; init; } = "Meanwhile you can take part under another name.";

    /// <summary>Heads the message that a new name can't be saved.</summary>
    public string FullDisk { get; init; } = "The disk of this device is full";

    public string FullDiskHelp { get; init; } = "Nobody new can take part until there is room. Please tell the person who looks after this study.";

    public string Matches { get; init; } = "Press your name below, or press Continue if you are new here.";

    public string New { get; init; } = "You are new here. Press Continue to begin.";

    /// <summary>Asks whether whoever has given this name still sits there.</summary>
    public Func<string, string> Same { get; init; } = name => $"Are you {name}?";

    public string Yes { get; init; } = "Yes";

    public string Another { get; init; } = "No, another name";

    /// <summary>The languages to choose from, each written in itself. Empty where there is no choice.</summary>
    public IReadOnlyList<string> Languages { get; init; } = [];

    /// <summary>The number of the language that these words are in.</summary>
    public int Language { get; init; }

    /// <summary>Says the same in another of the languages.</summary>
    public Func<int, NameWords> In { get; init; } = _ => new();

    /// <summary>Hears that somebody has given their name, and takes part now.</summary>
    public Action Given { get; init; } = () => { };
}
