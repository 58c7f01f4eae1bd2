using System.Text.Json.Nodes;
using Quarl.Parameters.Exceptions;
using Quarl.Scripting;

namespace Quarl.Parameters;

/// <summary>The top of a task whose settings a procedure can drive.</summary>
public interface IControlledTask : IPropertyGroup
{
    TemplateList Templates { get; }

    /// <summary>How often somebody who perceives nothing is right.</summary>
    double GuessRate => 0;
}

/// <summary>
/// The templates of one task: one for each controlled parameter inside it. The task's record holds the list in a property
/// marked <c>[PropertyGroupList("Templates", autoSerialize: false)]</c> and calls it when it is stored, read and run.
/// </summary>
/// <param name="task">The record at the top of the task.</param>
/// <param name="procedure">The task's procedure, which builds the templates.</param>
public sealed class TemplateList(IPropertyGroup task, Func<IAlgorithm> procedure) : List<ControlledParameterTemplate>
{
    private readonly List<JsonObject> unread = [];

    public IAlgorithm Procedure => procedure();

    /// <summary>All that can lead a parameter, by its path.</summary>
    public Dictionary<string, IControlSource> Sources() => task.GetAll<IControlSource>().ToDictionary(source => source.GetGroupPath(true));

    /// <summary>Drops the templates of parameters that are gone and adds those that are missing.</summary>
    /// <returns>The templates in the order of their parameters.</returns>
    public IReadOnlyList<ControlledParameterTemplate> Synchronize()
    {
        IControlled[] parameters = [.. task.GetAll<IControlled>()];
        RemoveAll(template => !parameters.Contains(template.ControlledParameter));
        return [.. parameters.Select(parameter => Find(template => template.ControlledParameter == parameter) ?? AddNew(parameter, null))];
    }

    public JsonArray Serialize()
    {
        Synchronize();
        JsonArray documents = [.. this.Select(template => template.Serialize())];
        HashSet<string?> paths = [.. documents.Select(PathOf)];
        foreach (var document in unread.Where(document => paths.Add(PathOf(document)))) documents.Add(document.DeepClone());
        return documents;
    }

    /// <summary>
    /// Reads the stored templates. Those of parameters that don't exist here, as in a task of a newer version, are stored
    /// again until a parameter takes their place.
    /// </summary>
    public void Deserialize(JsonNode? documents)
    {
        Clear();
        unread.Clear();
        if (documents is not JsonArray { Count: > 0 }) return;

        // Parameters inside list elements of the same title have the same path: there the order tells them apart.
        List<(string Path, IControlled Parameter)> free =
            [.. task.GetAll<IControlled>().Select(parameter => (parameter.GetGroupPath(true), parameter))];
        foreach (var document in documents.AsArray().OfType<JsonObject>())
        {
            var match = free.FindIndex(parameter => parameter.Path == PathOf(document));
            if (match < 0)
            {
                unread.Add((JsonObject)document.DeepClone());
                continue;
            }

            AddNew(free[match].Parameter, document);
            free.RemoveAt(match);
        }
    }

    /// <summary>
    /// What keeps the procedures from leading the parameters; null when every parameter will change. Where it is that nothing leads some of
    /// them, these are played as they begin, while the others change.
    /// </summary>
    public SettingsFault? FindFault()
    {
        var sources = Sources();
        return Synchronize().Select(template => FindFault(template, sources)).OfType<SettingsFault>().MinBy(fault => fault.LetsRun);
    }

    /// <summary>What leads a parameter, in the words in which it is chosen.</summary>
    /// <param name="fault">What keeps it from leading; null when the parameter will change.</param>
    public string FindLeader(IControlled parameter, out string? fault)
    {
        var sources = Sources();
        var template = Synchronize().First(template => template.ControlledParameter == parameter);
        fault = FindFault(template, sources)?.Message;
        return FindLeader(template, sources)?.GetSourcePathDisplayName(template.ControllerParameter) ?? "";
    }

    /// <summary>Whether anything leads one of the parameters.</summary>
    public bool HasLeader()
    {
        var sources = Sources();
        return Synchronize().Any(template => FindLeader(template, sources) is not null);
    }

    /// <summary>Lets the only source of a procedure that somebody has just chosen lead all parameters, unless one of them has a leader.</summary>
    public void LeadFromOnlySource()
    {
        if (HasLeader()) return;
        foreach (var template in Synchronize()) LeadFromOnlySource(template.ControlledParameter);
    }

    /// <summary>Lets the task's only source lead a parameter that somebody has just made. Where there are several, people choose.</summary>
    public void LeadFromOnlySource(IControlled parameter)
    {
        var sources = Sources();
        if (sources.Values.Sum(source => source.GetSourceCount()) != 1) return;
        var template = Synchronize().First(template => template.ControlledParameter == parameter);
        template.Controller = sources.Single(source => source.Value.GetSourceCount() == 1).Key;
    }

    /// <summary>Sets every parameter to its first step and links them to the procedures that lead them.</summary>
    /// <remarks>The task belongs to the run: stored afterwards, it lacks what this version couldn't read.</remarks>
    public void Initialize()
    {
        Synchronize();
        // The log is to tell what runs, not what an unknown procedure or stimulus asked for.
        UnreadJson.Forget(task);
        unread.Clear();
        var sources = Sources();
        foreach (var template in this) template.Initialize();

        var led = this.ToLookup(template => ControllerOf(template, sources));
        foreach (var template in led[""])
        {
            if (!template.HasStep(0)) throw Fault("Non-linked Template linked unable to be set to step 0", template);
            template.StepTo(0);
        }

        if (led.FirstOrDefault(group => group.Key.Length > 0 && !sources.ContainsKey(group.Key)) is { } lost)
        {
            throw Fault($"Template linked to non-existing controller: {lost.Key}", lost.First());
        }

        // Also those that lead nothing: linking is what puts a procedure on its first step.
        foreach (var (path, source) in sources) source.RegisterControlledParameters(led[path]);
    }

    /// <summary>Hands the results of the run to the script variables that are to receive them.</summary>
    public void PopulateOutputs(GlobalRuntimeContext scriptContext)
    {
        var sources = Sources();
        foreach (var source in sources.Values) source.PopulateScriptContext(scriptContext);
        foreach (var template in this.Where(template => ControllerOf(template, sources) == ""))
        {
            template.FinalizeParameters(0);
            // Later stages may go on with the value that was presented. To the log, it is no threshold.
            template.IsMeasured = false;
        }

        // The templates belong to the task.
        task.PopulateScriptContextOutputs(scriptContext);
    }

    /// <summary>Ends the run: nothing leads the parameters any more.</summary>
    public void Unlink()
    {
        foreach (var source in task.GetAll<IControlSource>()) source.CleanupLinks();
    }

    /// <summary>What each template arrived at, for the log.</summary>
    public JsonArray GetThresholds() =>
    [
        .. this.Select(template => new JsonObject
        {
            ["Parameter"] = template.GetSelectionTitle(),
            ["Threshold"] = template.IsMeasured ? template.GetThresholdEstimate() : $"{double.NaN}",
            ["Unit"] = template.ControlledParameter.Unit,
            ["Path"] = template.ControlledParameter.GetGroupPath(true),
        }),
    ];

    /// <summary>The values that the controlled parameters have now, for the log of a trial.</summary>
    public JsonObject GetLoggedParameters() => new()
    {
        ["Target"] = new JsonArray(
        [
            .. task.GetAll<IControlled>().Select(parameter => new JsonObject
            {
                ["Title"] = parameter.GetGroupAttribute()?.Title,
                ["Path"] = parameter.GetGroupPath(true),
                ["Value"] = parameter.GetValueString(),
            }),
        ]),
    };

    /// <summary>The parameters and their values, for the screen of somebody who tries the task out: a line for each.</summary>
    public IEnumerable<string> DescribeParameters() => task.GetAll<IControlled>().Select(parameter =>
    {
        var label = $"{parameter.GetGroupAttribute()?.Title}: {parameter.GetValueString()}";
        return parameter.GetParentListItemTitle() is { Length: > 0 } item ? $"{item} - {label}" : label;
    });

    private static string? PathOf(JsonNode? document) => document?["Path"]?.ToString();

    private static bool LeadNothing(Dictionary<string, IControlSource> sources) => sources.Values.All(source => source.GetSourceCount() == 0);

    /// <summary>Procedures that lead nothing present each value as it begins, whatever has led it before they were chosen.</summary>
    private static string ControllerOf(ControlledParameterTemplate template, Dictionary<string, IControlSource> sources) =>
        LeadNothing(sources) ? "" : template.Controller ?? "";

    private static IControlSource? FindLeader(ControlledParameterTemplate template, Dictionary<string, IControlSource> sources) =>
        sources.TryGetValue(template.Controller ?? "", out var source)
        && template.ControllerParameter >= 0 && template.ControllerParameter < source.GetSourceCount() ? source : null;

    private SettingsFault? FindFault(ControlledParameterTemplate template, Dictionary<string, IControlSource> sources)
    {
        if (LeadNothing(sources) || FindLeader(template, sources) is not null) return null;
        var title = template.GetAdaptiveTemplateTitle();
        if (string.IsNullOrEmpty(template.Controller))
        {
            var leading = this.Select(other => FindLeader(other, sources)).ToHashSet();
            return new($"\"{title}\" is to change from trial to trial, but nothing leads it. Choose its controller, or a fixed value.")
            {
                // A procedure that changes nothing would search for ever.
                LetsRun = sources.Values.All(source => source.GetSourceCount() == 0 || leading.Contains(source)),
            };
        }

        return sources.TryGetValue(template.Controller, out var source)
            ? $"\"{title}\" is led by number {template.ControllerParameter + 1} of a procedure that leads {source.GetSourceCount()}."
            : $"\"{title}\" is led by {template.Controller}, which isn't there.";
    }

    private static ParameterizedCompositionException Fault(string message, ControlledParameterTemplate template) =>
        new(message, template.GetFaultPath());

    private ControlledParameterTemplate AddNew(IControlled parameter, JsonObject? document)
    {
        var template = procedure().BuildTemplate(parameter)
            ?? throw new InvalidOperationException($"{parameter.GetType()} can't be controlled.");
        template.SetParent(task);
        Add(template);
        template.InitializeProperties();
        if (document is not null) template.DeserializeTemplate(document);
        template.BuildPartialPropertyGroup();
        return template;
    }
}
