using Quarl.Audio;
using Quarl.Audio.Audiometry;
using static Quarl.Audio.Audiometry.AudiometricCalibration;

namespace Brisel.Testing;

/// <summary>Headphones at the sound box, whose right earphone is 10 dB softer.</summary>
public static class BoxedHeadphones
{
    public static void Calibrate()
    {
        RETSPLManager.DeserializeAll();
        InitiateCalibration(RETSPLManager.GetRETSPL("DD450")!);
        foreach (var (ear, full) in new[] { (AudioChannel.Left, 120), (AudioChannel.Right, 110) })
        {
            PushOscillatorCalibrationValue(60, 1000, ear, full - 60);
            foreach (var set in (CalibrationSet[])[CalibrationSet.PureTone, CalibrationSet.Narrowband, CalibrationSet.Broadband])
            {
                PushCalibrationValue(60, set, 1000, ear, ConvertOscillatorAttenuationToRMS(full - 60));
            }
        }
        FinalizeCalibrationResults();
    }
}
