/*
 * Lets the settings of a task choose between the standard tapping sequences and typed ones. Both
 * choices end in Create, which builds a new CorsiSequences. The typed text is kept as it is and
 * parsed on each call, and FindFault runs the same parser, so check and use agree.
 */
using Quarl.Parameters;

namespace Brisel.Tasks.Cognitive;

/// <summary>Which sequences a task shows.</summary>
[PropertyGroupInfo(
    "Which sequence to use for the order in which blocks appear. Blocks are ordered from lowest to highest. Blocks are 10, 11, and 12 "
    + "are represented by ABC. Custom sequences override the default ones. If no custom sequence is provided for a length, it will use the "
    + "default instead. Please write as a comma separated list.")]
public interface ISequencesType : IPropertyGroup
{
    CorsiSequences Create();
}

public abstract class DefaultSequencesType : CommonPropertyGroup, ISequencesType
{
    public CorsiSequences Create() => new([]);
}

public abstract class CustomSequencesType : CommonPropertyGroup, ISequencesType, IVerifiedGroup
{
    [MultiLineStringFieldDisplay("Custom Sequences List", "12\n123\n1234\n12ABC")]
    [FieldInfo("One sequence a line, of places 1 to 9, A, B and C. A place twice in a row takes two taps, over half a second apart. Other lengths stay as usual.")]
    public string CustomSequencesString { get; set; } = "";

    /// <summary>
    /// One wrong character empties the whole list: "123, 12Z" yields nothing, so even 123 is
    /// dropped and the standard sequences are used.
    /// </summary>
    public CorsiSequences Create() => new(CorsiSequences.Read(CustomSequencesString, out _));

    public virtual SettingsFault? FindFault()
    {
        CorsiSequences.Read(CustomSequencesString, out var wrong);
        // Names only the first wrong sequence, in capitals: "12 1x 3y" reports 1X.
        return wrong is null ? null : $"{wrong} sequence is not valid because it contains invalid characters.";
    }
}
