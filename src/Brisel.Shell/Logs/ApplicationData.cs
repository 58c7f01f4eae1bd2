namespace Brisel.Shell;

/// <summary>The app as its logs and files name it.</summary>
public static class ApplicationData
{
    public const string Name = "Brisel";

    public const string Version = "2.6.6";
}
