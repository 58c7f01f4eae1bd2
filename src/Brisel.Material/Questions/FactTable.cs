namespace Brisel.Material;

/// <param name="Level">How few people know it, from 1 to 15.</param>
/// <param name="Parts">What is asked about, the answer, and whatever else the sentences need.</param>
internal sealed record Fact(int Level, string[] Parts, int? Picture = null);

/// <param name="Picture">The number of the picture that is shown with it.</param>
internal sealed record Question(string Topic, int Level, string Text, string Answer, string[] Wrong, string Remark, int? Picture = null);

/// <summary>Facts of one kind, from which questions are made. Each fact's answer is a wrong answer to the others.</summary>
/// <param name="Forwards">Asks for a fact's second part.</param>
/// <param name="Backwards">Asks for its first part, or is empty.</param>
/// <param name="Statement">Tells the fact.</param>
internal sealed record FactTable(string Topic, string Forwards, string Backwards, string Statement, Fact[] Facts)
{
    /// <summary>
    /// Reads tables that stand one below the other. A line without a number begins one: its topic and its sentences, or the topic
    /// alone if its facts are whole questions, each with its answer, three wrong ones and a remark. The other lines begin with a
    /// level.
    /// </summary>
    public static IEnumerable<FactTable> Read(string text) =>
        from block in text.ReplaceLineEndings("\n").Split("\n\n")
        let lines = block.Trim().Split('\n')
        let head = lines[0].Split('|', StringSplitOptions.TrimEntries)
        let facts = lines.Skip(1).SelectMany(ReadFacts).ToArray()
        select head is [var topic, var forwards, var backwards, var statement]
            ? new FactTable(topic, forwards, backwards, statement, facts)
            : new FactTable(head[0], "", "", "", facts);

    public IEnumerable<Question> Ask(Random chance) => Facts.Select((fact, index) =>
    {
        if (Forwards == "") return new Question(Topic, fact.Level, fact.Parts[0], fact.Parts[1], fact.Parts[2..5], fact.Parts[5]);
        // Every second fact is turned round, if only one thing has that answer.
        var answer = Backwards != "" && index % 2 == 1 && Facts.Count(other => other.Parts[1] == fact.Parts[1]) == 1 ? 0 : 1;
        return new Question(
            Topic,
            fact.Level,
            string.Format(answer == 1 ? Forwards : Backwards, fact.Parts),
            fact.Parts[answer],
            FindWrongAnswers(fact, answer, chance),
            string.Format(Statement, fact.Parts),
            fact.Picture);
    });

    /// <summary>Answers to other questions that are about as well known, or numbers that are about as large.</summary>
    private string[] FindWrongAnswers(Fact asked, int answer, Random chance)
    {
        var right = Facts.Where(fact => fact.Parts[1 - answer] == asked.Parts[1 - answer]).Select(fact => fact.Parts[answer]);
        var others = Facts.OrderBy(fact => Distance(fact, asked)).ThenBy(_ => chance.Next()).Select(fact => fact.Parts[answer]);
        return [.. others.Except(right).Take(3)];
    }

    private static int Distance(Fact one, Fact other) =>
        int.TryParse(one.Parts[1], out var number) && int.TryParse(other.Parts[1], out var otherNumber)
            ? Math.Abs(number - otherNumber)
            : Math.Abs(one.Level - other.Level);

    private static IEnumerable<Fact> ReadFacts(string line)
    {
        var space = line.IndexOf(' ');
        var level = int.Parse(line[..space]);
        return
            from entry in line[(space + 1)..].Split("; ")
            let parts = entry.Split(" = ")
            from subject in parts[0].Split(" / ")
            select new Fact(level, [subject, .. parts[1..]]);
    }
}
