/*
 * Fixes the type rules of ParsingExtensions: which types a target accepts, which type a binary
 * operation works in, and what a collection uses as index, element and initializer item. The two
 * number tests compare a row of characters with the Numbers array by position, so reordering or
 * extending that array means rewriting the rows.
 */
using Quarl.DataStructures.Generic;

namespace Quarl.Scripting.Tests;

public class ParsingExtensionsTests
{
    /// <summary>The types in the order of the columns below.</summary>
    private static readonly Type[] Numbers =
    [
        typeof(sbyte), typeof(byte), typeof(short), typeof(ushort), typeof(char), typeof(int), typeof(uint), typeof(long),
        typeof(ulong), typeof(float), typeof(double), typeof(decimal),
    ];

    /// <summary>An x marks the types that take a value of the type in front.</summary>
    [Theory]
    [InlineData(typeof(sbyte), "x.x..x.x.xxx")]
    [InlineData(typeof(byte), ".xxx.xxxxxxx")]
    [InlineData(typeof(short), "..x..x.x.xxx")]
    [InlineData(typeof(ushort), "...x.xxxxxxx")]
    [InlineData(typeof(char), "...xxxxxxxxx")]
    [InlineData(typeof(int), ".....x.x.xxx")]
    [InlineData(typeof(uint), "......xxxxxx")]
    [InlineData(typeof(long), ".......x.xxx")]
    [InlineData(typeof(ulong), "........xxxx")]
    [InlineData(typeof(float), ".........xx.")]
    [InlineData(typeof(double), "..........x.")]
    [InlineData(typeof(decimal), "...........x")]
    [InlineData(typeof(bool), "............")]
    [InlineData(typeof(string), "............")]
    [InlineData(typeof(DayOfWeek), "............")]
    [InlineData(typeof(NullLiteralToken), "............")]
    public void Numbers_widen_by_themselves(Type source, string takers) => Assert.Equal(
        takers, string.Concat(Numbers.Select(target => target.AssignableOrConvertibleFromType(source) ? 'x' : '.')));

    /// <summary>Letters stand for int, uint, long, ulong, float, double and decimal (m); a dash for none.</summary>
    [Theory]
    [InlineData(typeof(sbyte), "iiiiiill-fdm")]
    [InlineData(typeof(byte), "iiiiiiulUfdm")]
    [InlineData(typeof(short), "iiiiiill-fdm")]
    [InlineData(typeof(ushort), "iiiiiiulUfdm")]
    [InlineData(typeof(char), "iiiiiiulUfdm")]
    [InlineData(typeof(int), "iiiiiill-fdm")]
    [InlineData(typeof(uint), "luluulu" + "lUfdm")]
    [InlineData(typeof(long), "llllllll-fdm")]
    [InlineData(typeof(ulong), "-U-UU-U-Ufdm")]
    [InlineData(typeof(float), "ffffffffffd-")]
    [InlineData(typeof(double), "ddddddddddd-")]
    [InlineData(typeof(decimal), "mmmmmmmmm--m")]
    public void Operations_are_done_in_the_common_type(Type left, string results)
    {
        // Holds only the types an operation may work in. A result such as byte or short would fail
        // the lookup and with it the test, which pins down that small types are promoted.
        var letters = new Dictionary<Type, char>
        {
            [typeof(int)] = 'i',
            [typeof(uint)] = 'u',
            [typeof(long)] = 'l',
            [typeof(ulong)] = 'U',
            [typeof(float)] = 'f',
            [typeof(double)] = 'd',
            [typeof(decimal)] = 'm',
        };

        // A null result means that no common type exists and becomes a dash. For uint the row
        // starts with l because sbyte may be negative and needs long, then u because byte fits
        // into uint. No type covers both ulong and a signed integer, hence the dashes there.
        Assert.Equal(results, string.Concat(Numbers.Select(
            right => ParsingExtensions.GetBinaryPromotedType(left, right) is { } type ? letters[type] : '-')));
    }

    /// <summary>
    /// NullLiteralToken as the source plays the part of the null literal, which fits a reference
    /// type such as string. Conversion goes one way: a List&lt;int&gt; serves as
    /// IEnumerable&lt;int&gt;, not the reverse.
    /// </summary>
    [Theory]
    [InlineData(typeof(object), typeof(int), true)]
    [InlineData(typeof(string), typeof(NullLiteralToken), true)]
    [InlineData(typeof(IEnumerable<int>), typeof(List<int>), true)]
    [InlineData(typeof(List<int>), typeof(IEnumerable<int>), false)]
    [InlineData(typeof(string), typeof(int), false)]
    [InlineData(typeof(int), typeof(DayOfWeek), false)]
    public void Objects_fit_their_own_kind(Type target, Type source, bool fits) =>
        Assert.Equal(fits, target.AssignableOrConvertibleFromType(source));

    /// <summary>
    /// Null means that the type does not offer the feature. Indexing and initializing are
    /// independent: string and Dictionary have an index but take no initializer items, while
    /// HashSet and DepletableBag are the other way round.
    /// </summary>
    [Theory]
    [InlineData(typeof(int[]), typeof(int), typeof(int), typeof(int))]
    [InlineData(typeof(string), typeof(int), typeof(char), null)]
    [InlineData(typeof(Dictionary<string, int>), typeof(string), typeof(int), null)]
    [InlineData(typeof(RingBuffer<bool>), typeof(int), typeof(bool), typeof(bool))]
    [InlineData(typeof(DepletableBag<bool>), null, null, typeof(bool))]
    [InlineData(typeof(HashSet<string>), null, null, typeof(string))]
    [InlineData(typeof(int), null, null, null)]
    public void Collections_tell_their_index_and_items(Type type, Type? index, Type? element, Type? initializerItem) => Assert.Equal(
        (index, element, initializerItem), (type.GetIndexingType(), type.GetIndexingReturnType(), type.GetInitializerItemType()));
}
