namespace Brisel.Laboratory;

/// <summary>How much of a nested group or a list a form shows.</summary>
public enum SpawningBehavior
{
    /// <summary>A box of its own with everything in it.</summary>
    PropertyFrame = 0,

    /// <summary>Everything in it, inside another box.</summary>
    NestedInternal = 1,

    /// <summary>A box with the choice of the class, and only the titles of the group's lists.</summary>
    ShallowPropertyFrame = 2,

    /// <summary>Inside another box, only the choice of the class; of a list only the titles.</summary>
    ShallowInternal = 3,

    FlatInternal = 4,

    /// <summary>For lists: the titles of the elements.</summary>
    ListTitlesOnly = 5,

    /// <summary>Nothing; the group is completed all the same.</summary>
    NonRendered = 6,

    MAX = 7,
}
