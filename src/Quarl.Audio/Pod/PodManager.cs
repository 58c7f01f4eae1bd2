using Quarl.Host;

namespace Quarl.Audio;

/// <summary>Finds the <see cref="IPodDevice"/>, if there is one.</summary>
public static class PodManager
{
    private static readonly PerHost<Link> Current = new(() => new());

    public enum InitializeResult { Success, NoPairedPodFound, PairedPodServiceError, PairedPodCouldNotConnect, ComPortFailed, InternalError }

    /// <summary>
    /// How to reach a Pod on this device: the box, or why there is none. Without it, none is ever found.
    /// </summary>
    public static Func<Task<(InitializeResult Result, IPodDevice? Pod)>>? Connect
    {
        get => Current.Value.Connect;
        set => Current.Value.Connect = value;
    }

    /// <summary>The connected box.</summary>
    public static IPodDevice? Pod => Current.Value.Pod;

    public static bool Initialized => Pod is not null;

    /// <summary>Connects the Pod. Failures are answers, never exceptions.</summary>
    public static async Task<InitializeResult> Initialize()
    {
        var link = Current.Value;
        if (link.Pod is not null) return InitializeResult.Success;
        if (link.Connect is null)
        {
            Log.Info("Current Platform does not support Pod Integration.");
            return InitializeResult.NoPairedPodFound;
        }

        try
        {
            (var result, link.Pod) = await link.Connect();
            return result;
        }
        catch (Exception failure)
        {
            Log.Error("The Pod could not be connected.", failure);
            return InitializeResult.InternalError;
        }
    }

    public static void Release() => Current.Value.Pod = null;

    /// <summary>What to tell the operator.</summary>
    public static string InitializeResultDescription(InitializeResult result)
    {
        switch (result)
        {
            case InitializeResult.Success: return "Succesfully connected to the pod.";
            case InitializeResult.NoPairedPodFound: return "Could not find a paired pod.";
            case InitializeResult.PairedPodServiceError:
                return "Unexpected error when inspecting the pod connection.\n\nTry unpairing and pairing it again.";
            case InitializeResult.PairedPodCouldNotConnect: return "Could not connect to the pod.\n\nCheck if the pod is on and try again.";
            case InitializeResult.ComPortFailed: return "Failed to connect to the pod serial port.";
            case InitializeResult.InternalError: return "Unexpected error while connecting to the Pod.\n\nTry unpairing and pairing it again.";
            default:
                Log.Error($"Unexpected result: {result}");
                return "";
        }
    }

    private sealed class Link
    {
        public Func<Task<(InitializeResult Result, IPodDevice? Pod)>>? Connect { get; set; }

        public IPodDevice? Pod { get; set; }
    }
}
