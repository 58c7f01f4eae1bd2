using Quarl.Data;

namespace Brisel.Shell;

/// <summary>The hand that a participant writes with. It is their own setting, once somebody has asked them.</summary>
public static class WritingHand
{
    private const string LeftHanded = "LeftHanded";

    public static bool IsKnown => PlayerData.HasKey(LeftHanded);

    public static bool IsLeft
    {
        get => PlayerData.GetBool(LeftHanded, false);
        set
        {
            PlayerData.SetBool(LeftHanded, value);
            PlayerData.Save();
        }
    }
}
