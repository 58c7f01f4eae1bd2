using Quarl.Host;

namespace Quarl.Host.Tests;

public class ChanceTests
{
    [Fact]
    public void A_seed_repeats_the_run_on_every_kind_of_draw()
    {
        object[] Draw()
        {
            Chance.Seed(7);
            var bytes = new byte[4];
            Chance.Shared.NextBytes(bytes);
            return [Chance.Shared.Next(), Chance.Shared.Next(10), Chance.Shared.Next(5, 9), Chance.Shared.NextDouble(), Convert.ToHexString(bytes)];
        }

        Assert.Equal(Draw(), Draw());
    }
}
