/*
 * Pins down how often DurableFile.Rename tries: ten refusals, alternating between two kinds of
 * exception, are overcome by the eleventh try, and an eleventh refusal reaches the caller.
 */
namespace Quarl.Host.Tests;

public sealed class DurableFileTests
{
    [Theory]
    [InlineData(10, true)]
    [InlineData(11, false)]
    public void What_another_program_still_reads_is_renamed_a_little_later(int refusals, bool isRenamed)
    {
        var tries = 0;
        void Move()
        {
            if (tries++ < refusals) throw tries % 2 == 0 ? new IOException() : new UnauthorizedAccessException();
        }
        Assert.Equal(isRenamed, Record.Exception(() => DurableFile.Rename(Move)) is null);
    }
}
