using Quarl.Host;

namespace Brisel.Shell;

/// <summary>
/// Offers a server again what it hasn't taken, until nothing is left. A battery holds that up, since to read many records could cost a task
/// a frame. Its end is a new beginning: the pauses are short again.
/// </summary>
/// <param name="getPause">How long to wait before a try, counted from 1.</param>
/// <param name="isWaiting">Whether anything is left.</param>
public sealed class Retries(Func<int, TimeSpan> getPause, Func<Task<bool>> isWaiting, Func<Task> send)
{
    private bool isRunning;

    /// <summary>Goes on with it, unless it does already.</summary>
    public async Task GoOnAsync()
    {
        if (isRunning) return;
        isRunning = true;
        try
        {
            for (var tries = 1; BatteryManager.IsRunning || await isWaiting(); tries++)
            {
                await Task.Delay(getPause(tries), Time.Provider);
                if (BatteryManager.IsRunning) tries = 0;
                else await send();
            }
        }
        finally
        {
            isRunning = false;
        }
    }
}
