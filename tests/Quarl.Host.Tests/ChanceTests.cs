/*
 * Seeds the shared generator twice alike and expects the same results from several kinds of draw,
 * including bytes drawn before the others.
 */
namespace Quarl.Host.Tests;

public class ChanceTests
{
    [Fact]
    public void A_seed_repeats_the_run_on_every_kind_of_draw()
    {
        using var host = new HeadlessHost();
        object[] Draw()
        {
            Chance.Seed(7);
            var bytes = new byte[4];
            Chance.Shared.NextBytes(bytes);
            var chance = Chance.Shared;
            return [chance.Next(), chance.Next(10), chance.Next(5, 9), chance.NextDouble(), Convert.ToHexString(bytes)];
        }

        Assert.Equal(Draw(), Draw());
    }
}
