/*
 * Checks how enum members become lists, JSON and stored texts, using an enum with a gap in its
 * numbers, a renamed member and a closing Max.
 */
using System.Text.Json.Serialization;
using Quarl.IO;

namespace Quarl.Data.Tests;

public class EnumUtilityTests
{
    private enum Answer { Yes, [JsonStringEnumMemberName("Not at all")] No = 3, Max }

    [Fact]
    public void The_count_marker_is_left_out_on_request()
    {
        Assert.Equal([Answer.Yes, Answer.No], EnumUtility.ToList<Answer>(ignoreMax: true));
        Assert.Equal(3, EnumUtility.ToList<Answer>(ignoreMax: false).Count);
        // Keys end in the member's number, so No gives opt_3, and values are the names in code,
        // not the stored texts.
        Assert.Equal("""{"opt_0":"Yes","opt_3":"No"}""", EnumUtility.ToJsonObject<Answer>("opt_", ignoreMax: true).ToJsonText());
    }

    [Fact]
    public void A_stored_text_leads_back_to_its_member_and_another_is_told_what_there_is()
    {
        Assert.Equal("Not at all", Answer.No.ToSerializationString());
        Assert.Equal(Answer.No, SerializationManager.Parse<Answer>("Not at all"));
        // Neither the name in code nor its case is forgiven here.
        var fault = Assert.Throws<ParsingException>(() => SerializationManager.Parse<Answer>("no"));
        Assert.Equal("Failed to parse Answer string: \"no\"", fault.Message);
        Assert.Equal("Valid Values: \n\tYes\n\tNot at all", fault.correctiveAction);
    }
}
