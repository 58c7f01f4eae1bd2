using Quarl.Host;

namespace Brisel.EndToEnd;

public class OnlyCopyTests
{
    [Fact]
    public void The_data_folder_has_one_user_at_a_time()
    {
        using var host = new HeadlessHost();
        using (OnlyCopy.TryClaim()) Assert.Null(OnlyCopy.TryClaim());
        using var next = OnlyCopy.TryClaim();
        Assert.NotNull(next);
    }
}
