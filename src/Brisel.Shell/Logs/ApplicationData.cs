namespace Brisel.Shell;

/// <summary>The app as its logs and files name it.</summary>
public static class ApplicationData
{
    public const string Name = "Brisel";

    public static string Version { get; } = typeof(ApplicationData).Assembly.GetName().Version!.ToString(3);
}
