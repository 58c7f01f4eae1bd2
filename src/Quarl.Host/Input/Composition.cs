namespace Quarl.Host;

/// <summary>The letters that an input method still puts together, as in Korean, Chinese and Japanese. Whoever leaves their field keeps them.</summary>
internal sealed class Composition
{
    private string letters = "";

    /// <summary>What was kept last. Some input methods hand it over all the same, and it would stand there twice.</summary>
    private string kept = "";

    /// <summary>The same, for those that leave it behind whatever is composed next.</summary>
    private string behind = "";

    public bool Lasts => letters != "";

    /// <summary>The letters stay where they stand, and the input method begins anew.</summary>
    public void Keep()
    {
        if (Lasts) (kept, behind, letters) = (letters, letters, "");
    }

    /// <summary>A key has gone down. What is typed from now on is new.</summary>
    public void Part() => kept = "";

    /// <summary>Takes the letters as they are now, and returns those that are new.</summary>
    public string Renew(string now)
    {
        if (now != "")
        {
            kept = "";
            if (now.Length + letters.Length > behind.Length && now.EndsWith(behind, StringComparison.Ordinal)) now = now[..^behind.Length];
            else behind = "";
        }
        return letters = now;
    }

    /// <summary>The letters are typed. False for those that were kept already.</summary>
    public bool End(string typed)
    {
        var isNew = typed != kept;
        kept = letters = "";
        return isNew;
    }
}
