/*
 * Checks extension methods and small containers against literal results, mostly at the edges:
 * empty lists, duplicates, clamped numbers, unreadable text. The tests share no fields, so their
 * order does not matter. Where a result is random, a test repeats the call until chance hardly
 * counts, or compares with a second generator of the same seed.
 */
using System.Numerics;
using System.Text.Json.Nodes;
using Quarl.DataStructures;
using Quarl.Extensions;
using Quarl.Extensions.Linq;
using Quarl.Host;
using Quarl.Utility;

namespace Quarl.Core.Tests;

public class ExtensionTests
{
    [Fact]
    public void A_shuffle_reaches_every_order_about_equally_often()
    {
        using var host = TestHost.Start();
        var orders = Enumerable.Range(0, 6000).Select(_ => string.Concat("abc".Shuffled())).CountBy(order => order).ToList();

        // CountBy has no entry for an order that never came up, so the frequencies alone would not
        // show a missing one. 6000 shuffles over 3! = 6 orders give about 1000 each, with a
        // standard deviation near 29.
        Assert.Equal(6, orders.Count);
        Assert.All(orders, order => Assert.InRange(order.Value, 800, 1200));
    }

    [Fact]
    public void A_shuffle_with_a_generator_draws_once_for_each_element()
    {
        var random = new Random(5);
        new List<int> { 1, 2, 3 }.Shuffle(random);
        var twin = new Random(5);
        // Brings the twin as far as three draws lead. One draw more or less in Shuffle would shift
        // the sequence, and the next values would differ.
        for (var i = 0; i < 3; i++) twin.Next(i, 3);
        Assert.Equal(twin.Next(), random.Next());
    }

    [Fact]
    public void Random_values_leave_out_the_excluded_ones()
    {
        List<string> list = ["a", "b", "c"];

        // The numbers are indices to leave out. The repeated 2 and the 9 beyond the end must not
        // count as further exclusions: index 1 remains.
        Assert.All(Enumerable.Range(0, 50), _ => Assert.Equal("b", list.RandomValue([0, 2, 2, 9])));
        Assert.Null(list.RandomValue([0, 1, 2]));
        Assert.Null(new List<string>().RandomValue());
    }

    /// <summary>
    /// An exact match among duplicates need not be the last one: 2 stands at indices 1 to 3 and the
    /// answer is 2, the middle of the array. Without a match, 2.5 gives 3, and a value below the
    /// first element gives -1.
    /// </summary>
    [Theory]
    [InlineData(0.5, -1), InlineData(1, 0), InlineData(2, 2), InlineData(2.5, 3), InlineData(3, 4), InlineData(9, 4)]
    public void The_lower_bound_is_the_last_element_not_above(double value, int expected)
    {
        Assert.Equal(expected, new[] { 1.0, 2, 2, 2, 3 }.BinarySearchLowerBound(value));
        Assert.Equal(expected, new[] { 1f, 2, 2, 2, 3 }.BinarySearchLowerBound((float)value));
    }

    /// <summary>
    /// No values give 1, and a negative product under an even root gives NaN. Multiplying the three
    /// 1e300 would overflow and the three 1e-300 would underflow to 0, yet the mean must come out.
    /// Comparing 13 digits as text allows for rounding and lets NaN equal NaN.
    /// </summary>
    [Theory]
    [InlineData(4, 2.0, 8.0)]
    [InlineData(1)]
    [InlineData(-3, -3.0)]
    [InlineData(double.NaN, -3.0, 3.0)]
    [InlineData(0, 5.0, 0.0)]
    [InlineData(1e300, 1e300, 1e300, 1e300)]
    [InlineData(1e-300, 1e-300, 1e-300, 1e-300)]
    public void The_geometric_mean_stays_in_range(double expected, params double[] values) =>
        Assert.Equal($"{expected:G13}", $"{values.GeometricMean():G13}");

    [Fact]
    public void Lists_answer_small_questions()
    {
        List<int> list = [4, 1, 4, 7];

        Assert.Equal((7, 1, 0), (list.Max(), list.Min(), new List<int>().Max()));
        Assert.Equal("4,1,4,7", list.Join());
        // The value is (19 * 31 + 1) * 31 + 2, so it depends on the order of the elements.
        Assert.Equal(18292, new List<int> { 1, 2 }.GetSequenceHashCode());
        // Takes out both 4s, which is why [1, 7] is left below.
        Assert.True(list.SetSub(4));
        Assert.False(list.SetAdd(1));
        Assert.Equal([1, 7], list);
        // The second argument is an exclusive end, not a count as in List.GetRange.
        Assert.Equal([1, 2], new[] { 0, 1, 2, 3 }.GetRange(1, 3));
        Assert.Equal([1, 2, 3], new[] { 0, 1, 2, 3 }.GetRange(1));
    }

    [Fact]
    public void Json_is_read_leniently()
    {
        var array = JsonNode.Parse("""[1.9, -1.9, true, "7", null, 1e12, "1,5", "1.5"]""")!.AsArray();

        // Fractions are cut towards zero, 1e12 is clamped, and null or "1,5" becomes 0. The list
        // keeps its length, so indices still match the array.
        Assert.Equal([1, -1, 1, 7, 0, int.MaxValue, 0, 1], array.JsonArrayToIntList());
        Assert.Equal([null, null, null, "7", null, null, "1,5", "1.5"], array.JsonArrayToStringList());
        Assert.Equal(1.5f, array.JsonArrayToFloatList()[^1]);

        var json = new JsonObject { ["number"] = 3 };
        Assert.Empty(json.TryGetArray("number"));
        Assert.Empty(json.TryGetArray("missing"));
        // Asking for the missing key has left it in the object with a null, while the number under
        // the other key is untouched.
        Assert.Equal("""{"number":3,"missing":null}""", json.ToJsonString());
        Assert.Equal("""{"a":[1],"number":3,"missing":null}""",
            JsonUtility.CombineJsonObjects(new JsonObject { ["a"] = new JsonArray(1) }, json).ToJsonString());
    }

    [Fact]
    public void Integer_containers_read_back_and_compare_by_value()
    {
        var container = new IntListContainer(new JsonArray(7, 3, 5.0, 3, 9));
        container.RemoveValuesBelowValue(5);

        Assert.Equal("[7,5,9]", container.JsonArray.ToJsonString());
        Assert.True(container.Equals(new List<int> { 7, 5, 9 }));
        Assert.Equal(container, container.Clone);
        // False because 8 is not there, but the 7 is removed all the same, so the count falls from
        // 3 to 2.
        Assert.False(container.Remove(new IntListContainer([7, 8])));
        Assert.Equal(2, container.Count);
        Assert.All(new JsonArray[] { [1, 2.5], [1, "2"], [1, null] }, json =>
            Assert.Throws<ArgumentException>(() => new IntListContainer(json)));
    }

    [Fact]
    public void Enumeration_containers_are_stored_by_name()
    {
        var names = new EnumSerialization();
        foreach (var day in Enum.GetValues<DayOfWeek>()) Assert.True(names.AddEnumToDic(day));
        var container = new EnumListContainer<DayOfWeek>([DayOfWeek.Friday, DayOfWeek.Monday]);

        var json = new List<EnumListContainer<DayOfWeek>> { container }.EnumListContainerListToJsonArray();
        Assert.Equal("""[["Friday","Monday"]]""", json.ToJsonString());
        Assert.Equal([container], json.JsonArrayToEnumListContainerList<DayOfWeek>(names));
        Assert.False(container.Equals(new List<int> { 5, 1 }));
        // Names are looked up in the dictionary filled above, so a name not registered there
        // throws.
        Assert.Throws<KeyNotFoundException>(() => new EnumListContainer<DayOfWeek>(new JsonArray("Someday"), names));
    }

    [Fact]
    public void Vectors_turn_counter_clockwise()
    {
        var turned = new Vector2(1, 0).Rotate(90);
        Assert.Equal((0f, 1f), (MathF.Round(turned.X, 6), turned.Y));
    }

    [Fact]
    public void Colours_are_stored_as_hexadecimal_text()
    {
        Color[] colors = [new(1, 0.5f, 0), new(2, -1, 0)];

        var json = colors.ColorListToJsonArray();
        // 0.5 * 255 = 127.5 is stored as 80, which is 128, and therefore reads back as 128 / 255.
        // Components outside 0 to 1 are clamped, and the last pair is the alpha.
        Assert.Equal("""["0xFF8000FF","0xFF0000FF"]""", json.ToJsonString());
        Assert.Equal([new(1, 128 / 255f, 0), new(1, 0, 0)], json.JsonArrayToColorList());
        Assert.Throws<ArgumentOutOfRangeException>(() => "0xFF0000".HexToColor());
        Assert.Throws<FormatException>(() => "0xFF00ZZFF".HexToColor());
    }

    [Theory]
    [InlineData(0, 0, true, true), InlineData(90, 90, true, false), InlineData(-5, 0, true, false)]
    [InlineData(100, 50, false, false), InlineData(-10, 50, true, false), InlineData(-11, 50, false, false)]
    public void A_row_shows_as_far_as_its_corners_lie_in_the_window(float x, float y, bool partly, bool fully)
    {
        var window = new Node().At(Vector2.Zero, Vector2.Zero, new(100));
        // Adding half the row's size makes x and y its lower corner. The window reaches from 0 up
        // to but not including 100: at -10 the far corner lies on 0 and counts, at 90 it lies on
        // 100 and does not.
        var row = window.Add("Row").At(Vector2.Zero, new(x + 5, y + 5), new(10));

        Assert.Equal((partly, fully), (window.IsChildVisible(row), window.IsChildFullyVisible(row)));
    }

    [Fact]
    public void Texts_are_encoded_for_addresses()
    {
        Assert.Equal("a%20%2B~%C3%A9", "a +~é".Encode());
        Assert.Equal("a +~é", "a%20%2B~%C3%A9".Decode());
        Assert.Equal("-1.5", (-1.5).Encode());
    }
}
