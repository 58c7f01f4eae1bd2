using Brisel.Tasks.Cognitive.Tests;
using Quarl.Data;
using Quarl.Data.Tests;
using Quarl.IO;

namespace Brisel.EndToEnd;

/// <summary>A study whose server refuses every log, until somebody who looks after the device has seen it.</summary>
public sealed class UploadTests
{
    [Fact]
    public void Whoever_looks_after_the_device_sees_that_uploads_fail_and_sends_them_again()
    {
        var status = 403;
        using var server = new LocalServer(_ => new Reply(status));
        using var device = new NewDevice(1280, 800);
        var host = device.Host;
        device.Press("Unlock");
        Users.Create("Ada");
        PlayerData.LogIn("Ada");
        Administrator.LogIn();
        BaseSettingsMenu.SetSetting("PushLogs", true);
        BaseSettingsMenu.SetSetting("DeviceApplicationAPIEndpoint", server.Url);

        device.Press("Which Way - Arrows", "Start");
        new FlankerParticipant(host).Play();
        host.Await(() => host.Shows("2 records wait to be uploaded"));
        Assert.All(server.Requests, log => Assert.Contains(@"\""Battery\"":\""Which Way - Arrows\""", log.Body));
        device.Press("Settings", "Uploads");
        host.Await(() => host.Shows("403"));

        status = 200;
        device.Press("Try again");
        host.Await(() => host.Shows("All records have been uploaded"));
        Assert.Equal(2, Directory.GetFiles(LogDirectories.UserPermanentDirectory("Ada")).Length);
        device.Press("← Back");
        Assert.False(host.Shows("to be uploaded"));
    }
}
