/*
 * Lists the licence names found in two embedded text resources and shows the text of the one that
 * is pressed. The resources are read and split once, when the frame is created. ShowNames and
 * ShowText then take turns, each clearing the frame through NewPage before it draws, so only one
 * of the two pages exists at a time.
 */
using System.Text.RegularExpressions;
using Quarl.Host;

namespace Brisel.Shell;

/// <summary>Tells which version this is, and on whose work it stands.</summary>
public sealed partial class AboutSettings : SubFrame
{
    /// <summary>
    /// The spread runs the lazy Read to its end here, so a resource missing from the assembly
    /// throws while the frame is being created.
    /// </summary>
    private readonly (string Name, string Text)[] licences = [.. new[] { "Licences", "DrawingLicences" }.SelectMany(Read)];

    public override void FocusAcquired() => ShowNames();

    private void ShowNames()
    {
        var column = NewPage();
        column.Text($"{ApplicationData.Name} {ApplicationData.Version}", Theme.HeadingSize, bold: true);
        column.Text("It stands on the work of others. Press a name to read its licence.");
        column.Add("Licences").Flexible().List(licences.Length, (row, i) =>
        {
            var button = row.Button(licences[i].Name, () => ShowText(licences[i]));
            button.Node.Fill();
            button.Label!.Alignment = Align.MiddleLeft;
        });
    }

    private void ShowText((string Name, string Text) licence)
    {
        var column = NewPage();
        var top = column.Row("Top", Theme.Gap);
        top.Text(licence.Name, Theme.HeadingSize, bold: true).Node.Flexible();
        top.Button("Close", ShowNames);
        column.Add("Text").Flexible().Scroll().Text(licence.Text, Theme.SmallSize).Plain = true;
    }

    private Node NewPage()
    {
        // Whatever the page before has added goes first, otherwise both would lie in the same
        // frame.
        Node.DestroyChildren();
        var column = Node.Column("About", Theme.Gap, Margins.All(Theme.Edge)).Fill().Stretched();
        return column;
    }

    private static IEnumerable<(string Name, string Text)> Read(string resource)
    {
        using var reader = new StreamReader(typeof(AboutSettings).Assembly.GetManifestResourceStream(resource)!);
        // The pattern knows only \n as a line end; with \r\n its bars of number signs wouldn't
        // match and the list would stay empty.
        foreach (Match section in Section.Matches(reader.ReadToEnd().ReplaceLineEndings("\n")))
        {
            yield return (section.Groups["name"].Value, section.Groups["text"].Value.Trim());
        }
    }

    /// <summary>Two bars of number signs with a name between them, then a text up to the next bar.</summary>
    [GeneratedRegex(@"^#{9,}\n# (?!END:)(?<name>.+)\n(?:#.*\n)*?#{9,}\n(?<text>[\s\S]*?)^#{9,}\n# END:", RegexOptions.Multiline)]
    private static partial Regex Section { get; }
}
