/*
 * Builds one screen with a list of a folder's entries beside the text of a chosen file. OnCreated
 * makes the nodes, and OnStarted then opens the data folder. From there each press on a folder, on
 * "Folder above" or on the order button goes through OpenDirectory, which sets the current folder
 * and has UpdateChildren refill the two arrays that AddEntry turns into rows. A press on a file
 * goes to OpenFile, which hands the text in pieces to LongText and offers the actions that fit the
 * path.
 */
using Quarl.Host;

namespace Quarl.Utility.FileBrowser;

/// <summary>Something that can be done with files of one kind besides reading them.</summary>
/// <param name="Open">Gets the file's path.</param>
public sealed record FileAction(string Title, Func<string, bool> Fits, Action<string> Open);

/// <summary>A screen that shows what the data folder holds, and the content of its text files. It changes nothing.</summary>
public sealed class FileBrowser : Component
{
    /// <summary>
    /// OpenFile cuts a text into pieces of one character less than this, each of which becomes a
    /// label of its own.
    /// </summary>
    public const int CharLimit = 16250;

    /// <summary>Files with other endings are listed but can't be opened.</summary>
    public static readonly string[] AcceptableExtensions = [".txt", ".json", ".quarl", ".int", ".float", ".str", ".user"];

    private static readonly Color OutOfUse = Color.Gray(0.5f);

    private string currentDirectory = "";
    private string[] folders = [];
    private string[] files = [];
    /// <summary>
    /// While false, names run upwards and the button offers "DESC"; true turns the list round.
    /// </summary>
    private bool ascendingOrder;
    private Node navigationPanel = null!;
    private ListView entries = null!;
    private Node emptyText = null!;
    private LongText fileContent = null!;
    private Label pathText = null!;
    private Label fileName = null!;
    private Node fileActions = null!;
    private Button parentDirectoryButton = null!;
    private Button navigationButton = null!;
    private Button ascendingOrDescendingButton = null!;

    /// <summary>Leaves the browser.</summary>
    public required Action GoBack { get; init; }

    /// <summary>
    /// Asked anew for each file that is opened; with none, the heading shows just the name.
    /// </summary>
    public IReadOnlyList<FileAction> Actions { get; init; } = [];

    /// <summary>
    /// The path must begin with the data folder's, since that many characters are cut off for
    /// display: the data folder itself shows as "Path: /", a folder logs in it as "Path: /logs/".
    /// </summary>
    public void OpenDirectory(string path)
    {
        // Set first, because UpdateChildren and IsRoot both read it.
        currentDirectory = path;
        UpdateChildren();
        pathText.Text = $"Path: {path[Folders.Data.Length..].Replace(Path.DirectorySeparatorChar, '/')}/";
        parentDirectoryButton.Interactable = !IsRoot;
    }

    /// <summary>Lists the current folder anew, folders first.</summary>
    public void UpdateChildren()
    {
        folders = [.. InOrder(Directory.GetDirectories(currentDirectory))];
        files = [.. InOrder(Directory.GetFiles(currentDirectory))];
        // The arrays are filled before the count is set, as AddEntry looks its index up in them.
        entries.Count = folders.Length + files.Length;
        entries.View.Offset = 0;
        emptyText.Active = entries.Count == 0;
    }

    /// <summary>Turns the order round. The button names the order that it would bring next.</summary>
    public void ToggleDisplayOrder()
    {
        ascendingOrDescendingButton.Text = ascendingOrder ? "DESC" : "ASC";
        ascendingOrder = !ascendingOrder;
        OpenDirectory(currentDirectory);
    }

    public void ToggleNavPanel()
    {
        navigationPanel.Active = !navigationPanel.Active;
        navigationButton.Text = navigationPanel.Active ? "Hide list" : "Show list";
    }

    /// <summary>Goes to the folder above, but never out of the data folder.</summary>
    public void MoveUpDirectory()
    {
        // The data folder has its own parent on the device, so this check, and not just the
        // disabled button, keeps the browser inside.
        if (!IsRoot) OpenDirectory(Path.GetDirectoryName(currentDirectory)!);
    }

    public void OpenFile(string path)
    {
        string text;
        try
        {
            text = SharedFile.ReadAllText(path);
        }
        catch (Exception exception) when (exception is IOException or UnauthorizedAccessException)
        {
            // The reason takes the place of the text, so a file that is locked or gone leaves the
            // screen usable.
            text = $"This file can't be read now. {exception.Message}";
        }
        // A text of 40000 characters gives pieces of 16249, 16249 and 7502; an empty one gives
        // none.
        fileContent.Show([.. text.Chunk(CharLimit - 1).Select(piece => new string(piece))]);
        fileName.Text = $"({Path.GetFileName(path)})";
        // Buttons of the file before hold that file's path, so they must go before new ones are
        // added.
        fileActions.DestroyChildren();
        foreach (var action in Actions.Where(action => action.Fits(path))) fileActions.Button(action.Title, () => action.Open(path));
    }

    protected override void OnCreated()
    {
        var page = Node.Column("Page", Theme.Gap * 1.5f, Margins.All(Theme.Edge)).Fill().Stretched();
        var bar = page.Row("Bar", Theme.Gap);
        bar.Button("← Back", GoBack);
        parentDirectoryButton = bar.Button("Folder above", MoveUpDirectory);
        pathText = PlainText(bar);
        pathText.Node.Flexible();
        ascendingOrDescendingButton = bar.Button("DESC", ToggleDisplayOrder);
        navigationButton = bar.Button("Hide list", ToggleNavPanel);

        var content = page.Row("Content", Theme.Gap * 1.5f).Flexible().Stretched();
        navigationPanel = content.Add("Navigation").AsCard().Flexible();
        entries = navigationPanel.Add("List").Fill(Theme.SmallGap).List(0, AddEntry);
        emptyText = navigationPanel.Column("Empty", padding: Margins.All(Theme.Gap)).Fill();
        emptyText.Text("This folder is empty.").Tint = Theme.Muted;
        var file = content.Column("File", padding: Margins.All(Theme.Edge)).AsCard().Flexible(2).Stretched();
        var heading = file.Row("Heading");
        fileName = PlainText(heading);
        fileName.Node.Flexible();
        fileActions = heading.Row("Actions");
        var text = file.Add("Text").Flexible().Scroll(spacing: 0);
        text.Text("Press a file in the list to read it.").Tint = Theme.Muted;
        // Sits on the scrolled node itself, so the first Show removes the hint above along with
        // the node's other children.
        fileContent = text.Add(new LongText { View = text.GetAbove<ScrollView>()! });
    }

    /// <summary>
    /// Waits until OnCreated has made the labels, list and buttons that OpenDirectory changes.
    /// </summary>
    protected override void OnStarted() => OpenDirectory(Folders.Data);

    private bool IsRoot => Path.GetFullPath(currentDirectory) == Path.GetFullPath(Folders.Data);

    /// <summary>
    /// Compares whole paths, but as the entries share one folder, their names decide.
    /// </summary>
    private IEnumerable<string> InOrder(string[] paths) => ascendingOrder ? paths.OrderDescending() : paths.Order();

    private void AddEntry(Node row, int index)
    {
        var isFolder = index < folders.Length;
        // Folders take the first indexes: with 2 folders, index 1 is the second folder and index 3
        // is files[1].
        var path = isFolder ? folders[index] : files[index - folders.Length];
        var entry = row.Button(Path.GetFileName(path), isFolder ? () => OpenDirectory(path) : () => OpenFile(path), ButtonStyle.Quiet);
        entry.Node.Fill();
        // The names of logs are long, and take two lines.
        (entry.Label!.Size, entry.Label.SmallestSize) = (Theme.SmallSize, Theme.SmallSize);
        (entry.Label.Plain, entry.Label.Alignment) = (true, Align.MiddleLeft);
        (entry.Label.Bold, entry.Label.Italic) = (isFolder, !isFolder);
        entry.TextColors = entry.TextColors with { Disabled = OutOfUse };
        // Endings are compared to the letter, so .TXT stays disabled while .txt opens.
        entry.Interactable = isFolder || AcceptableExtensions.Contains(Path.GetExtension(path));
    }

    private static Label PlainText(Node parent)
    {
        var label = parent.Text("");
        label.Plain = true;
        return label;
    }
}
