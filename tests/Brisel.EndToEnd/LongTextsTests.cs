/*
 * Runs the kinds of stages that aren't breaks, with lengthened texts, on headless hosts, presses
 * buttons at a steady pace without scrolling, and fails if a text goes away before its end was in
 * sight. The kinds are tried in parallel, each on a host of its own. Lengthen has to change the
 * settings before RunBattery gets them. FindPassed then steps the frames, remembers which labels
 * have been seen, and stops at the stage "The end" or when the time is up.
 */
using System.Collections.Concurrent;
using System.Reflection;
using Brisel.Shell;
using Brisel.Tasks.Paper;
using Quarl.Data;
using Quarl.Host;
using Quarl.Parameters;

namespace Brisel.EndToEnd;

/// <summary>The texts of every task are longer than a page, and somebody presses its buttons without ever scrolling.</summary>
public sealed class LongTextsTests
{
    private const double Pause = 1.5;

    /// <summary>By then, most pages have been there, in seconds.</summary>
    private const double LongestVisit = 120;

    /// <summary>
    /// Thirty times 26 characters, so 780 more for a text, however short it was.
    /// </summary>
    private static readonly string Addition = string.Concat(Enumerable.Repeat(" Please read this as well.", 30));

    [Fact]
    public void Nobody_passes_what_they_have_not_seen()
    {
        ConcurrentBag<string> passed = [];
        // A break ends by itself, also for those who still read.
        var kinds = SweptKind.WithEndless.Where(kind => kind.CreateStage() is not BreakStageInfo).ToArray();
        // Without buffering, a thread takes one kind at a time, so a slow kind doesn't hold up
        // others that were handed out with it.
        Parallel.ForEach(Partitioner.Create(kinds, EnumerablePartitionerOptions.NoBuffering), kind =>
        {
            using var host = SweptDevice.Open(1280, 800);
            (host.FrameSeconds, host.Pointer) = (0.1, -1);
            PlayerData.GlobalData.IsLocked = false;
            var stage = kind.CreateStage();
            if (stage is QuestionSingleStageInfo question) question.Answers.AddRange(Enumerable.Range(1, 12).Select(_ => new AnswerStageElement()));
            Lengthen(stage);
            SweptDevice.Provide(host, stage);
            var options = typeof(ConfigurationStageInfo).GetProperty(nameof(ConfigurationStageInfo.BatteryStageConfiguration))!.GetSelectionTypes();
            BatteryManager.RunBattery(new BatteryInfo("Tried", "", [.. options.Select(Configure), stage, new InstructionsStageInfo("The end", "")]));
            foreach (var text in FindPassed(host)) passed.Add($"{kind.Name}: {text}");
        });
        Assert.True(passed.IsEmpty, string.Join('\n', passed.Order()));
    }

    private static ConfigurationStageInfo Configure(Type kind)
    {
        var texts = (IBatteryStageConfiguration)Activator.CreateInstance(kind)!;
        texts.BuildPartialPropertyGroup();
        Lengthen(texts);
        return new() { BatteryStageConfiguration = texts };
    }

    private static void Lengthen(IPropertyGroup settings)
    {
        // A group that can be reached in two ways would get the addition twice; the set keeps it
        // once.
        foreach (var group in settings.GetAll<IPropertyGroup>().Prepend(settings).ToHashSet())
        {
            foreach (var text in group.GetType().GetProperties().Where(field => field.GetCustomAttribute<MultiLineStringFieldDisplayAttribute>() is not null))
            {
                // A text that is null becomes the addition alone.
                text.SetValue(group, text.GetValue(group) + Addition);
            }
        }
    }

    /// <summary>The texts that went before their last line had come into sight.</summary>
    private static HashSet<string> FindPassed(HeadlessHost host)
    {
        // The fixed seed makes the same draws in each run.
        var random = new Random(1);
        var (end, next) = (host.Engine.Clock.Real + LongestVisit, host.Engine.Clock.Real + Pause);
        Dictionary<Label, (string Text, bool IsSeen)> open = [];
        HashSet<string> passed = [];
        while (!host.Shows("The end") && host.Engine.Clock.Real < end)
        {
            host.StepFrame();
            var texts = host.Scenes.GetAll<ScrollView>().Where(view => view.Running && !ModalDialog.IsShown)
                .SelectMany(view => view.Content.GetAll<Label>().Select(label => (Label: label, IsSeen: IsInSight(label, view)))).ToDictionary();
            // Has to come before open is replaced, since it looks for labels of the last frame
            // that are missing in this one.
            passed.UnionWith(open.Where(text => !text.Value.IsSeen && !texts.ContainsKey(text.Key)).Select(text => text.Value.Text));
            // Once seen stays seen; a label that is new starts with what this frame shows.
            open = texts.ToDictionary(text => text.Key, text => (text.Key.Text, text.Value || open.GetValueOrDefault(text.Key).IsSeen));

            if (host.Engine.Clock.Real < next) continue;
            next += Pause;
            Button[] buttons = [.. host.Scenes.GetAll<Button>().Where(button => button is { Running: true, Usable: true, ComesLast: false })];
            if (buttons.Length == 0) continue;
            var corners = (buttons.FirstOrDefault(button => button.IsMain) ?? buttons[random.Next(buttons.Length)]).Node.WorldCorners();
            host.PressAt((corners[0] + corners[2]) / 2);
        }
        return passed;
    }

    /// <summary>
    /// Either the view is within 1 of its end, or corner 0 of the text is no lower than that of the
    /// view. With offset 0, range 300, the text at 40 and the view at 100, both 0 &gt;= 299 and 40
    /// &gt;= 100 fail, so the text is unseen.
    /// </summary>
    private static bool IsInSight(Label text, ScrollView view) =>
        view.Offset >= view.Range - 1 || text.Node.WorldCorners()[0].Y >= view.Node.WorldCorners()[0].Y;
}
