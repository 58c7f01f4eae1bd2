namespace Quarl.Host;

/// <summary>Where the app keeps its files.</summary>
public static class Folders
{
    /// <summary>The app's own folder for everything that must last. It exists.</summary>
    public static string Data => Directory.CreateDirectory(Ambience.Current.DataFolder).FullName;

    /// <summary>Whether a path is that of <see cref="Data"/>, which this doesn't create.</summary>
    public static bool IsData(string path) => path == Path.GetFullPath(Ambience.Current.DataFolder);
}
