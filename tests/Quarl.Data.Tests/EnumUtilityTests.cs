using Quarl.IO;
using Quarl.Utility;

namespace Quarl.Data.Tests;

public class EnumUtilityTests
{
    private enum Answer { Yes, No = 3, Max }

    [Fact]
    public void The_count_marker_is_left_out_on_request()
    {
        Assert.Equal([Answer.Yes, Answer.No], EnumUtility.ToList<Answer>(ignoreMax: true));
        Assert.Equal(3, EnumUtility.ToList<Answer>(ignoreMax: false).Count);
        Assert.Equal("""{"opt_0":"Yes","opt_3":"No"}""", EnumUtility.ToJsonObject<Answer>("opt_", ignoreMax: true).ToJsonText());
    }
}
