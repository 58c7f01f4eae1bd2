namespace Quarl.Host;

/// <summary>The letters that an input method still puts together, as in Korean, Chinese and Japanese. Whoever leaves their field keeps them.</summary>
internal sealed class Composition
{
    private string letters = "";

    /// <summary>The letters that were kept last. Some input methods hand them over all the same, and would double them.</summary>
    private string kept = "";

    private bool mayBeHandedOver;

    public bool Lasts => letters != "";

    /// <summary>The letters stay where they stand, and the input method begins anew.</summary>
    public void Keep()
    {
        if (Lasts) (kept, letters, mayBeHandedOver) = (letters, "", true);
    }

    /// <summary>A key goes down, so what is typed from now on is new.</summary>
    public void Part() => mayBeHandedOver = false;

    /// <summary>Takes the letters as they are now, and returns those that are new.</summary>
    public string Renew(string now)
    {
        if (now != "") mayBeHandedOver = false;
        // Others put them behind what is composed next, until that is typed.
        if (kept != "" && now.Length > kept.Length && now.EndsWith(kept, StringComparison.Ordinal)) now = now[..^kept.Length];
        return letters = now;
    }

    /// <summary>Whether a text is typed, and not what was kept already.</summary>
    public bool End(string typed)
    {
        letters = "";
        var isNew = !mayBeHandedOver || typed != kept;
        mayBeHandedOver = false;
        return isNew;
    }
}
