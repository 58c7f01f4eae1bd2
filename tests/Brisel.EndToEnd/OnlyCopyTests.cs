/*
 * Checks that OnlyCopy.TryClaim gives the data folder to one holder at a time and otherwise names
 * what stands in the way, which Obstacle finds by making a claim and giving it back at once.
 */
using Quarl.Host;

namespace Brisel.EndToEnd;

public sealed class OnlyCopyTests : IDisposable
{
    private readonly HeadlessHost host = new();

    private static string Claim => Path.Combine(Folders.Data, "running");

    public void Dispose() => host.Dispose();

    [Fact]
    public void The_data_folder_has_one_user_at_a_time()
    {
        // The first claim is still held while Obstacle tries a second one, and is given back
        // before the next line.
        using (OnlyCopy.TryClaim(out _)) Assert.Equal("Brisel is already open", Obstacle());
        Assert.Null(Obstacle());
    }

    [Fact]
    public void A_full_disk_and_a_closed_folder_say_so()
    {
        // A folder in the place of the claim's file keeps that file from being made.
        Directory.CreateDirectory(Claim);
        Assert.Equal("Brisel can't save anything on this device", Obstacle());

        Assert.SkipUnless(OperatingSystem.IsLinux() && File.Exists("/dev/full"), "Needs a device that is always full.");
        Directory.Delete(Claim);
        // What is written to room.new goes through the link to /dev/full, where writes fail for
        // want of space.
        File.CreateSymbolicLink(Path.Combine(Folders.Data, "room.new"), "/dev/full");
        Assert.Equal("The disk of this device is full", Obstacle());
    }

    private static string? Obstacle()
    {
        using var claim = OnlyCopy.TryClaim(out var obstacle);
        // There is either a claim or an obstacle, never both or neither.
        Assert.Equal(claim is null, obstacle is not null);
        return obstacle?.Title;
    }
}
