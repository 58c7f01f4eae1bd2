using Quarl.Host;
using static Quarl.Localization.LocalizationSystem;

namespace Quarl.Localization;

/// <summary>Lets the user choose a language. The labels show the current one and what the choice is about.</summary>
public sealed class LanguageDropdown(Label languageString, Label titleString) : Component
{
    /// <summary>Goes on to the next language, and from the last to the first.</summary>
    public void NextLanguage()
    {
        CurrentLanguage = (Language)(((int)CurrentLanguage + 1) % (int)Language.MAX);
        languageString.Text = CurrentLanguage.ToString();
    }

    /// <summary>Chooses a language by its number, and shows the scene in it.</summary>
    public void LocaleSelected(int index)
    {
        if (index >= 0 && index < (int)Language.MAX) CurrentLanguage = (Language)index;
        else Log.Info("Error finding language");
        ReloadScene();
    }

    public void ReloadScene() => Engine.Scenes.Reload(Engine.Scenes.Active!);

    protected override void OnStarted()
    {
        languageString.Text = CurrentLanguage.ToString();
        titleString.Text = $"{GetLocalizedValue("Language")} :";
    }
}
