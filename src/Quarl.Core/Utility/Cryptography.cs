using System.Security.Cryptography;

namespace Quarl.Utility;

/// <summary>Hashes of passwords for storage: the Base64 text of a random salt and the key derived from it.</summary>
public static class Cryptography
{
    private const int SaltLength = 16;
    private const int KeyLength = 20;
    private const int Iterations = 10_000;

    public static string HashPassword(string password)
    {
        var salt = RandomNumberGenerator.GetBytes(SaltLength);
        return Convert.ToBase64String([.. salt, .. DeriveKey(password, salt)]);
    }

    /// <summary>Whether a password has this hash. A damaged hash is that of no password.</summary>
    public static bool ComparePassword(string password, string passwordHash)
    {
        var hash = new byte[passwordHash.Length];
        if (!Convert.TryFromBase64String(passwordHash, hash, out var length) || length < SaltLength + KeyLength) return false;
        var key = DeriveKey(password, hash.AsSpan(0, SaltLength));
        return CryptographicOperations.FixedTimeEquals(key, hash.AsSpan(SaltLength, KeyLength));
    }

    private static byte[] DeriveKey(string password, ReadOnlySpan<byte> salt) =>
        Rfc2898DeriveBytes.Pbkdf2(password, salt, Iterations, HashAlgorithmName.SHA1, KeyLength);
}
