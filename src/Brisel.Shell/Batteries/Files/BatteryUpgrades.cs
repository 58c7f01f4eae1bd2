/*
 * Turns the JSON of older batteries into the present form, changing it in place. The steps stand
 * in order in All, and DocumentUpgrades runs those that a document's version still lacks, so each
 * step can count on what the earlier ones have left. ForStages and ForAssessments go through a
 * battery's stages and hand the fitting ones to a step. LabelStages throws at a stage type that it
 * doesn't know, which ends the upgrade of that document.
 */
using System.Collections.Frozen;
using System.Text.Json;
using System.Text.Json.Nodes;
using System.Text.RegularExpressions;
using Quarl.IO;

namespace Brisel.Shell;

internal static partial class BatteryUpgrades
{
    private const string Label = "StageLabel";
    private static readonly string[] CorsiLengths = ["MinSequenceLength", "MaxSequenceLength"];

    /// <summary>
    /// All stages that there were before stages had labels, and how lists called them: by a prefix and the value that followed it.
    /// </summary>
    private static readonly FrozenDictionary<string, (string Prefix, string Key)> FirstLabels = new Dictionary<string, (string, string)>
    {
        // Only documents of version 4 or older are looked up here, so stage types that came later
        // need no entry.
        ["LocalAssessment"] = ("", ""),
        ["SharedAssessment"] = ("", ""),
        ["Break"] = ("", ""),
        ["Input"] = ("Input: ", "Header"),
        ["Report"] = ("Report: ", "Header"),
        ["Instruction"] = ("Instructions: ", "Header"),
        ["Script"] = ("Script: ", "Header"),
        ["SubBattery"] = ("SubBattery: ", "StageName"),
        ["ConditionalSubBattery"] = ("Conditional SubBattery: ", "StageName"),
        ["Survey"] = ("Likert: ", "Label"),
        ["TrailMakingTask"] = ("Trail Making Task: ", "AssessmentLabel"),
        ["TrailMakingInstructions"] = ("Trail Making Instructions: ", "AssessmentLabel"),
        ["TrailMakingDemonstration"] = ("Trail Making Demo: ", "AssessmentLabel"),
        ["WordListRecall"] = ("", "AssessmentLabel"),
        ["WordListShowList"] = ("", "AssessmentLabel"),
        ["WordListInstructions"] = ("", "AssessmentLabel"),
        ["DogsAndMonkeys"] = ("Dogs & Monkeys: ", "AssessmentLabel"),
        ["MatrixReasoning"] = ("Ostrel: ", "AssessmentLabel"),
    }.ToFrozenDictionary();

    /// <summary>
    /// The place in this list is the version: eight steps make the present version 9, and a
    /// document of version 5 skips four and begins with QuestionSingle. New steps go at the end;
    /// one put in between would shift the numbers that stored files carry.
    /// </summary>
    public static DocumentUpgrades All { get; } = new(
        battery => ForAssessments(battery, AssessmentUpgrades.UpdateAssessmentToVer2),
        battery => ForAssessments(battery, AssessmentUpgrades.UpdateAssessmentToVer3),
        battery => ForAssessments(battery, AssessmentUpgrades.UpdateAssessmentToVer4),
        LabelStages,
        battery => ForStages(battery, "QuestionSingle", TurnConditionIntoPrecursor),
        battery => ForStages(battery, "CorsiBlocks", GatherLengths),
        battery => ForStages(battery, UpdateScriptsToVersion8),
        UpdateTaskSettings)
    {
        Correct = battery => ForStages(battery, "Avdat", stage =>
        {
            // Runs at each Apply, also for documents that are up to date, so it has to bear
            // repetition. A "ModalityType" that is there already stays.
            if (stage.Take("Modality Type") is { } modality) stage.TryAdd("ModalityType", modality);
        }),
    };

    /// <summary>
    /// The lookbehind passes over "GeneralMath.Clamp", where a letter stands before "Math", so a
    /// script that is updated twice comes out the same.
    /// </summary>
    [GeneratedRegex(@"(?<![\w.])Math\.(Clamp|IsNaN)\b")]
    private static partial Regex MovedFunction { get; }

    /// <summary>Names functions of scripts by the classes to which they have moved.</summary>
    public static void UpdateScriptsToVersion8(JsonObject data)
    {
        // Loops over a copy, since replacing a script changes the object itself.
        foreach (var (key, value) in data.ToArray())
        {
            switch (value)
            {
                case JsonObject group:
                    UpdateScriptsToVersion8(group);
                    break;
                case JsonArray array:
                    foreach (var element in array.OfType<JsonObject>()) UpdateScriptsToVersion8(element);
                    break;
                case JsonValue when value.GetValueKind() == JsonValueKind.String:
                    var script = value.ToString();
                    var updated = MovedFunction.Replace(script, call => call.Groups[1].Value == "Clamp" ? "GeneralMath.Clamp" : "double.IsNaN");
                    if (updated != script) data[key] = updated;
                    break;
            }
        }
    }

    private static void ForStages(JsonObject battery, Action<JsonObject> update)
    {
        foreach (var stage in battery.GetObjects("Stages")) update(stage);
    }

    /// <summary>
    /// The type has to be the name that stages bear at that step: a survey is "Survey" up to
    /// version 4 and "Likert" from version 5 on.
    /// </summary>
    private static void ForStages(JsonObject battery, string type, Action<JsonObject> update) => ForStages(battery, stage =>
    {
        if (stage.IsOfType(type)) update(stage);
    });

    private static void ForAssessments(JsonObject battery, Action<JsonObject> update) => ForStages(battery, "LocalAssessment", stage =>
    {
        if (stage["Assessment"] is JsonObject assessment) update(assessment);
    });

    private static void LabelStages(JsonObject battery)
    {
        battery["Type"] = "Custom";
        ForStages(battery, stage =>
        {
            var type = stage["Type"].ToText() ?? "";
            if (!FirstLabels.TryGetValue(type, out var label))
            {
                throw new ParsingException(
                    $"Unknown Element: {type}", "Remove this stage from the battery's file, or give the file the \"Version\" in which there is such a stage.");
            }
            // A survey whose Label is "Mood" gets the StageLabel "Likert: Mood". A StageLabel that
            // is there already stays.
            if (stage[label.Key].ToText() is { } text) stage.TryAdd(Label, label.Prefix + text);
            if (type is not ("Input" or "Report" or "Instruction")) stage.Remove(label.Key);
            Modernize(stage, type);
        });
    }

    /// <summary>
    /// Gets the old type as an argument, because some cases give the stage a new one.
    /// </summary>
    private static void Modernize(JsonObject stage, string type)
    {
        switch (type)
        {
            case "Break":
                stage.TryAdd(Label, "Break");
                break;
            case "Input":
                MakeElements(stage, "Inputs", "Input Value");
                break;
            case "Report":
                MakeElements(stage, "Reports", "Report Value");
                break;
            // Lines "A" and "B" become one text with a line break between them; a line without
            // text leaves an empty one. Without an array, the stage stays as it is.
            case "Instruction" when stage["Instructions"] is JsonArray:
                stage["InstructionsText"] = string.Join('\n', stage.GetObjects("Instructions").Select(line => line["Text"].ToText()));
                stage.Remove("Instructions");
                break;
            case "Survey":
                stage["Type"] = "Likert";
                stage.Rename("Title", "Header");
                stage.Rename("OutputKey", "ResponseVariable");
                break;
            case "TrailMakingTask":
                var limits = stage.Extract("StopOnError", "MaximumErrors", "MaximumSeconds", "ErrorVariable");
                // The limits count only if StopOnError was true; if it was false or missing,
                // errors are ignored. An ErrorBehavior that is there already stays.
                stage.TryAdd("ErrorBehavior", stage.Take("StopOnError").IsTrue() ? limits : stage.Extract("IgnoreErrors"));
                break;
            case "WordListRecall" or "WordListShowList":
                stage["Type"] = type == "WordListRecall" ? "Recording" : "WordListShowWords";
                stage["ShowContinueArrow"] = false;
                break;
        }
    }

    private static void MakeElements(JsonObject stage, string oldKey, string type)
    {
        stage.Rename(oldKey, "Elements");
        // Looks under the new key, so the renaming has to come first.
        foreach (var element in stage.GetObjects("Elements"))
        {
            element["Type"] = type;
            element.Rename("Label", "ItemTitle");
        }
    }

    private static void TurnConditionIntoPrecursor(JsonObject question)
    {
        var variable = question["ConditionVariableName"].ToText();
        var value = question["ConditionVariableValue"].ToText();
        // Half a condition can't be compared, so the question then stays unchanged.
        if (string.IsNullOrWhiteSpace(variable) || string.IsNullOrWhiteSpace(value)) return;
        question.Remove("ConditionVariableName");
        question.Remove("ConditionVariableValue");
        // With the variable "Group" and the value "A", ValueB holds "A" itself, while Keys names
        // "Group" as the source of ValueA.
        question["Stage Precursor"] = new JsonObject
        {
            ["Type"] = "String Comparison",
            ["ValueB"] = value,
            ["RunOnEquality"] = true,
            ["Keys"] = new JsonObject { ["ValueA"] = variable },
        };
    }

    /// <summary>
    /// An intermediate form: UpdateTaskSettings, two steps later, takes TrialSettings apart again.
    /// Both steps are needed, because files of versions 7 and 8 have the lengths there already.
    /// </summary>
    private static void GatherLengths(JsonObject corsi) => corsi["TrialSettings"] = corsi.Extract("Default", CorsiLengths);

    private static void UpdateTaskSettings(JsonObject battery)
    {
        ForStages(battery, "nBackTask", stage =>
        {
            if (stage["StimSet"].ToText() == "Audio") stage["StimSet"] = "AudioTones";
        });
        // The task takes the lengths of its trials from an algorithm now, and would ignore them at their old place.
        ForStages(battery, "CorsiBlocks", stage =>
        {
            // TrialSettings is taken out in any case, but gives an Algorithm only if it is an
            // object and the stage has none yet.
            if (stage.Take("TrialSettings") is JsonObject lengths) stage.TryAdd("Algorithm", lengths.Extract("LivesAlgorithm", CorsiLengths));
        });
    }
}
