using System.Runtime.InteropServices;

namespace Quarl.Host.Platform;

/// <summary>Asks the usual output device of Windows.</summary>
internal sealed class WindowsVolume : SystemVolume
{
    private const int Playback = 0, Multimedia = 1, AnyContext = 23;

    public override float? Read()
    {
        try
        {
            var device = ((IDevices)new Devices()).GetDefault(Playback, Multimedia);
            var volume = (IVolume)device.Activate(typeof(IVolume).GUID, AnyContext, 0);
            return volume.GetMute() ? 0 : volume.GetScalar();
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
        void List();

        IDevice GetDefault(int direction, int role);
    }

    [ComImport, Guid("D666063F-1587-4E43-81F1-B948E807363F"), InterfaceType(ComInterfaceType.InterfaceIsIUnknown)]
    private interface IDevice
    {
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

        [return: MarshalAs(UnmanagedType.Bool)]
        bool GetMute();
    }
}
