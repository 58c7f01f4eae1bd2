using Quarl.Audio;
using Quarl.Audio.Audiometry;
using static Quarl.Audio.Audiometry.AudiometricCalibration;

namespace Brisel.Testing;

/// <summary>Headphones at the sound box, whose right earphone is 10 dB softer.</summary>
public static class BoxedHeadphones
{
    /// <param name="loss">How much softer they are at 8000 Hz than at 1000, in dB.</param>
    public static void Calibrate(double loss = 0)
    {
        RETSPLManager.DeserializeAll();
        InitiateCalibration(RETSPLManager.GetRETSPL("DD450")!);
        foreach (var (ear, frequency, full) in new[]
        {
            (AudioChannel.Left, 1000, 120.0), (AudioChannel.Right, 1000, 110), (AudioChannel.Left, 8000, 120 - loss), (AudioChannel.Right, 8000, 110 - loss),
        })
        {
            PushOscillatorCalibrationValue(30, frequency, ear, full - 30);
            foreach (var set in (CalibrationSet[])[CalibrationSet.PureTone, CalibrationSet.Narrowband, CalibrationSet.Broadband])
            {
                PushCalibrationValue(30, set, frequency, ear, ConvertOscillatorAttenuationToRMS(full - 30));
            }
        }
        FinalizeCalibrationResults();
    }
}
