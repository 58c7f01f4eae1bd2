namespace Quarl.IO;

/// <summary>What became of something that was to be saved under a name.</summary>
public enum SaveDataResult
{
    SavedNew,
    Overwritten,
    OverwriteLocked,

    /// <summary>The name is taken: ask before replacing.</summary>
    OverwriteQuery,
    None,
}
