/*
 * Ties each module and each supplied file to the function that produces it, for BriselApp to pass
 * to ModuleLibrary.Initialize during the start. The tables hold only functions, so building them
 * writes no recordings and draws no pictures.
 */
using Brisel.Material;
using Brisel.Stimuli;

namespace Brisel;

/// <summary>The recordings, pictures and files that come with the program, for everybody who has none yet.</summary>
internal static class OwnContent
{
    /// <summary>
    /// Some modules share a writer: the AVDAT ones get the same digits as the Digits ones, so a
    /// change to those recordings reaches both. A key given twice wouldn't fail, as the later entry
    /// replaces the earlier.
    /// </summary>
    public static OwnMaterial Material { get; } = new(
        new Dictionary<ModuleType, WriteModule>
        {
            [ModuleType.CoordinateResponse_EN] = Recordings.WriteEnglishSentences,
            [ModuleType.CoordinateResponse_SP] = Recordings.WriteSpanishSentences,
            [ModuleType.DichoticSentences_EN] = Recordings.WriteEnglishDichoticSentences,
            [ModuleType.DichoticSentences_SP] = Recordings.WriteSpanishDichoticSentences,
            [ModuleType.TENoise] = ThresholdEqualizingNoise.Write,
            [ModuleType.Digits_EN] = Recordings.WriteEnglishDigits,
            [ModuleType.Digits_SP] = Recordings.WriteSpanishDigits,
            [ModuleType.ACT] = async (folder, progress, abort) =>
            {
                // Two writers fill one folder, one after the other. If the first fails or is
                // aborted with an exception, the pictures aren't begun.
                await Recordings.WriteMemoryItems(folder, progress, abort);
                await NamingPictures.Write(folder, progress, abort);
            },
            [ModuleType.AVDAT_EN] = Recordings.WriteEnglishDigits,
            [ModuleType.AVDAT_SP] = Recordings.WriteSpanishDigits,
            [ModuleType.LetterNumber] = Recordings.WriteLettersAndNumbers,
            [ModuleType.ER40] = FacePictures.Write,
            [ModuleType.KnowledgeBuilder] = QuizQuestions.WritePictures,
            [ModuleType.MatrixReasoning] = MatrixPictures.Write,
            [ModuleType.Guide] = Recordings.WriteGuide,
        },
        new Dictionary<string, Func<byte[]>>
        {
            ["/Brisel/Images/kbquestions.json"] = QuizQuestions.ToJson,
            ["/Brisel/Images/ShipleyWords.json"] = VocabularyWords.ToJson,
            ["/Brisel/Images/Drawing.png"] = DrawingToCopy.ToPng,
        });
}
