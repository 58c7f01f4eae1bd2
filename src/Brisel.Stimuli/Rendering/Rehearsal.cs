using Brisel.Stimuli.Transforms;
using Quarl.Audio;
using Quarl.Parameters;

namespace Brisel.Stimuli;

/// <summary>Builds sounds of a hearing test that nobody hears, to find what would stop participants, or teach nothing about them.</summary>
public static class Rehearsal
{
    /// <summary>What keeps the test from finding anything, and what to do about it; null when all is well, or when only the run can tell.</summary>
    /// <param name="test">A copy that nobody else uses. Its recordings are there.</param>
    /// <param name="abort">Gives up before the next sound.</param>
    /// <exception cref="Exception">A sound can't be built, as in a run, which would end there.</exception>
    public static async Task<string?> FindFault(AssessmentInfo test, CancellationToken abort = default)
    {
        abort.ThrowIfCancellationRequested();
        // Scripts may do more than choose a sound.
        if (test.GetKeyInfos().Any() || test.GetAll<IBescriptedPropertyGroup>().Any()) return null;

        // Nor does it matter who is to take part.
        test.StagePrecursor = new NoStagePrecursor();
        RehearsedTest rehearsed = new(test.WithLevelRegulation(new()), abort);
        await rehearsed.Play();
        if (rehearsed.IsLong) return null;

        // What makes a test useless comes before what spoils it, and what costs more sounds behind what costs none.
        return await FindSameSound(rehearsed, test.StimulusCollection)
            ?? FindRareLength(rehearsed)
            ?? await FindMissingEnd(rehearsed)
            ?? await FindIdleLevel(rehearsed)
            ?? await StepsToStandards.FindFault(rehearsed)
            ?? await UnlikeSettings.FindFault(rehearsed)
            ?? await FindLonelyRest(rehearsed);
    }

    /// <summary>People are to tell sounds apart that are the same in all trials.</summary>
    private static async Task<string?> FindSameSound(RehearsedTest test, StimulusCollection sounds)
    {
        if (!test.Trials.TrueForAll(trial => trial.AreEqual)) return null;
        // It may be the limits that keep the target there.
        return await StepsToStandards.FindFault(test) ?? $"{test.Settings.TaskConfiguration.HarmOfEqualSounds} " + (LosesLevels(sounds)
            ? "The level regulator on the page \"Transforms\" makes all of them equally loud. Delete it there, if they are to differ in their level."
            : AdviseOnStandards(test));
    }

    /// <summary>Chance makes a sound now and then that nobody listens to till its end.</summary>
    private static string? FindRareLength(RehearsedTest test)
    {
        if (test.LongDraws.Count == 0) return null;
        // What has no part in it lies as often at one end of its range as at the other.
        var drawn = test.Settings.GetAll<IRandomizer>().Where(ChanceAt.Decides).Cast<IPropertyGroup>()
            .Where((_, place) => 2 * test.LongDraws.Count(draw => draw[place] < 0.5) != test.LongDraws.Count).Select(NameOf);
        return $"Now and then, chance makes a sound of more than 2 minutes. Draw {string.Join(" and ", drawn)} from a narrower range.";

        static string NameOf(IPropertyGroup value) => $"\"{value.GetParentListItemTitle()} - {value.GetGroupAttribute()?.Title}\"";
    }

    /// <summary>A sound would go on for ever.</summary>
    private static async Task<string?> FindMissingEnd(RehearsedTest test)
    {
        // A word can be chosen while the sound goes on. A dial only changes the next one.
        var isCutByAnswers = test.Settings.TaskConfiguration is not IControlSource && test.Settings.TaskConfiguration.GetAlgorithm() is IResponseCollectionAlgorithm;
        if (test.HasEnd || isCutByAnswers) return null;
        List<List<RehearsedPart>> intervals = [await test.FindParts(isTarget: true)];
        if (test.NeedsDifference) intervals.Add(await test.FindParts(isTarget: false));
        var endless = intervals.SelectMany(parts => parts).First(part => part.End == IQuarlStream.Endless).Stimulus;
        var hasOthers = intervals.Where(parts => parts.Exists(part => part.Stimulus == endless))
            .All(parts => parts.Exists(part => part.End != IQuarlStream.Endless));
        return $"\"{endless.ItemTitle}\" has no end, so it plays for ten seconds each time. Add a \"Truncator\" to its transforms"
            + (hasOthers ? ", or a \"Deferred Truncator\", which makes it as long as the others." : ".");
    }

    /// <summary>The answers lead a level, and a regulator behind it sets another one.</summary>
    private static async Task<string?> FindIdleLevel(RehearsedTest test)
    {
        if (test.Trials.Count == 1) return null;
        var idle = test.Settings.Templates.Synchronize().FirstOrDefault(template => FindRegulators(template.ControlledParameter).Count > 1);
        if (idle is null || !await test.HasEqualTargets()) return null;
        var names = FindRegulators(idle.ControlledParameter).ConvertAll(regulator => $"\"{regulator.ItemTitle}\"");
        return $"The level regulator {names[^1]} comes after {names[0]}, which the answers lead, so the sound is always equally loud. "
            + "Keep only one of them, and let its level be \"Controlled\".";
    }

    /// <summary>The regulator whose level is led, and all that come after it.</summary>
    private static List<TransformBase> FindRegulators(IControlled parameter)
    {
        if (parameter is not ControlledLevel || parameter.GetAbove<TransformBase>() is not { RegulatesLevel: true } own) return [];
        var ofSound = own.GetAbove<TransformCollection>()!;
        var ofAll = parameter.GetAbove<StimulusCollection>()!.TransformCollection;
        return
        [
            .. ofSound.Transforms.Concat(ofSound == ofAll ? [] : ofAll.Transforms)
                .SkipWhile(transform => transform != own).Where(transform => transform.RegulatesLevel && transform.ShouldApply(true)),
        ];
    }

    /// <summary>People hear the end of a target by itself, when what was to cover it is over.</summary>
    private static async Task<string?> FindLonelyRest(RehearsedTest test)
    {
        var ofStandards = test.Settings.StimulusCollection.Stimuli.FindAll(sound => sound.AppliesTo(false));
        if (ofStandards.Count == 0 || ofStandards.Exists(sound => !sound.AppliesTo(true)) || !test.Trials.TrueForAll(trial => trial.OutlastStandards)) return null;
        var parts = await test.FindParts(isTarget: true);
        var (covers, targets) = (parts.FindAll(part => part.Stimulus.AppliesTo(false)), parts.FindAll(part => !part.Stimulus.AppliesTo(false)));
        // What is padded or delayed comes later on purpose.
        foreach (var target in targets)
        {
            var cover = covers.Find(cover => Math.Abs(cover.Begin - target.Begin) < RehearsedTest.Moment);
            if (cover.Stimulus is null || covers.Exists(other => other.End + RehearsedTest.Moment >= target.End)) continue;
            return $"\"{target.Stimulus.ItemTitle}\" goes on when \"{cover.Stimulus.ItemTitle}\" has ended, so people hear the rest of it alone. "
                + "Give both the same length.";
        }
        return null;
    }

    /// <summary>Whether targets and standards have levels of their own, and another one after that.</summary>
    private static bool LosesLevels(StimulusCollection sounds) =>
        sounds.TransformCollection.Transforms.Exists(transform => transform.RegulatesLevel && transform.ShouldApply(true) && transform.ShouldApply(false))
        && sounds.Stimuli.Exists(sound => sound.TransformCollection.Transforms.Exists(transform => transform.RegulatesLevel
            && (sound.AppliesTo(true) && transform.ShouldApply(true)) != (sound.AppliesTo(false) && transform.ShouldApply(false))));

    /// <summary>How standards come to differ: in a value that can have another one there, or in what plays.</summary>
    private static string AdviseOnStandards(RehearsedTest test)
    {
        var templates = test.Settings.Templates.Synchronize();
        var unheard = templates.FirstOrDefault(template => template.ControlledParameter.GetAll<SplitStandardBehavior<double>>().Any());
        // A gap that has no depth, say, may have any length.
        if (unheard is not null && test.Trials.Count > 1)
        {
            return $"\"{unheard.GetAdaptiveTemplateTitle()}\" differs, but can't be heard. Look at the other settings of this sound.";
        }
        if (!test.Settings.GetAll<MirroredStandardBehavior<double>>().Any())
        {
            return "Switch off \"Apply to Standard Interval\" in what people are to notice: a sound, or one of its transforms. "
                + "To compare it with another sound, add that for the standards alone.";
        }
        var led = templates.FirstOrDefault(template => template.ControlledParameter.GetAll<MirroredStandardBehavior<double>>().Any());
        var value = led is null ? "one value of a sound" : $"\"{led.GetAdaptiveTemplateTitle()}\"";
        var example = led?.ControlledParameter is IGapDuration or IGapDepth ? ": 0 for no gap" : "";
        return $"If people are to notice only {value}, set its \"Standard Behavior\" to \"Fixed\", and enter another value there{example}. "
            + "If they are to notice the whole sound, switch off its \"Apply to Standard Interval\".";
    }
}
