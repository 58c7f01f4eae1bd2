/*
 * Asks Windows through COM for the default playback device's level and multiplies it by this
 * program's own level in the mixer. Read hands out the last answer until its time is up, then has
 * Ask fetch a new one. Ask looks the device up anew, so a change of the default device shows at
 * the next look. The nested interfaces describe native function tables to the runtime.
 */
using System.Runtime.InteropServices;

namespace Quarl.Host.Platform;

/// <summary>Asks the usual output device of Windows, and its mixer.</summary>
internal sealed class WindowsVolume : SystemVolume
{
    private const int Playback = 0, Multimedia = 1, AnyContext = 23;

    /// <summary>Milliseconds for which an answer holds, since tasks ask in each frame.</summary>
    private const int Pause = 100;

    private long nextLook;
    private float? latest;

    public override float? Read()
    {
        if (Environment.TickCount64 < nextLook) return latest;
        // Set before asking, and a null is kept like any other answer: without a device, the
        // system is asked again only after the pause.
        nextLook = Environment.TickCount64 + Pause;
        return latest = Ask();
    }

    private static float? Ask()
    {
        try
        {
            var device = ((IDevices)new Devices()).GetDefault(Playback, Multimedia);
            var volume = (IVolume)device.Activate(typeof(IVolume).GUID, AnyContext, 0);
            var own = ((ISounds)device.Activate(typeof(ISounds).GUID, AnyContext, 0)).GetVolume(0, 0);
            // Either mute gives 0. Otherwise the factors multiply: a device at 0.5 and the program
            // at 0.4 give 0.2.
            return volume.GetMute() || own.GetMute() ? 0 : volume.GetScalar() * own.GetScalar();
        }
        catch (COMException)
        {
            return null; // no device is connected
        }
    }

    // The system's own interfaces: only the order of their functions counts, up to the last that we call.
    [ComImport, Guid("BCDE0395-E52F-467C-8E3D-C4579291692E")]
    private class Devices;

    [ComImport, Guid("A95664D2-9614-4F35-A746-DE8DB63617E6"), InterfaceType(ComInterfaceType.InterfaceIsIUnknown)]
    private interface IDevices
    {
        /// <summary>
        /// Not called, but it holds the first place in the table, so that GetDefault lands on the
        /// second.
        /// </summary>
        void List();

        IDevice GetDefault(int direction, int role);
    }

    [ComImport, Guid("D666063F-1587-4E43-81F1-B948E807363F"), InterfaceType(ComInterfaceType.InterfaceIsIUnknown)]
    private interface IDevice
    {
        /// <summary>
        /// Without this, the runtime would expect an object to come as a VARIANT, not as a plain
        /// interface pointer.
        /// </summary>
        [return: MarshalAs(UnmanagedType.IUnknown)]
        object Activate(in Guid type, int context, nint parameters);
    }

    [ComImport, Guid("5CDF2C82-841E-4546-9722-0CF74078229A"), InterfaceType(ComInterfaceType.InterfaceIsIUnknown)]
    private interface IVolume
    {
        void Register();

        void Unregister();

        void CountChannels();

        void SetDecibels();

        void SetScalar();

        void GetDecibels();

        float GetScalar();

        void SetChannelDecibels();

        void SetChannelScalar();

        void GetChannelDecibels();

        void GetChannelScalar();

        void SetMute();

        /// <summary>
        /// A native BOOL has four bytes; COM interop would otherwise read a bool as a VARIANT_BOOL
        /// of two.
        /// </summary>
        [return: MarshalAs(UnmanagedType.Bool)]
        bool GetMute();
    }

    /// <summary>What programs play with a device.</summary>
    [ComImport, Guid("BFA971F1-4D5E-40BB-935E-967039BFBEE4"), InterfaceType(ComInterfaceType.InterfaceIsIUnknown)]
    private interface ISounds
    {
        void GetControl();

        /// <param name="group">0 for whatever this program plays.</param>
        IOwnVolume GetVolume(nint group, int flags);
    }

    [ComImport, Guid("87CE5498-68D6-44E5-9215-6DA47EF883D8"), InterfaceType(ComInterfaceType.InterfaceIsIUnknown)]
    private interface IOwnVolume
    {
        void SetScalar();

        float GetScalar();

        void SetMute();

        [return: MarshalAs(UnmanagedType.Bool)]
        bool GetMute();
    }
}
