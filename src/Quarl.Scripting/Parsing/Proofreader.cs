using System.Reflection;
using System.Text.RegularExpressions;

namespace Quarl.Scripting;

/// <summary>Something in a script that comes out otherwise than most people read it.</summary>
/// <param name="Advice">What it comes to, and what to write instead.</param>
public sealed record Misreading(TextPosition Position, string Advice);

/// <summary>Reads a script as people do who know arithmetic, and notes where it comes out otherwise.</summary>
internal sealed partial class Proofreader(string text)
{
    /// <summary>In letters. Longer ones would push all else off the desk.</summary>
    private const int LongestQuote = 600;

    private readonly List<Token> tokens = ScriptParser.ReadTokens(text);
    private readonly List<Misreading> found = [];

    /// <summary>Divisions whose rest would be cut off all the same.</summary>
    private readonly HashSet<OperatorToken?> wantedWhole = [];

    /// <summary>The one that listens while a script is bound.</summary>
    [field: ThreadStatic]
    public static Proofreader? Current { get; private set; }

    /// <summary>That of the first line. Of several there, the one that decides about the others.</summary>
    public Misreading? First => found.MinBy(misreading => misreading.Position.Line);

    /// <summary>Binds what is to be read, so that its nodes say what they do.</summary>
    public void Listen(Action bind)
    {
        Current = this;
        try
        {
            bind();
        }
        catch (Exception failure) when (failure is ScriptRuntimeException or ScriptParsingException)
        {
            // It fails there when it runs, too.
        }
        finally
        {
            Current = null;
        }
    }

    public void Check(Chain chain)
    {
        if (!chain.Matters()) return;
        // The parts of a sum may be products.
        Operator[] joins = chain.Order.Contains(Operator.Plus) ? [Operator.Times, Operator.Divide, Operator.Modulo] : [];
        var pieces = new Piece[(chain.Units.Length + 1) / 2];
        for (var i = 0; i < pieces.Length; i++)
        {
            var first = Find(chain.Units[2 * i].FirstToken);
            var join = i == 0 ? Operator.MAX : chain.Units[2 * i - 1].OperatorType;
            pieces[i] = new(join, Array.IndexOf(chain.Order, join), Quote(first, FindLast(first, 1, joins)));
        }
        var (later, sooner) = pieces.Zip(pieces.Skip(1)).First(pair => pair.Second.Rank < pair.First.Rank);
        // The sum would stand there twice.
        var advice = 2 * string.Join(" + ", pieces.Select(piece => piece.Text)).Length > LongestQuote
            ? $". Put brackets wherever you mean it otherwise, as in \"{(joins.Length > 0 ? "(8 - a) + b" : "(a * 100) / b")}\"."
            : $", so this is \"{WriteAsRun(pieces, chain.Order.Length - 1)}\". "
                + $"Write it so, or \"{(joins.Length > 0 ? WriteSum(pieces) : WriteProduct(pieces))}\" if you mean that.";
        Add(chain.Units[0].FirstToken, $"Scripts do {sooner.Join.Symbol()} before {later.Join.Symbol()}{advice}");
    }

    /// <summary>Called with each value that becomes one of another type.</summary>
    public void CheckRest(IValueGetter value, Type type)
    {
        var suffix = type == typeof(double) ? "" : type == typeof(float) ? "f" : type == typeof(decimal) ? "m" : null;
        if (suffix is null || value.Quotient is not { } division || wantedWhole.Contains(division)) return;
        // No other real number goes with it, whatever becomes of the sum.
        if (value.ResultType == typeof(decimal)) suffix = "m";
        Operator[] whole = [Operator.Times, Operator.Divide];
        var place = Find(division);
        var first = FindLast(place, -1, whole);
        var quote = Quote(first, FindLast(place, 1, whole));
        Add(tokens[first],
            "Whole numbers are divided without a rest: 7 / 2 is 3. "
            + $"To get 3.5, write \"1.0{suffix} * {(quote.Length > LongestQuote ? "a / b" : quote)}\".");
    }

    /// <summary>Called with each <c>^</c>, which is the last to be done, and a power only of a real number with a whole one.</summary>
    /// <param name="type">In which it is done, if it can be.</param>
    public void CheckPower(OperatorToken source, Type? type)
    {
        var place = Find(source);
        int first = FindLast(place, -1, []), last = FindLast(place, 1, []);
        var isWhole = type?.IsIntegralType() == true;
        if (type == typeof(bool) || isWhole && tokens[place + 1] is not LiteralToken { Value: 2 }) return;
        if (type is not null && !isWhole && StandsAlone()) return;
        var value = Quote(first, place - 1);
        var power = isWhole ? $"({value} * {value})" : $"Math.Pow({value}, {Quote(place + 1, last)})";
        // Before it is written so, what is said of the sum around it may be false.
        found.Insert(0, new(tokens[first].Position, $"Here, \"{Quote(first, last)}\" doesn't give this power. Write \"{power}\" instead."));

        bool StandsAlone()
        {
            Operator[] sums = [Operator.Plus, Operator.Minus, Operator.Times, Operator.Divide, Operator.Modulo];
            var start = FindLast(place, -1, sums);
            // A power of 1 is 1.
            var isFactorOne = tokens[start] is LiteralToken { Value: 1 or 1.0 }
                && tokens[start + 1] is OperatorToken { OperatorType: Operator.Times or Operator.Divide };
            return FindLast(place, 1, sums) == last && (isFactorOne ? start + 2 : start) == first;
        }
    }

    /// <summary>Called with each call of a method.</summary>
    public void CheckCall(MethodInfo method, InvocationArgument[] arguments, Token source)
    {
        if (method.DeclaringType == typeof(Math) && method.Name is nameof(Math.Floor) or nameof(Math.Truncate))
        {
            wantedWhole.Add((arguments[0].Expression as IValueGetter)?.Quotient);
        }
        if (method.DeclaringType != typeof(Random) || method.Name != nameof(Random.Next)) return;
        int?[] limits = Array.ConvertAll(arguments, argument => (argument.Expression as LiteralToken)?.Value as int?);
        var least = limits.Length == 2 ? limits[0] : 0;
        if (limits is not [.., { } end] || end != least + 1) return;
        var start = limits.Length == 2 ? $"{least}, " : "";
        Add(source,
            $"\"Next({start}{least + 1})\" is always {least}, since its last number is never drawn. "
            + $"To get {least} or {least + 1}, write \"Next({start}{least + 2})\".");
    }

    /// <summary>With brackets around what is done sooner than others expect.</summary>
    /// <param name="rank">Of the operator that is done last.</param>
    private static string WriteAsRun(ReadOnlySpan<Piece> pieces, int rank)
    {
        var result = "";
        for (int first = 0, next; first < pieces.Length; first = next)
        {
            for (next = first + 1; next < pieces.Length && pieces[next].Rank != rank;) next++;
            var part = next == first + 1 ? pieces[first].Text : WriteAsRun(pieces[first..next], rank - 1);
            result += first == 0 ? part : $" {pieces[first].Join.Symbol()} {(next == first + 1 ? part : $"({part})")}";
        }
        return result;
    }

    /// <summary>
    /// As read from left to right, but with the factors first: of whole numbers, 19 / 20 * 100 is to be 95. Whoever divides and multiplies by the
    /// same number wants to be rid of the rest.
    /// </summary>
    private static string WriteProduct(Piece[] pieces)
    {
        var texts = pieces.ToLookup(piece => piece.Join == Operator.Divide, piece => piece.Text);
        var dropsRest = Array.Exists(pieces, piece => piece.Join == Operator.Modulo) || texts[true].Intersect(texts[false]).Any();
        var (result, latest) = (pieces[0].Text, 0);
        foreach (var piece in dropsRest ? pieces.Skip(1) : pieces.Skip(1).OrderBy(piece => piece.Rank))
        {
            if (piece.Rank < latest) result = $"({result})";
            result += $" {piece.Join.Symbol()} {piece.Text}";
            latest = piece.Rank;
        }
        return result;
    }

    /// <summary>With brackets around each difference: questionnaires have many items that are turned round.</summary>
    private static string WriteSum(Piece[] pieces)
    {
        List<string> parts = [];
        for (int first = 0, next; first < pieces.Length; first = next)
        {
            for (next = first + 1; next < pieces.Length && pieces[next].Join == Operator.Minus;) next++;
            var part = string.Join(" - ", pieces[first..next].Select(piece => piece.Text));
            parts.Add(next == first + 1 ? part : $"({part})");
        }
        return string.Join(" + ", parts);
    }

    /// <summary>The last token in a direction that belongs to the same value.</summary>
    /// <param name="joins">The operators that may stand in it, outside brackets.</param>
    private int FindLast(int place, int step, Operator[] joins)
    {
        for (var depth = Enter(tokens[place]); ; place += step)
        {
            var next = tokens[place + step];
            if (depth == 0 && Enter(next) <= 0 && !IsInside(next)) return place;
            depth += Enter(next);
        }

        int Enter(Token token) => step * token.Depth();

        bool IsInside(Token token) => token switch
        {
            OperatorToken { OperatorType: var type } => joins.Contains(type)
                || type is Operator.MemberAccess or Operator.Negate or Operator.BitwiseComplement or Operator.Increment or Operator.Decrement,
            KeywordToken keyword => keyword.Keyword == Keyword.New,
            _ => token is not (SeparatorToken or EOFToken),
        };
    }

    private int Find(Token token) => tokens.FindIndex(other => other.Position == token.Position);

    /// <summary>What the script has from one token to another, on one line and without comments.</summary>
    private string Quote(int first, int last)
    {
        var start = PlaceOf(tokens[first]);
        // A cast begins with its bracket.
        if (tokens[first] is CastingOperationToken) start = text.LastIndexOf('(', start);
        var quote = text[start..GeneralScriptReader.FindEnd(text, PlaceOf(tokens[last]))];
        foreach (var comment in new GeneralScriptReader(quote + ";").GetTokens().OfType<CommentToken>()) quote = quote.Replace($"{comment}", " ");
        return Blanks().Replace(quote, " ");
    }

    private int PlaceOf(Token token)
    {
        var place = 0;
        for (var line = 0; line < token.Position.Line; line++) place = text.IndexOf('\n', place) + 1;
        return place + token.Position.Column;
    }

    [GeneratedRegex(@"\s+")]
    private static partial Regex Blanks();

    private void Add(Token place, string advice) => found.Add(new(place.Position, advice));

    /// <summary>A value with the operator before it.</summary>
    private readonly record struct Piece(Operator Join, int Rank, string Text);
}
