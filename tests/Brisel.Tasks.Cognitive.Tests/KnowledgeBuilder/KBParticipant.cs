/*
 * Plays the quiz on a headless host. On each call Act either presses Continue under a comment or
 * reads question and answers off the labels, finds the entry of the question file with the same
 * texts and answers it. The constructor and Act both build their keys with Describe, so the texts
 * must be joined alike on both sides. Knows is asked once for each question, and Diary keeps what
 * was done, for tests to compare with the logs.
 */
using System.Text.Json.Nodes;
using Brisel.Stimuli;
using Brisel.Testing;
using Quarl.Host;

namespace Brisel.Tasks.Cognitive.Tests;

/// <summary>Somebody who does the quiz, and who knows the question file by heart. They answer by mouse and keyboard in turns.</summary>
public sealed class KBParticipant : Participant
{
    private readonly ILookup<string, JsonNode> questions;

    public KBParticipant(HeadlessHost host, byte[] questionFile) : base(host, "KB Task") =>
        questions = JsonNode.Parse(questionFile)!.AsArray().ToLookup(
            question => Describe($"{question!["question"]}", "abcd".Select(letter => $"{question[$"{letter}"]}")), question => question!);

    /// <param name="Question">As it stands in the file.</param>
    public readonly record struct Memory(JsonNode Question, int Level, string Answer, bool IsRight, double Seconds);

    /// <summary>What was asked and answered.</summary>
    public List<Memory> Diary { get; } = [];

    /// <summary>Decides whether to answer rightly.</summary>
    public Func<bool> Knows { get; set; } = () => true;

    protected override void Act(Node task)
    {
        if (task.Find("Room/Question") is not { } screen) return;
        if (screen.Find("Column/Comment") is not null)
        {
            Host.Run(1);
            Host.Press("Continue");
            return;
        }

        const double seconds = 2.5;
        var texts = screen.GetAll<Label>().Select(label => label.Text).ToArray();
        // The last four labels are the answers. Each starts with its letter, and its text proper
        // begins at the fifth character, so the first four are cut off before the file is
        // searched.
        var answers = texts[^4..];
        var candidates = questions[Describe(texts[1], answers.Select(answer => answer[4..]))].ToArray();
        var question = candidates is [var only] ? only : candidates.Single(candidate => IsShown(candidate, screen));
        var correct = "abcd".IndexOf($"{question["correct"]}", StringComparison.Ordinal);
        var isRight = Knows();
        // A wrong answer is the one after the right one, going round: if "d" is correct (3), it is
        // (3 + 1) % 4 = 0, the first.
        var answer = answers[isRight ? correct : (correct + 1) % 4];
        if (Diary.Count % 2 == 0) Host.PressAfter(seconds, answer);
        else Host.PressKeyAfter(seconds, Key.A + (answer[0] - 'A'));
        Diary.Add(new(question, (int)question["level"]!, answer[4..], isRight, seconds));
    }

    /// <summary>Some questions differ only in their pictures.</summary>
    private static bool IsShown(JsonNode question, Node screen)
    {
        using var picture = KnowledgeBuilderLibrary.LoadSprite((int)question["picture number"]!)!;
        return picture.ToPng().SequenceEqual(screen.GetAll<Image>().Single().Picture!.ToPng());
    }

    private static string Describe(string question, IEnumerable<string> answers) => string.Join(" | ", answers.Prepend(question));
}
