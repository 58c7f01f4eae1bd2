namespace Brisel.Stimuli;

/// <summary>Collections of sounds and pictures that are downloaded once for all tasks that use them.</summary>
public enum ModuleType
{
    CoordinateResponse_EN = 0,
    CoordinateResponse_SP = 1,
    DichoticSentences_EN = 2,
    DichoticSentences_SP = 3,
    TENoise = 4,
    Digits_EN = 5,
    Digits_SP = 6,
    ACT = 7,
    AVDAT_EN = 8,
    AVDAT_SP = 9,
    LetterNumber = 10,
    ER40 = 11,
    KnowledgeBuilder = 12,
    MatrixReasoning = 13,
    Guide = 14,
    MAX = 15,
}
