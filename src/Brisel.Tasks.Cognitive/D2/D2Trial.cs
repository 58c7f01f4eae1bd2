namespace Brisel.Tasks.Cognitive;

/// <summary>A row on the screen, and what the participant has marked in it. Marks are final, and go from left to right.</summary>
/// <param name="State">In which part of the test the row comes.</param>
/// <param name="Number">Its number there, from 0.</param>
internal sealed record D2Trial(string State, int Number, D2Stimulus[] Stimuli, CancellationRow Row)
{
    private readonly HashSet<int> marked = [];

    /// <summary>The place of the last mark; 0 without any.</summary>
    public int LastPlace { get; private set; }

    /// <summary>Milliseconds from the beginning of the row to the last mark; 0 without any.</summary>
    public double LastAge { get; private set; }

    /// <summary>The first target that isn't marked, or null.</summary>
    public int? NextTarget => Enumerable.Range(0, Stimuli.Length).Where(place => Stimuli[place].IsTarget && !IsMarked(place))
        .Select(place => (int?)place).FirstOrDefault();

    public CancellationScore Score => CancellationScore.OfRow(Array.ConvertAll(Stimuli, stimulus => stimulus.IsTarget), marked);

    public bool IsMarked(int place) => marked.Contains(place);

    /// <summary>Marks what stands there, unless a place to its right is marked already.</summary>
    public void Mark(int place, D2Log log)
    {
        log.LogTap(this, place);
        if (place < LastPlace) return;
        marked.Add(place);
        Row.Check(place);
        (LastPlace, LastAge) = (place, Row.Age);
    }
}
