namespace Quarl.Host;

/// <summary>Where the app keeps its files.</summary>
public static class Folders
{
    /// <summary>The app's own folder for everything that must last. It exists.</summary>
    public static string Data => Directory.CreateDirectory(Ambience.Current.DataFolder).FullName;
}
