using System.Security.Cryptography;

namespace Quarl.Utility;

/// <summary>Hashes of passwords for storage: the Base64 text of a random salt and the key derived from it.</summary>
public static class Cryptography
{
    private const int SaltLength = 16;

    /// <summary>For a hash that stays on this device.</summary>
    private static readonly Derivation Usual = new(HashAlgorithmName.SHA1, Rounds: 10_000, KeyLength: 20);

    /// <summary>For a hash that others may get to see: they shouldn't find the password by trying.</summary>
    private static readonly Derivation Slow = new(HashAlgorithmName.SHA256, Rounds: 600_000, KeyLength: 32);

    public static string HashPassword(string password) => Hash(password, Usual);

    /// <summary>Makes a hash that can be kept elsewhere. It takes a noticeable time, as comparing with it does: leave that to <c>Work</c>.</summary>
    public static string HashPasswordSlowly(string password) => Hash(password, Slow);

    /// <summary>Whether a password has this hash, of either kind. A damaged hash is that of no password.</summary>
    public static bool ComparePassword(string password, string passwordHash)
    {
        var hash = new byte[passwordHash.Length];
        if (!Convert.TryFromBase64String(passwordHash, hash, out var length)) return false;
        var derivation = length == SaltLength + Slow.KeyLength ? Slow : Usual;
        if (length < SaltLength + derivation.KeyLength) return false;
        var key = derivation.DeriveKey(password, hash.AsSpan(0, SaltLength));
        return CryptographicOperations.FixedTimeEquals(key, hash.AsSpan(SaltLength, derivation.KeyLength));
    }

    private static string Hash(string password, Derivation derivation)
    {
        var salt = RandomNumberGenerator.GetBytes(SaltLength);
        return Convert.ToBase64String([.. salt, .. derivation.DeriveKey(password, salt)]);
    }

    private sealed record Derivation(HashAlgorithmName Algorithm, int Rounds, int KeyLength)
    {
        public byte[] DeriveKey(string password, ReadOnlySpan<byte> salt) =>
            Rfc2898DeriveBytes.Pbkdf2(password, salt, Rounds, Algorithm, KeyLength);
    }
}
