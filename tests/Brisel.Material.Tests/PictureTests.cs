/*
 * Checks the pictures that the tests need by writing them and looking at the files. WritesPictures
 * does this for faces, things to be named and flags, while two tests look at the described people
 * and the decoded drawing directly.
 */
using Quarl.Host;

namespace Brisel.Material;

public class PictureTests
{
    [Fact]
    public Task Twelve_faces_show_each_emotion() => WritesPictures(
        FacePictures.Write,
        from emotion in new[] { "Happy", "Sad", "Angry", "Fearful", "Neutral" }
        from number in Enumerable.Range(1, 12)
        select $"{emotion}/{emotion} {number}.png");

    [Fact]
    public void Nobody_shows_two_emotions()
    {
        // Twelve people for each of five groups: index 17 is person 5 of group 1.
        var people = Enumerable.Range(0, 60).Select(index => Person.Create(index / 12, index % 12)).ToArray();
        // Fresh clothes make nobody another person.
        Assert.Distinct(people.Select(person => person with { Clothes = default, Collar = default, Earrings = false, Glasses = false }));
        // Chunks of twelve match the groups above, each half women.
        Assert.All(people.Chunk(12), group => Assert.Equal(6, group.Count(person => person.Woman)));
    }

    [Fact]
    public async Task Things_to_be_named_come_in_two_sets()
    {
        var names = new List<string>();
        await WritesPictures(
            NamingPictures.Write,
            from set in new[] { "Boston", "NewBoston" }
            from number in Enumerable.Range(1, 23)
            select $"{set}{number:00}-",
            path =>
            {
                // "Boston07-" is kept for the comparison with the expected names, and the rest is
                // collected. That rest must differ between all 46 pictures, so the two sets share
                // nothing.
                names.Add(path[path.IndexOf('-')..]);
                return path[..(path.IndexOf('-') + 1)];
            });
        Assert.Distinct(names);
    }

    [Fact]
    public Task Flags_are_numbered() =>
        WritesPictures(QuizQuestions.WritePictures, Enumerable.Range(1, 45).Select(number => $"pic{number:0000}.jpg"));

    [Fact]
    public void A_drawing_to_copy_is_lines_on_paper()
    {
        using var drawing = Picture.Decode(DrawingToCopy.ToPng());
        // The index runs row by row: the remainder is the column, the quotient the row. Only pure
        // white counts as paper, so softened edges count as lines.
        var paper = Enumerable.Range(0, drawing.Width * drawing.Height)
            .Count(pixel => drawing[pixel % drawing.Width, pixel / drawing.Width] == Color.White);
        Assert.InRange(paper / (double)(drawing.Width * drawing.Height), 0.9, 0.99);
    }

    /// <summary>
    /// Runs a writer in a fresh folder and compares all files in it with the expected names, so a
    /// surplus file fails as well as a missing one. Both sides are sorted, as the order of a
    /// directory listing isn't fixed, and separators are made the same on all platforms. The folder
    /// is deleted even after a failure.
    /// </summary>
    private static async Task WritesPictures(
        Func<string, IProgress<float>?, CancellationToken, Task> write, IEnumerable<string> expected, Func<string, string>? shorten = null)
    {
        var folder = Directory.CreateTempSubdirectory("pictures").FullName;
        try
        {
            await write(folder, null, TestContext.Current.CancellationToken);
            var files = Directory.GetFiles(folder, "*", SearchOption.AllDirectories);
            var names = files.Select(file => Path.GetRelativePath(folder, file).Replace('\\', '/'));
            Assert.Equal(expected.Order(), names.Select(shorten ?? (name => name)).Order());
            Assert.All(files, file =>
            {
                using var picture = Picture.Load(file);
                Assert.True(picture.Height > 900);
            });
        }
        finally
        {
            Directory.Delete(folder, recursive: true);
        }
    }
}
