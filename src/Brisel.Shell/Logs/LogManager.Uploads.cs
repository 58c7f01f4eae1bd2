using Quarl.Host;
using Quarl.Web;

namespace Brisel.Shell;

public static partial class LogManager
{
    private static readonly PerHost<Retries> Later = new(() => new(
        // A server that refuses thousands of logs gets all of them each time.
        tries => TimeSpan.FromSeconds(Math.Min(5 * Math.Pow(2, tries - 1), 600)),
        async () => (await WaitingLogs.FindAsync()).Count > 0,
        () => LogFilesTos3.MigrateAll(ApplicationData.Name, () => BatteryManager.IsRunning)));

    /// <summary>For the start of the app: sends the logs that the last run left, and from now on offers again what doesn't arrive.</summary>
    public static void SendWaitingLogs()
    {
        WaitingLogs.Changed += () => _ = Later.Value.GoOnAsync();
        _ = ResumeAsync();

        static async Task ResumeAsync()
        {
            await LogFilesTos3.Resume(ApplicationData.Name, () => BatteryManager.IsRunning);
            // Where no server was set yet, nothing has been tried.
            await Later.Value.GoOnAsync();
        }
    }
}
