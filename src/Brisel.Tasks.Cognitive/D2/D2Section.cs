namespace Brisel.Tasks.Cognitive;

/// <summary>One kind of rows, with all that is said about it: it is explained, practised, announced and played.</summary>
/// <param name="Film">The row in which the explanation shows what to tap.</param>
/// <param name="Steps">How many seconds the hand takes to each place of that row.</param>
/// <param name="Announcement">The row that reminds of it before the assessment.</param>
/// <param name="Tap">What to do.</param>
/// <param name="TapAgain">What to do, for whoever made mistakes.</param>
/// <param name="Missed">Said when a target was passed over.</param>
/// <param name="Mistaken">Said when something else was tapped.</param>
/// <param name="Unfinished">Said to whoever wants to go on too early.</param>
internal sealed record D2Section(
    D2Panel.StimulusType Type, string Film, double[] Steps, string Announcement,
    string PracticeTitle, string Tap, string TapAgain, string Missed, string Mistaken, string Unfinished,
    string GameTitle, string GameInstructions, string GameButton)
{
    public string Practice => $"{Type} Practice";

    public string Assessment => $"{Type} Assessment";

    /// <summary>The sections of a test, in their order. The last one is scored.</summary>
    public static D2Section[] Of(D2Panel.StimSet set, D2Panel.ConfigurationOptions texts) => set switch
    {
        D2Panel.StimSet.Letters => [Letters(texts)],
        D2Panel.StimSet.MonkeysOnly => [Monkeys(texts)],
        _ => [Dogs(texts), Monkeys(texts), Both(texts)],
    };

    private static D2Section Dogs(D2Panel.ConfigurationOptions texts) => new(
        D2Panel.StimulusType.Dog, "02304302", [0.5, 0.75, 0.75, 0.5, 0.75, 0.75, 0.5, 0.75], "02304302",
        texts.PracticeDogsTitle, texts.PracticeDogsTap, texts.PracticeAgain,
        texts.PracticeWrongDog, texts.PracticeDogsInstruction, texts.PracticeDogsContinue,
        texts.DogsGameTitle, texts.DogsGameInstructions, texts.StartButton);

    private static D2Section Monkeys(D2Panel.ConfigurationOptions texts) => new(
        D2Panel.StimulusType.Monkey, "15611751", [0.5, 0.75, 0.75, 0.5, 1, 0.75, 0.75, 0.45], "15611751",
        texts.PracticeMonkeysTitle, texts.PracticeMonkeysTap, texts.PracticeAgain,
        texts.PracticeWrongMonkey, texts.PracticeMonkeysInstruction, texts.PracticeMonkeysContinue,
        texts.MonkeysGameTitle, texts.MonkeysGameInstructions, texts.StartButton);

    private static D2Section Both(D2Panel.ConfigurationOptions texts) => new(
        D2Panel.StimulusType.Mixed, "35072611", [0.1, 0.1, 0.3, 0.5, 0.5, 0.5, 0.5, 1], "23401567",
        texts.PracticeDogsMonkeysTitle, texts.PracticeDogsMonkeysTap, texts.PracticeAgain,
        texts.PracticeWrongMixed, texts.PracticeMixedInstruction, texts.PracticeMixedContinue,
        texts.DogsMonkeysGameTitle, texts.DogsMonkeysGameInstructions, texts.StartButton);

    private static D2Section Letters(D2Panel.ConfigurationOptions texts) => new(
        D2Panel.StimulusType.Letter, "aplfbgjc", [0.5, 0.5, 0.5, 0.5, 0.5, 0.75, 0.5, 0.75], "aplfbgjc",
        texts.PracticeLettersTitle, texts.PracticeLettersTap, texts.PracticeAgainLetters,
        texts.PracticeWrongLetter, texts.PracticeLettersInstruction, texts.PracticeLettersContinue,
        texts.LettersGameTitle, texts.LettersGameInstructions, texts.LettersGameBegin);
}
