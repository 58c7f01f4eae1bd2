using System.Text.Json.Nodes;
using Brisel.Shell;
using Brisel.Stimuli.SpatialRelease;
using Brisel.Testing;
using Quarl.Audio;
using Quarl.Host;

namespace Brisel.Tasks.Speech.Tests;

/// <summary>
/// Follows whoever is called Charlie, guesses when the others drown them, and knows which pipes lie wrong when there is nothing to hear.
/// </summary>
internal sealed class PipePlayer : Skill
{
    /// <summary>In seconds. Whoever knows how a pipe has to lie turns it as fast as they can tap.</summary>
    private const double TimeToTap = 0.1;

    private static readonly SelectionColor[] Rows = [.. Words<SelectionColor>.All];

    private readonly Vocabulary<SpatialReleaseTrackInfo> sentences;
    private JsonObject grid = [];
    private bool solving;
    private int repairs;
    private Node? repaired;

    public PipePlayer(Vocabulary<SpatialReleaseTrackInfo> sentences)
    {
        this.sentences = sentences;
        LogManager.RegisterLogMonitor((_, record) =>
        {
            if ($"{record["EventType"]}" == "NewGrid") (grid, solving) = ((JsonObject)record.DeepClone(), false);
        });
    }

    /// <summary>Whether they turn the rest of a board as soon as they may.</summary>
    public Func<bool> Solves { get; set; } = () => true;

    /// <summary>Whether they turn pipes at random when they solve.</summary>
    public Func<bool> IsConfused { get; set; } = () => false;

    /// <summary>Whether they care for pipes that break.</summary>
    public Func<bool> Repairs { get; set; } = () => true;

    /// <summary>The score at the end of each board.</summary>
    public List<int> Scores { get; } = [];

    /// <summary>How often they have turned a pipe while they solved.</summary>
    public int Turns { get; private set; }

    public override bool Act()
    {
        if (IsOffered("Next Level"))
        {
            Scores.Add(int.Parse(Host.Texts().SkipWhile(text => text != "Score").ElementAt(1)));
            Host.Press("Next Level");
        }
        else if (IsOffered("Solve") && Solves())
        {
            solving = true;
            Host.Press("Solve");
        }
        else if (IsOffered("Next"))
        {
            Host.Press("Next");
        }
        else if (IsOffered("Boost"))
        {
            solving = true;
            Host.Press("Boost");
        }
        else if (Repair("Leak", "Wrench") || Repair("Fire", "Extinguisher"))
        {
            return false;
        }
        else if (IsOffered("Listen"))
        {
            Host.Press("Listen");
        }
        else if (IsOffered("Green 8"))
        {
            if (solving) Turn(IsConfused() ? "Green 8" : FindWrongPipe());
            else Answer();
            return true;
        }
        return false;
    }

    private bool Repair(string fault, string tool)
    {
        if (!Repairs() || Host.Scenes.Find(fault) is not { } broken) return false;
        // The tool does the rest by itself.
        if (broken == repaired) return true;
        repaired = broken;
        if (repairs++ % 2 == 0) Host.Drag(MiddleOf(Host.Find(tool)), MiddleOf(broken));
        else Host.PressKey(tool == "Wrench" ? Key.W : Key.E);
        return true;
    }

    private void Turn(string pipe)
    {
        Turns++;
        Host.PressAfter(TimeToTap, pipe);
    }

    private void Answer()
    {
        var heard = Listener.Recall();
        var said = sentences.Recognize(heard.Single(), AudioChannel.Left, sentence => sentence.Callsign == Callsign.Charlie)?.Word;
        Listener.Press(
            said is { } understood ? $"{understood.Color} {understood.Number.ToInt()}" : $"{Listener.Guess(Rows)} {Listener.Guess(1, 2, 3, 4, 5, 6, 7, 8)}",
            heard);
    }

    private string FindWrongPipe() =>
        (from index in Enumerable.Range(0, PipeGrid.Width * PipeGrid.Height)
         let name = $"{Rows[index % PipeGrid.Height]} {index / PipeGrid.Height + 1}"
         where (bool)grid["Correct"]![index]! && $"{Host.Find(name).Get<PipeTile>()!.Type}" != $"{grid["SolvedGrid"]![index]}"
         select name).First();
}
