/*
 * Checks small helpers that share no state with each other: password hashes, names and paths, byte
 * order, parallel loops, ids and reserved files. Most tests are tables of an input and its
 * expected result. The hash tests also rebuild stored values without the library's own hashing, so
 * that a change of format shows even if hashing and comparing change together.
 */
using System.Collections.Concurrent;
using System.Security.Cryptography;
using Quarl.Utility;
using Quarl.Utility.Compute;

namespace Quarl.Core.Tests;

public class UtilityTests
{
    [Theory]
    [InlineData("", false), InlineData("secret", false), InlineData("contraseña", false), InlineData("contraseña", true)]
    public void A_password_matches_its_own_hash_only(string password, bool isSlow)
    {
        Func<string, string> hashPassword = isSlow ? Cryptography.HashPasswordSlowly : Cryptography.HashPassword;
        var hash = hashPassword(password);

        // Base64 turns 3 bytes into 4 characters: 48 characters are a salt of 16 bytes and a key
        // of 20, and 64 are the same salt and a key of 32.
        Assert.Equal(isSlow ? 64 : 48, hash.Length);
        // A new salt for each call makes two hashes of one password differ, so hashes must be
        // compared with ComparePassword and not as texts.
        Assert.NotEqual(hash, hashPassword(password));
        Assert.True(Cryptography.ComparePassword(password, hash));
        Assert.False(Cryptography.ComparePassword(password + "x", hash));
        // Forty characters are still valid Base64 but decode to only 30 bytes. This and the two
        // texts below must give false and not an exception.
        Assert.False(Cryptography.ComparePassword(password, hash[..40]));
        Assert.False(Cryptography.ComparePassword(password, "?" + hash));
        Assert.False(Cryptography.ComparePassword(password, ""));
    }

    [Fact]
    public void Hashes_made_elsewhere_are_understood()
    {
        byte[] salt = [.. Enumerable.Range(0, 16).Select(i => (byte)i)];
        using var derivation = new HMACSHA1("secret"u8.ToArray());
        // The first block of PBKDF2, by its definition.
        var block = derivation.ComputeHash([.. salt, 0, 0, 0, 1]);
        var key = block;
        // The block computed above is round one, so the loop adds 9,999 more and XORs each into
        // the key. SHA-1 gives 20 bytes, the whole key, so no second block is needed.
        for (var i = 1; i < 10000; i++)
        {
            block = derivation.ComputeHash(block);
            key = [.. key.Zip(block, (one, other) => (byte)(one ^ other))];
        }
        Assert.True(Cryptography.ComparePassword("secret", Convert.ToBase64String([.. salt, .. key])));

        // Made by Python's hashlib with 600,000 rounds of SHA-256.
        Assert.True(Cryptography.ComparePassword("secret", "AAEIRmNBZyxGUDtJWY4KP1AAV3VeLynj/mcpuVNiVXh5idkW4wOlmNK7cmLNaPVS"));
    }

    /// <summary>
    /// Names of dots alone are refused, but dots with a letter pass. The name with a line break at
    /// its end matters because $ in a .NET regular expression also matches just before one.
    /// </summary>
    [Theory]
    [InlineData("Jane Doe (2)", true), InlineData("a.b_c-d!*'", true), InlineData("...a", true)]
    [InlineData("jane#home", false), InlineData("José", false), InlineData("", false), InlineData("a/b", false)]
    [InlineData(".", false), InlineData("..", false), InlineData("...", false), InlineData("jane\n", false)]
    public void User_names_can_be_names_of_folders(string name, bool valid) => Assert.Equal(valid, S3Helpers.IsValidS3Characters(name));

    /// <summary>
    /// Resources must be a whole folder name, so MyResources doesn't count. Only the last extension
    /// goes, and a dot in a folder such as v1.2 stays. On failure the path keeps its value.
    /// </summary>
    [Theory]
    [InlineData("Data/Game/Resources/Audio/beep.wav", "Audio/beep")]
    [InlineData("Resources/a.b.txt", "a.b")]
    [InlineData("Data/Resources/v1.2/readme", "v1.2/readme")]
    [InlineData("Data/MyResources/file.txt", null)]
    public void Resource_paths_begin_below_their_folder(string path, string? expected)
    {
        var converted = path;
        Assert.Equal(expected is not null, ResourceUtility.ConvertToValidResourcePath(ref converted));
        Assert.Equal(expected ?? path, converted);
    }

    [Fact]
    public void Integers_travel_most_significant_byte_first()
    {
        var stream = new MemoryStream();
        using var writer = new BinaryWriter(stream);
        writer.WriteNet(1);
        // The cast selects the two-byte overload, which gives FFFE; as an int, -2 would take four
        // bytes.
        writer.WriteNet((short)-2);
        writer.WriteNet(long.MaxValue);
        Assert.Equal("00000001FFFE7FFFFFFFFFFFFFFF", Convert.ToHexString(stream.ToArray()));

        stream.Position = 0;
        using var reader = new BinaryReader(stream);
        Assert.Equal((1, -2, long.MaxValue), (reader.ReadNetInt32(), reader.ReadNetInt16(), reader.ReadNetInt64()));
        Assert.Throws<EndOfStreamException>(() => reader.ReadNetInt32());
    }

    /// <summary>
    /// The end is exclusive and the last part may be shorter, as 8-10 shows. Seven items at size 4
    /// stay in one part, and an empty range never calls the body.
    /// </summary>
    [Theory]
    [InlineData(0, 0, 4, ""), InlineData(0, 7, 4, "0-7"), InlineData(0, 10, 4, "0-4 4-8 8-10"), InlineData(5, 9, 2, "5-7 7-9")]
    public void A_parallel_loop_covers_its_range_once(int from, int to, int size, string expected)
    {
        var parts = new ConcurrentBag<(int From, int To)>();
        CommonParallel.For(from, to, size, (start, end) => parts.Add((start, end)));
        // Parts finish in any order and the bag keeps none, so they are sorted before the
        // comparison.
        Assert.Equal(expected, string.Join(' ', parts.Order().Select(part => $"{part.From}-{part.To}")));
    }

    [Fact]
    public void Ids_count_up_and_files_are_reserved_once()
    {
        var ids = new IdManager(humanFriendlyIds: false);
        Assert.Equal((int.MinValue + 1, int.MinValue + 2), (ids.GetId(), ids.GetId()));
        // A reset doesn't return to the first start value: counting goes on from 0.
        ids.Reset();
        Assert.Equal(0, ids.GetId());

        Assert.True(ReservedFiles.ReserveFile("a.log"));
        Assert.False(ReservedFiles.ReserveFile("a.log"));
        // Reservations are static and outlive the test, so the name is given back.
        Assert.True(ReservedFiles.UnReserveFile("a.log"));
        Assert.False(ReservedFiles.IsFileReserved("a.log"));
    }
}
