using System.Reflection;
using Brisel.Stimuli.Transforms;
using Quarl.Parameters;

namespace Brisel.Stimuli;

/// <summary>
/// A target and its standard are to differ in what the answers lead. This finds what else somebody has changed in only one of the two, so that people
/// go by that.
/// </summary>
internal static class UnlikeSettings
{
    public static async Task<string?> FindFault(RehearsedTest test)
    {
        // Where nobody has to guess, other sounds may be there to be refused.
        if (!test.NeedsDifference || test.Trials.Count == 1 || test.Settings.GuessRate == 0 || FindPair(test.Settings) is not var (target, other, led)) return null;
        var standards = led.FindStandards().Distinct().ToArray();
        string[] differing = [.. FindDifferences(target, other).Select(difference => difference.Title)];
        if (differing.Length == 0 || standards.Length == 0 || await IsEqualWith(_ => false) || !await IsEqualWith(_ => true)) return null;

        List<string> heard = [];
        foreach (var (place, title) in differing.Index())
        {
            if (differing.Length == 1 || !await IsEqualWith(settled => settled != place)) heard.Add($"\"{title}\"");
        }
        return heard.Count == 0 ? null
            : $"\"{target.ItemTitle}\" and \"{other.ItemTitle}\" also differ in {string.Join(" and ", heard)}, so people can go by that. Give both the same.";

        // Whether the target equals its standard once it has some of its other settings, too.
        async Task<bool> IsEqualWith(Func<int, bool> settles)
        {
            var changed = test.Settings.Clone();
            var (sound, standardSound, _) = FindPair(changed)!.Value;
            foreach (var (place, difference) in FindDifferences(sound, standardSound).ToArray().Index())
            {
                if (settles(place)) difference.Settle();
            }
            foreach (var standard in standards)
            {
                if (await test.EqualsStandards(0, standard, changed)) return true;
            }
            return false;
        }
    }

    /// <summary>A sound in which the answers lead the only value, and the only one of its kind that plays in its place.</summary>
    private static (StimulusBase Target, StimulusBase Standard, IControlled Led)? FindPair(AssessmentInfo test)
    {
        if (test.GetAll<IControlled>().ToArray() is not [var led] || led.GetAbove<StimulusBase>() is not { } target || target.AppliesTo(false)) return null;
        var standards = test.StimulusCollection.Stimuli.FindAll(sound => sound.GetType() == target.GetType() && sound.AppliesTo(false));
        return standards is [var standard] && !standard.AppliesTo(true) ? (target, standard, led) : null;
    }

    /// <summary>
    /// The settings that differ. Names and switches don't count, nor does what holds the value that is led. What chance decides is mostly there so that
    /// nobody can go by it, also where only one of the two has it.
    /// </summary>
    private static IEnumerable<Difference> FindDifferences(IPropertyGroup target, IPropertyGroup standard)
    {
        foreach (var field in target.GetInputFieldProperties().Where(field => field.PropertyType != typeof(bool)))
        {
            if (Equals(field.GetValue(target), field.GetValue(standard))) continue;
            // In a form, the only value of a group stands beside the group's title.
            var isValue = field.GetInputFieldName() == nameof(SimpleValueStore<>.Value);
            var title = isValue ? target.GetGroupAttribute()?.Title : target.GetFieldDisplayAttribute(field.GetInputFieldName())?.DisplayTitle;
            yield return new(title ?? field.Name, () => Settle(field));
        }
        foreach (var property in target.GetPropertyGroupProperties())
        {
            var (own, others) = ((IPropertyGroup)property.GetValue(target)!, (IPropertyGroup)property.GetValue(standard)!);
            var differences =
                own is TransformCollection transforms ? FindDifferences(transforms.Transforms, ((TransformCollection)others).Transforms)
                : own.GetAll<IControlled>().Any() || IsDrawn(own) || IsDrawn(others) ? []
                : own.GetType() == others.GetType() ? FindDifferences(own, others)
                : [new(property.GetGroupTitle(), () => Settle(property))];
            foreach (var difference in differences) yield return difference;
        }

        static bool IsDrawn(IPropertyGroup group) => group.GetAll<IRandomizer>().Any(ChanceAt.Decides);
        void Settle(PropertyInfo property) => property.SetValue(target, property.GetValue(standard));
    }

    private static IEnumerable<Difference> FindDifferences(List<TransformBase> target, List<TransformBase> standard)
    {
        var others = standard.ToList();
        foreach (var own in target)
        {
            var other = others.Find(other => other.GetType() == own.GetType());
            if (other is not null) others.Remove(other);
            var differences =
                other is not null ? FindDifferences(own, other)
                : own.GetAll<IControlled>().Any() ? []
                : [new(own.GetSelectionTitle(), () => target.Remove(own))];
            foreach (var difference in differences) yield return difference;
        }
        foreach (var other in others) yield return new(other.GetSelectionTitle(), () => target.Insert(Math.Min(standard.IndexOf(other), target.Count), other));
    }

    /// <param name="Settle">Gives the target what the standard has.</param>
    private sealed record Difference(string Title, Action Settle);
}
