namespace Brisel.Material;

/// <summary>Drawn faces that show an emotion, each of another person.</summary>
public static class FacePictures
{
    private const int PerEmotion = 12;

    /// <summary>Draws all faces into a folder for each emotion.</summary>
    public static Task Write(string folder, IProgress<float>? progress, CancellationToken abort) => PictureFiles.Write(
        folder,
        [
            .. from emotion in Expression.All.Index()
               from number in Enumerable.Range(0, PerEmotion)
               let forms = emotion.Item.Forms
               select (
                   Path.Combine(emotion.Item.Emotion, $"{emotion.Item.Emotion} {number + 1}.png"),
                   (Func<byte[]>)(() => Portrait.Paint(Person.Create(emotion.Index, number), forms[number % forms.Length]))),
        ],
        progress,
        abort);
}
