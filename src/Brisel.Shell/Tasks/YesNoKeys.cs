using Quarl.Host;

namespace Brisel.Shell;

/// <summary>The keys for yes and no. Yes is on the left in every task, and so is its arrow: whoever does several never has to learn anew.</summary>
public static class YesNoKeys
{
    public static readonly Key[] Yes = [Key.Y, Key.Left];
    public static readonly Key[] No = [Key.N, Key.Right];
}
