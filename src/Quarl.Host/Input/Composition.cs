namespace Quarl.Host;

/// <summary>The letters that an input method still puts together, as in Korean, Chinese and Japanese. Whoever leaves their field keeps them.</summary>
internal sealed class Composition
{
    /// <summary>A key that ends a composition comes within so many seconds after it.</summary>
    private const double AtOnce = 0.05;

    private string letters = "";

    /// <summary>The letters that were taken back last, and when.</summary>
    private (string Letters, double Time) gone = ("", double.NegativeInfinity);

    /// <summary>What was kept last. Some input methods hand it over all the same, and it would stand there twice.</summary>
    private string kept = "";

    /// <summary>Others leave all that was kept behind whatever is composed next, until that is typed.</summary>
    private string behind = "";

    public bool Lasts => letters != "";

    /// <summary>The letters stay where they stand, and the input method begins anew.</summary>
    public void Keep()
    {
        if (Lasts) (kept, behind, letters) = (letters, letters + behind, "");
    }

    /// <summary>A key has gone down. What is typed from now on is new.</summary>
    public void Part() => kept = "";

    /// <summary>Takes the letters as they are now, and returns those that are new.</summary>
    public string Renew(string now)
    {
        if (now != "") kept = "";
        if (now.Length + letters.Length > behind.Length && now.EndsWith(behind, StringComparison.Ordinal)) now = now[..^behind.Length];
        else behind = "";
        if (now == "" && Lasts) gone = (letters, Time.Real);
        return letters = now;
    }

    /// <summary>
    /// The control key has gone down. An input method types its letters then, but SDL takes no text while that key is held: returns those
    /// that got lost so.
    /// </summary>
    public string Recover()
    {
        kept = Time.Real - gone.Time < AtOnce ? gone.Letters : "";
        gone.Letters = "";
        return kept;
    }

    /// <summary>The letters are typed. False for those that were kept already.</summary>
    public bool End(string typed)
    {
        var isNew = typed != kept;
        kept = letters = gone.Letters = "";
        return isNew;
    }
}
