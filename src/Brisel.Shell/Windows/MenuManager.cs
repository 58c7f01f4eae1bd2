using Quarl.Host;

namespace Brisel.Shell;

/// <summary>
/// Shows one window at a time. A window is a scene with a <see cref="ModePanel"/>; whoever opens it names the scene and
/// hands its panel what it needs, so that the shell knows no task by its class.
/// </summary>
public static class MenuManager
{
    private static readonly PerHost<WindowStack> Windows = new(() => new(Engine.Current));

    /// <summary>The name of the window that is shown, or of the one on its way.</summary>
    public static string? Current => Windows.Value.Current;

    /// <summary>The panel of the window that is shown.</summary>
    internal static ModePanel? Panel => Windows.Value.ShownPanel;

    /// <summary>What would be lost if the app ended now, from the shown window down to those that wait below it.</summary>
    public static IEnumerable<UnsavedWork> Unsaved => Windows.Value.Unsaved;

    /// <summary>
    /// Shows a new window in place of the current one. Once its panel has the focus, <paramref name="handOver"/> gives it
    /// what it is opened for.
    /// </summary>
    /// <param name="hideTransition">Shows it at once instead of fading it in.</param>
    public static Task Show<TPanel>(string window, Action<TPanel>? handOver = null, bool hideTransition = false) where TPanel : ModePanel =>
        Windows.Value.Show(window, handOver is null ? null : panel => handOver((TPanel)panel), hideTransition);

    public static Task Show(string window) => Show<ModePanel>(window);

    /// <summary>Keeps the current window as it is, to come back to with <see cref="PopWindowState"/>.</summary>
    public static void PushCurrentWindowState() => Windows.Value.Push();

    /// <summary>Goes back to the window that was kept last; without one, nothing changes.</summary>
    public static void PopWindowState() => Windows.Value.Pop();
}
