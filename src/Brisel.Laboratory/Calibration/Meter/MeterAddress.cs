using System.Globalization;
using Brisel.Shell;
using Quarl.Host;

namespace Brisel.Laboratory;

/// <summary>Where a sound level meter is found: four numbers, and nothing else that an address could lead to.</summary>
public readonly record struct MeterAddress(byte A, byte B, byte C, byte D)
{
    /// <summary>Whether what is sent there stays within the building. The meter takes passwords unprotected.</summary>
    public bool IsLocal => (A, B) is (10 or 127, _) or (172, >= 16 and <= 31) or (192, 168) or (169, 254);

    /// <summary>Asks the operator, where others could read the password on its way.</summary>
    public async Task<bool> MayGetPassword() => IsLocal || await ModalDialog.Ask(
        "Send the password out of this network?",
        $"{this} is not in the local network. The meter takes its password unprotected, so that others could read it on the way.",
        "Send it", "Cancel");

    public static MeterAddress? Read(string text)
    {
        var numbers = Digits.ToPlain(text).Split('.').Select(part =>
            int.TryParse(part, NumberStyles.Integer, CultureInfo.InvariantCulture, out var number) && number is >= 0 and <= 255 ? (byte?)number : null);
        return numbers.ToArray() is [{ } a, { } b, { } c, { } d] ? new(a, b, c, d) : null;
    }

    public override string ToString() => $"{A}.{B}.{C}.{D}";
}
