using Brisel.Testing;
using Quarl.Host;
using Quarl.Utility;

namespace Brisel.Tasks.Cognitive.Tests;

/// <summary>Somebody who does the matrix task, and who knows the solutions.</summary>
public sealed class MatrixReasoningParticipant(HeadlessHost host) : Participant(host, "MatrixReasoning")
{
    private int problem;

    /// <param name="Choice">The alternative that was marked when the press came, from 0; -1 for none.</param>
    /// <param name="Way">1 leads on or submits, 0 is a choice.</param>
    /// <param name="Time">Of the press, in milliseconds since 1970.</param>
    public readonly record struct Memory(string Stage, int Problem, int Choice, int Answer, int Way, double Time);

    public List<Memory> Diary { get; } = [];

    /// <summary>Decides on an alternative, given whether it is practice, the problem's number and the right answer; -1 for none.</summary>
    public Func<bool, int, int, int> Think { get; set; } = (_, _, answer) => answer;

    /// <summary>How long a problem takes, in seconds.</summary>
    public double Patience { get; set; } = 5;

    /// <summary>The right alternatives of a list of problems.</summary>
    public static int[] Solve(string list) =>
        [.. File.ReadLines(Path.Combine(Folders.Data, "Modules", "MatrixReasoning", list)).Select(line => int.Parse(line.Split(',')[1]) - 1)];

    protected override void Act(Node task)
    {
        var count = task.Find("Bottom")!.GetAll<Label>().Select(label => label.Text).FirstOrDefault(text => text.Contains('/'));
        var isPractice = count is null;
        problem = isPractice ? problem : int.Parse(count!.Split('/')[0]) - 1;
        var set = isPractice ? Pages.Exists(page => page.Contains("a few errors")) ? "TutSet2.txt" : "TutSet1.txt" : "MSetA.txt";
        var answers = Solve(set);
        var answer = answers[problem];
        var choice = Think(isPractice, problem, answer);
        var stage = isPractice ? "Practice" : "Assessment";

        Host.Run(Patience);
        if (choice >= 0) Press($"Alternative {choice + 1}", choice, 0);
        Press("On", choice, 1);
        if (isPractice)
        {
            Host.Run(Patience);
            // Some want to press the solution themselves.
            if (choice != answer) Press($"Alternative {answer + 1}", answer, 0);
            Press("On", answer, 1);
            problem = (problem + 1) % answers.Length;
        }
        else if (problem + 1 == answers.Length)
        {
            Host.Run(1);
            Press("Submit", choice, 1);
        }
        Host.StepFrame();

        void Press(string button, int marked, int way)
        {
            Host.Press(button);
            Diary.Add(new(stage, problem, marked, answer, way, Epoch.Time));
        }
    }
}
