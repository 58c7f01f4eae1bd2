using System.Collections.Concurrent;
using System.Reflection;

namespace Quarl.Parameters;

/// <summary>A group class and what its marks say, read once.</summary>
internal sealed class GroupType
{
    public const BindingFlags OwnMembers =
        BindingFlags.Public | BindingFlags.NonPublic | BindingFlags.Instance | BindingFlags.DeclaredOnly;

    private static readonly ConcurrentDictionary<Type, GroupType> Known = new();

    private readonly FieldDisplayAttribute[] displays;
    private readonly Dictionary<string, string> infos = [];
    private readonly RunsWithAttribute? runsWith;

    private GroupType(Type type)
    {
        List<GroupMember> all = [];
        List<FieldDisplayAttribute> displays = [];
        HashSet<string> names = [];
        for (var level = type; level is not null && level != typeof(object); level = level.BaseType)
        {
            GroupMember[] own = [.. level.GetProperties(OwnMembers).Where(IsMember).OrderBy(property => property.MetadataToken)
                .Where(property => names.Add(property.Name)).Select(GroupMember.Of)];
            all.AddRange(own);
            displays.AddRange(level.GetCustomAttributes<FieldDisplayAttribute>(false));
            displays.AddRange(level.GetCustomAttributes<NumberDisplaysAttribute>(false).SelectMany(mark => mark.Displays));
            displays.AddRange(own.SelectMany(member => member.Displays));
            foreach (var info in level.GetCustomAttributes<FieldInfoAttribute>(false)) infos.TryAdd(info.FieldName, info.Text);
            foreach (var member in own)
                if (member.Info is { } text) infos.TryAdd(member.ItemTitle ?? member.InitializableField, text);
        }

        All = [.. all];
        Members = [.. all.Where(member => member.Property.GetMethod!.IsPublic)];
        this.displays = [.. displays];
        ChoiceTitle = type.GetCustomAttribute<PropertyChoiceTitleAttribute>(true);
        GroupTitle = Deep<PropertyGroupTitleAttribute>(type);
        GroupInfo = Deep<PropertyGroupInfoAttribute>(type);
        IsTaskGroupTerminator = type.IsDefined(typeof(TaskGroupTerminatorAttribute), true);
        runsWith = type.GetCustomAttribute<RunsWithAttribute>(true);
        TakesTitleOfParameter = type.IsDefined(typeof(ExtractPropertyGroupTitleAttribute), true);
    }

    /// <summary>The public properties: those of the class itself first, then those of each base class.</summary>
    public GroupMember[] Members { get; }

    /// <summary>All properties, also those that aren't public: those of the class itself first, then those of each base class.</summary>
    public GroupMember[] All { get; }

    public PropertyChoiceTitleAttribute? ChoiceTitle { get; }

    public PropertyGroupTitleAttribute? GroupTitle { get; }

    public PropertyGroupInfoAttribute? GroupInfo { get; }

    /// <summary>All that the group's document can hold, with the version that a file notes in its outermost one.</summary>
    public IReadOnlySet<string> StoredNames => field ??= new HashSet<string>(
    [
        "Type", "Keys", "Version",
        .. Members.SelectMany(member => new[] { member.InputField, member.ItemTitle, member.OutputKey, member.List?.FieldName }).OfType<string>(),
        .. Members.Where(member => member.IsGroup).Select(member => member.Property.GetGroupSerializationName()),
    ]);

    public bool IsTaskGroupTerminator { get; }

    public bool TakesTitleOfParameter { get; }

    public static GroupType Of(Type type) => Known.GetOrAdd(type, static type => new GroupType(type));

    public static GroupType Of(IPropertyGroup group) => Of(group.GetType());

    /// <summary>The display of a field: the one declared nearest to the class itself.</summary>
    public FieldDisplayAttribute? DisplayOf(string fieldName) => Array.Find(displays, display => display.FieldName == fieldName);

    /// <summary>What a field does, as the class nearest to this one says it. The only value of a group does what the group is for.</summary>
    public string? InfoOf(string fieldName) =>
        infos.GetValueOrDefault(fieldName) ?? (fieldName == nameof(SimpleValueStore<>.Value) ? GroupInfo?.Text : null);

    /// <summary>The limits of a number whose field takes more than its task.</summary>
    public RunsWithAttribute? DoableOf(PropertyInfo field) =>
        GroupMember.Of(field).RunsWith ?? (field.Name == nameof(SimpleValueStore<>.Value) ? runsWith : null);

    // Explicit implementations of interfaces (with a point in their name) repeat a property that the class has anyway.
    private static bool IsMember(PropertyInfo property) =>
        property.GetMethod is not null && property.GetIndexParameters().Length == 0 && !property.Name.Contains('.');

    /// <summary>The mark of the class or its nearest base, else that of an interface.</summary>
    private static T? Deep<T>(Type type) where T : Attribute =>
        type.GetCustomAttribute<T>(true)
        ?? type.GetInterfaces().Select(face => face.GetCustomAttribute<T>(false)).FirstOrDefault(mark => mark is not null);
}
