using Quarl.Data;
using Quarl.Host;

namespace Quarl.Audio;

/// <summary>Finds the <see cref="IPodDevice"/>, if there is one.</summary>
public static class PodManager
{
    /// <summary>How long a box may take to answer.</summary>
    private static readonly TimeSpan Patience = TimeSpan.FromSeconds(30);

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

    public static bool Initialized => Gate is not null;

    /// <summary>The way through the connected box.</summary>
    internal static PodGate? Gate => Current.Value.Gate;

    /// <summary>
    /// Connects the Pod, or the one made of software where it may take its place. Failures are answers, never exceptions, and so is a box that gives none.
    /// </summary>
    public static async Task<InitializeResult> Initialize()
    {
        var link = Current.Value;
        if (link.Gate is not null) return InitializeResult.Success;
        var (result, pod) = (InitializeResult.NoPairedPodFound, (IPodDevice?)null);
        try
        {
            if (link.Connect is not null) (result, pod) = await link.Connect().WaitAsync(Patience, Time.Provider);
        }
        catch (TimeoutException)
        {
            return InitializeResult.PairedPodCouldNotConnect;
        }
        catch (Exception failure)
        {
            Log.Error("The Pod could not be connected.", failure);
            return InitializeResult.InternalError;
        }

        // Somebody else may have looked for it, too.
        if (link.Gate is not null) return InitializeResult.Success;
        if (result == InitializeResult.NoPairedPodFound && StandardSettings.SoftwarePod.IsOn)
        {
            (result, pod) = (InitializeResult.Success, SoftwarePod.Connect(Engine.Current.Sound));
        }
        if (pod is not null) link.Gate = new(pod);
        return result;
    }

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

        public PodGate? Gate { get; set; }
    }
}
