namespace Quarl.Scripting;

/// <summary>What a script does with the texts that stand in it in quotes: global variables get them, or are compared with them.</summary>
public sealed class GlobalTexts
{
    private readonly List<Token> tokens;
    private readonly Dictionary<string, HashSet<string>?> given = [];
    private readonly List<(string Variable, HashSet<string> Texts, int Place)> compared = [];

    /// <param name="globals">The global variables that the script declares.</param>
    internal GlobalTexts(List<Token> tokens, IEnumerable<KeyInfo> globals)
    {
        this.tokens = tokens;
        var types = globals.ToDictionary(variable => variable.Key, variable => variable.ValueType);
        foreach (var name in types.Keys) given[name] = [];
        for (var i = 1; i < tokens.Count; i++)
        {
            if (tokens[i] is not IdentifierToken { Identifier: var name } || Is(i - 1, Operator.MemberAccess)) continue;
            if (!types.TryGetValue(name, out var type)) continue;
            // An item of a list counts as the list.
            var end = Is(i + 1, Separator.OpenIndexer) ? FindEnd(i + 2) + 1 : i + 1;
            if (FindGiven(i, end, type) is not { } texts) given[name] = null;
            else given[name]?.UnionWith(texts);
            if (IsComparison(end) && IsText(end + 1) && IsLimit(i - 1) && IsLimit(end + 2)) Compare(name, end, TextAt(end + 1));
            else if (IsComparison(i - 1) && IsText(i - 2) && IsLimit(i - 3) && IsLimit(end)) Compare(name, i - 1, TextAt(i - 2));
            var isSwitch = Is(end, Separator.CloseParen) && tokens[i - 1] is SeparatorToken && tokens[i - 2] is KeywordToken { Keyword: Keyword.Switch };
            if (isSwitch) CompareCases(name, end + 2);
        }
    }

    /// <summary>All texts that the script may give to each of its variables; null where nobody can know.</summary>
    public IReadOnlyDictionary<string, HashSet<string>?> Given => given;

    /// <summary>The texts with which it compares variables. Where one comparison has several, it is enough if one of them fits.</summary>
    public IEnumerable<(string Variable, HashSet<string> Texts)> Compared => compared.Select(comparison => (comparison.Variable, comparison.Texts));

    /// <summary>What a variable may get where it is named.</summary>
    /// <param name="end">What follows it, or its item.</param>
    private List<string>? FindGiven(int place, int end, Type type)
    {
        var isWhole = end == place + 1;
        if (Is(end, Operator.Assignment)) return isWhole ? FindValues(end + 1) : null;
        if (Is(end, Operator.PlusEquals) || tokens[place - 1] is KeywordToken { Keyword: Keyword.Ref or Keyword.Out }) return null;
        // Whoever gets a whole list may change it.
        var isOnlyRead = type == typeof(string) || !isWhole || tokens[place - 1] is TypeToken or KeywordToken { Keyword: Keyword.In }
            || Is(end, Operator.MemberAccess) && tokens[end + 1] is IdentifierToken { Identifier: "Count" or "Contains" or "IndexOf" };
        return isOnlyRead ? [] : null;
    }

    /// <summary>The text that a statement assigns, or those among which it chooses.</summary>
    private List<string>? FindValues(int place)
    {
        List<string> texts = [];
        while (!IsText(place) || !Is(place + 1, Separator.Semicolon))
        {
            place = FindEnd(place, Operator.Ternary);
            if (!Is(place, Operator.Ternary) || !IsText(place + 1) || !Is(place + 2, Separator.Colon)) return null;
            texts.Add(TextAt(place + 1));
            place += 3;
        }
        return [.. texts, TextAt(place)];
    }

    private void Compare(string variable, int place, string text)
    {
        if (text == "") return;
        // One of several is enough in "x == a || x == b", and in "x != a && x != b".
        var (comparison, join) = Is(place, Operator.IsEqualTo) ? (Operator.IsEqualTo, Operator.Or) : (Operator.IsNotEqualTo, Operator.And);
        var last = compared.FindLast(other => other.Variable == variable && Is(other.Place, comparison));
        if (last.Texts is not null && FindJoin(last.Place, place) == join) last.Texts.Add(text);
        else compared.Add((variable, [text], place));
    }

    /// <param name="place">Where the cases of a switch begin.</param>
    private void CompareCases(string variable, int place)
    {
        for (var depth = 0; depth >= 0; depth += tokens[place++].Depth())
        {
            if (depth > 0 || tokens[place] is not KeywordToken { Keyword: Keyword.Case } || !IsText(place + 1) || TextAt(place + 1) == "") continue;
            // Several cases may lead to the same statements.
            if (compared.Count > 0 && compared[^1].Place == place - 3) compared[^1] = (variable, [.. compared[^1].Texts, TextAt(place + 1)], place);
            else compared.Add((variable, [TextAt(place + 1)], place));
        }
    }

    /// <summary>The operator that joins what stands at two places, if it is a logical one.</summary>
    private Operator FindJoin(int first, int second)
    {
        var (depth, lowest, join) = (0, 0, default(Operator));
        for (var i = first; i < second; i++)
        {
            depth += tokens[i].Depth();
            if (depth < lowest) (lowest, join) = (depth, default);
            else if (depth > lowest || tokens[i].Depth() < 0) continue;
            else if (tokens[i] is SeparatorToken) join = Operator.MAX;
            // The enumeration has the looser ones later.
            else if (tokens[i] is OperatorToken { OperatorType: >= Operator.And and <= Operator.Ternary and var found } && found > join) join = found;
        }
        return join;
    }

    /// <summary>Where a statement ends, or the brackets in which a place lies.</summary>
    /// <param name="sooner">An operator that ends the search, too.</param>
    private int FindEnd(int place, Operator sooner = Operator.MAX)
    {
        for (var depth = 0; ; place++)
        {
            if (depth == 0 && (Is(place, sooner) || Is(place, Separator.Semicolon) || tokens[place].Depth() < 0)) return place;
            depth += tokens[place].Depth();
        }
    }

    private bool Is(int place, Operator operatorType) => tokens[place] is OperatorToken token && token.OperatorType == operatorType;

    private bool Is(int place, Separator separator) => tokens[place] is SeparatorToken token && token.Separator == separator;

    private bool IsComparison(int place) => Is(place, Operator.IsEqualTo) || Is(place, Operator.IsNotEqualTo);

    private bool IsText(int place) => tokens[place] is LiteralToken<string>;

    private string TextAt(int place) => ((LiteralToken<string>)tokens[place]).Value.ToString()!;

    /// <summary>Whether nothing stands there that binds tighter than a comparison.</summary>
    private bool IsLimit(int place) => tokens[place] is SeparatorToken or KeywordToken
        or OperatorToken { OperatorType: Operator.Assignment or Operator.And or Operator.Or or Operator.Ternary };
}
