using Quarl.Parameters;
using Quarl.Parameters.Exceptions;

namespace Brisel.Stimuli;

internal static class Refusals
{
    /// <summary>Says that a group's settings can't sound. The operator reads which group it is.</summary>
    public static ParameterizedCompositionException Refuse(this IPropertyGroup group, string reason) =>
        new(reason, group.GetGroupPath(false));
}
