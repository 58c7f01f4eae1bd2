using System.Collections;
using System.Reflection;
using Quarl.Parameters;

namespace Brisel.Laboratory;

/// <summary>
/// What the elements of lists are called while a form is open. An answer is called like its text, and goes on so when that changes, however long
/// both have been there. Only what somebody has named otherwise keeps its name.
/// </summary>
internal sealed class ItemNames(IPropertyGroup settings)
{
    /// <summary>The names from before the form, which conditions and scripts may know.</summary>
    private readonly Dictionary<IPropertyGroup, string> known =
        settings.GetAll<IPropertyGroup>().Where(group => TextProperty(group) is not null).ToDictionary(group => group, NameOf);

    /// <summary>The last text of each element. One that was cleared counts until there is another.</summary>
    private readonly Dictionary<IPropertyGroup, string> texts = [];

    /// <summary>Looks who is called what, before something changes in a list.</summary>
    /// <returns>Follows the change: names anew whatever was called like its text, and whoever speaks of it by its name does so still.</returns>
    public Action Follow(IList list)
    {
        var names = list.Cast<IPropertyGroup>().ToDictionary(element => element, NameOf);
        var following = names.Keys.Where(element => TextProperty(element) is not null && IsCalledLikeText(element, list)).ToArray();
        foreach (var element in following) texts[element] = TextOf(element);
        return () =>
        {
            IPropertyGroup[] renamed = [.. list.Cast<IPropertyGroup>().Where(element =>
                following.Contains(element) && NameOf(element) == names[element] && !HasNameOfText(element))];
            // Some may have swapped their texts.
            foreach (var element in renamed) element.SetItemTitle("");
            foreach (var element in renamed) element.SetItemTitle(FormView.GetUniqueListItemName(TextOf(element), list, element));

            foreach (var group in names.Keys.FirstOrDefault()?.GetParent()?.GetAll<IPropertyGroup>() ?? [])
            {
                if (Marked<NameOfItemAttribute>(group) is not { } reference) continue;
                var named = names.FirstOrDefault(name => name.Value == (string?)reference.GetValue(group)).Key;
                if (named is not null) reference.SetValue(group, NameOf(named));
            }
        };
    }

    /// <summary>What an element was called before the form, if it has another name now.</summary>
    public string? FindOldName(IPropertyGroup element) => known.TryGetValue(element, out var old) && old != NameOf(element) ? old : null;

    /// <summary>Where several have the same text, a number tells them apart.</summary>
    private bool IsCalledLikeText(IPropertyGroup element, IList list) =>
        HasNameOfText(element) || NameOf(element) == FormView.GetUniqueListItemName(TextOf(element), list, element);

    private bool HasNameOfText(IPropertyGroup element) => NameOf(element).Trim() == TextOf(element);

    /// <summary>Without any text, an element is called like its kind.</summary>
    private string TextOf(IPropertyGroup element) =>
        ((string?)TextProperty(element)!.GetValue(element))?.Trim() is { Length: > 0 } text ? text
        : texts.GetValueOrDefault(element) ?? element.GetSelectionTitle();

    private static string NameOf(IPropertyGroup element) => element.GetItemTitle() ?? "";

    private static PropertyInfo? TextProperty(IPropertyGroup element) => Marked<NamesItemAttribute>(element);

    private static PropertyInfo? Marked<T>(IPropertyGroup group) where T : Attribute =>
        group.GetInputFieldProperties().FirstOrDefault(property => property.IsDefined(typeof(T)));
}
