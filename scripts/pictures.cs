#!/usr/bin/env dotnet
#:project ../src/Brisel/Brisel.csproj
#:property PublishAot=false
// Takes the pictures of README.md and docs/first-study.md anew, into docs/pictures. On the way it builds the study of that page.
//
// Run it in the repository's folder: dotnet run scripts/pictures.cs
using Brisel;
using Quarl.Audio;
using Quarl.Host;
using SkiaSharp;

// Relative to the working directory, as is the page read below, hence the need to start in the
// repository's folder.
const string Target = "docs/pictures";
const int Rate = 44100;

// Between fences, the pieces with odd indexes are the code blocks: "a```x\nb```c" gives "a",
// "x\nb" and "c". Cutting at the first line break drops what follows the opening fence.
// EnterScript picks blocks by position, so a new block earlier on the page shifts its numbers.
string[] scripts = [.. File.ReadAllText("docs/first-study.md").Split("```").Where((_, i) => i % 2 == 1).Select(script => script.Split('\n', 2)[1])];

// A finger leaves nothing highlighted behind. This size lets people read the pictures on a page.
using HeadlessHost host = new(1280, 960) { Pointer = 0 };
var recordings = Directory.CreateDirectory(Path.Combine(Folders.Data, "Modules", "Custom")).FullName;
// One second of a sine at 44100 / (2π · 7), about 1003 Hz, with amplitude 0.3.
WaveEncoding.SaveFile(Path.Combine(recordings, "anna.wav"), 1, Rate, [.. Enumerable.Range(0, Rate).Select(i => 0.3f * MathF.Sin(i / 7f))]);
BriselApp.Begin(host.Engine);
host.Run(1);

// From here on, each step works on the screen that the one before it left, so the order matters.
Press("Unlock", "Hearing check");
Save("first-screen");

Press("Build batteries", "New battery");
Enter("Name of the battery", "Two voices");
Choose("Instructions");
Enter("Header:", "Welcome");
Enter("Body:", "You can stop at any time. You only have to tell us.");
Press("Add to battery");

Choose("Question: Single");
Enter("Stage Label:", "Consent");
Enter("Title:", "Your consent");
Enter("Question:", "Do you want to take part?");
Press("Add");
Enter("Answer Text:", "Yes, I do");
Press("Add to battery");

Choose("Input");
Enter("Header:", "About you");
Press("Add");
Enter("Input Value:", "How old are you?");
Enter("Key:", "age");
Press("Add to battery");

Choose("Script");
EnterScript(0);
Press("Add to battery");

Choose("Softest tone");
PressBeside<Toggle>("Copy As Local:");
Press("Add to battery", "Edit", "Pages/Stimulus");
PressBeside<Button>("Stimulus:", "Add");
Press("Custom Import", "{x}");
host.Type("voice");
PressBeside<Toggle>("Apply to Standard Interval:");
PressBeside<Button>("Stimulus:", "Edit");
Press("Tones", "Delete", "Confirm", "Done");
Press("Pages/Transforms", "Add", "Level Regulator", "Fixed", "Controlled", "Moved by: Hughson-Westlake Parameter ›");
Enter("Base Value:", "40");
Enter("Minimum:", "-10");
Enter("Maximum:", "80");
Enter("Step Size:", "5");
Enter("Output Threshold:", "threshold");
Save("levels", "Controller:");
Press("Pages/General");
Enter("Response Text:", "Did you hear the voice?");
Press("Save", "← Back");

Choose("Report");
Enter("Header:", "Thank you!");
Press("Add");
Enter("Report Value:", "The softest level that you heard, in dB");
// The same word as under Output Threshold above; change both together.
Enter("Key:", "threshold");
Press("Add to battery", "Save", "2.  Consent");
Save("battery");

// The number follows from the order in which the stages were added, so another stage before this
// one changes it, as it does for "2.  Consent".
Press("6.  Report", "Edit", "None", "Script Conditional");
EnterScript(1);
Save("condition", "Stage Precursor");

Press("← Back", "No", "← Back", "← Back", "Who is taking part?");
host.Type("1001");
Press("Continue", "Two voices", "Start", "Continue", "Yes, I do", "Continue");
host.Run(1);
host.Type("31");
Press("Continue");
// Waits for the question itself rather than for a fixed time, then lets the screen settle before
// the picture.
host.RunUntil(() => host.Shows("Did you hear the voice?"));
host.Run(1);
Save("trial");

void Choose(string kind)
{
    Press("+ Add a stage", "Find");
    host.Type(kind);
    Press(kind);
}

// Presses the texts one after the other, so a later one may appear only through an earlier press.
void Press(params string[] texts)
{
    foreach (var text in texts)
    {
        var node = host.Find(text);
        // Scrolls to the text if it is in a scroll view; the frame after it lets the new position
        // take effect before the press.
        node.GetAbove<ScrollView>()?.Show(node);
        host.StepFrame();
        host.Press(text);
        host.Run(0.5);
    }
}

// For controls whose own text is missing or not unique: takes the first T under the title's
// parent. An empty text accepts any; otherwise only a button with that text fits, and First throws
// if there is none.
void PressBeside<T>(string title, string text = "") where T : Control
{
    host.Press(host.Find(title).Parent!.GetAll<T>().First(control => text == "" || (control as Button)?.Text == text).Node);
    host.Run(0.5);
}

void Enter(string title, string text)
{
    // Climbs from the title until an ancestor contains a text field, then takes the first in it,
    // so title and field needn't be direct neighbours.
    var row = host.Find(title);
    while (!row.GetAll<TextField>().Any()) row = row.Parent!;
    Write(row.GetAll<TextField>().First(), text);
}

void EnterScript(int number) => Write(host.Scenes.GetAll<TextField>().Last(field => field is { Running: true, Code: true, MultiLine: true }), scripts[number]);

void Write(TextField field, string text)
{
    field.TakeFocus();
    // With everything selected, typing replaces what the field held instead of adding to it.
    field.SelectAll();
    host.Type(text);
    // Giving up the focus ends the editing before the next step.
    host.Engine.Input.Focus = null;
    host.Run(0.5);
}

// Only the box around a text, if one is named.
void Save(string name, string? text = null)
{
    using var screen = host.Picture();
    var part = screen.Info.Rect;
    if (text is not null)
    {
        // Corner 0 is the lower left and corner 2 the upper right, with y growing upwards, while
        // rows of the picture count downwards. In a picture 960 high at scale 1, a box from y 100
        // to 300 becomes rows 660 to 860.
        var corners = host.Find(text).GetAbove<Box>()!.Node.WorldCorners();
        var scale = screen.Height / host.Engine.Screen.Height;
        part = SKRectI.Ceiling(new(corners[0].X * scale, screen.Height - corners[2].Y * scale, corners[2].X * scale, screen.Height - corners[0].Y * scale));
    }
    using SKBitmap picture = new();
    // The subset shares its pixels with the screen's bitmap, which must therefore live until the
    // encoding is done.
    screen.ExtractSubset(picture, part);
    using var file = File.Create(Path.Combine(Directory.CreateDirectory(Target).FullName, $"{name}.png"));
    picture.Encode(file, SKEncodedImageFormat.Png, 100);
}
