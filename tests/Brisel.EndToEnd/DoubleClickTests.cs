using System.Collections.Concurrent;
using System.Text.RegularExpressions;
using Brisel.Shell;
using Quarl.Data;
using Quarl.Host;
using Quarl.Parameters;

namespace Brisel.EndToEnd;

/// <summary>Somebody presses every button of every task twice. The second press uses nothing that the first has brought.</summary>
public sealed partial class DoubleClickTests
{
    /// <summary>How often something is double-clicked in each task.</summary>
    private const int DoubleClicks = 50;

    /// <summary>Between the two presses, and before the next two, in seconds.</summary>
    private const double Between = 0.25, Pause = 1;

    /// <summary>No task is watched longer than that, in seconds.</summary>
    private const double LongestVisit = 600;

    [Fact]
    public void The_second_of_two_quick_presses_uses_nothing_that_is_new()
    {
        ConcurrentBag<string> slips = [];
        Parallel.ForEach(Partitioner.Create(SweptKind.WithEndless.ToArray(), EnumerablePartitionerOptions.NoBuffering), kind =>
        {
            using var host = SweptDevice.Open(640, 480);
            (host.FrameSeconds, host.Pointer) = (0.03, -1);
            PlayerData.GlobalData.IsLocked = false;
            var stage = kind.CreateStage();
            ShortenPauses(kind.FindSettings(stage));
            SweptDevice.Provide(host, stage);
            SweptDevice.Begin(host, stage);
            foreach (var slip in new DoubleClicker(host).FindSlips()) slips.Add($"{kind.Name}: {slip}");
        });
        Assert.True(slips.IsEmpty, string.Join('\n', slips.Order()));
    }

    /// <summary>Lets each trial follow so soon that it may be there before the second press.</summary>
    private static void ShortenPauses(IPropertyGroup settings)
    {
        foreach (var group in settings.GetAll<IPropertyGroup>().Prepend(settings).Distinct())
        {
            foreach (var pause in group.GetInputFieldProperties().Where(field => PauseBetweenTrials().IsMatch(field.Name)))
            {
                pause.SetValue(group, Convert.ChangeType(Convert.ToDouble(pause.GetValue(group)) / 5, pause.PropertyType));
            }
        }
    }

    [GeneratedRegex("^(Inter(Trial|Stimulus)|ITI)")]
    private static partial Regex PauseBetweenTrials();

    private sealed class DoubleClicker(HeadlessHost host)
    {
        private readonly Random random = new(1);
        private readonly Dictionary<string, int> tried = [];
        private readonly HashSet<Button> watched = [];
        private readonly List<string> slips = [];

        /// <summary>What could be used before the first press, and ever since, with the words that it had.</summary>
        private Dictionary<Button, string> known = [];

        private bool isSecond;

        public IEnumerable<string> FindSlips()
        {
            var end = host.Engine.Clock.Real + LongestVisit;
            for (var i = 0; i < DoubleClicks && host.Engine.Clock.Real < end;)
            {
                host.Run(Pause);
                if (!BatteryManager.IsRunning) break;
                known = FindUsable();
                if (host.Scenes.GetAll<KeyStrokes>().FirstOrDefault() is { } card && random.Next(2) == 0)
                {
                    SwipeTwice(card);
                    i++;
                    continue;
                }
                // Each gets its turn.
                if (known.Keys.OrderBy(button => tried.GetValueOrDefault(NameOf(button))).ThenBy(_ => random.Next()).FirstOrDefault() is not { } next) continue;
                var times = tried[NameOf(next)] = tried.GetValueOrDefault(NameOf(next)) + 1;
                PressTwice(next, byKey: next.IsMain && times % 2 == 0);
                // What leads out of the task asks first, and there is more to try.
                if (ModalDialog.IsShown && (next.ComesLast || random.Next(2) == 0)) host.PressKey(Key.Escape);
                i++;
            }
            return slips.Distinct();
        }

        /// <summary>Each key press may answer one card. The next one is no answer to the second press, however soon it is there.</summary>
        private void SwipeTwice(KeyStrokes card)
        {
            var isAnswered = false;
            host.Engine.Input.KeyChanged += Look;
            host.PressKey(Key.Right);
            host.Run(Between);
            var isNew = isAnswered && card.Running;
            isAnswered = false;
            host.PressKey(Key.Right);
            host.Engine.Input.KeyChanged -= Look;
            if (isNew && isAnswered) slips.Add($"{card.Node.Path} by key");

            void Look(KeyEvent key) => isAnswered |= key.Down && !card.Running;
        }

        private void PressTwice(Button button, bool byKey)
        {
            var corners = button.Node.WorldCorners();
            Press();
            for (var passed = 2 * host.FrameSeconds; passed < Between; passed += host.FrameSeconds)
            {
                host.StepFrame();
                var usable = FindUsable();
                known = known.Where(button => usable.GetValueOrDefault(button.Key) == button.Value).ToDictionary();
            }
            isSecond = true;
            Press();
            isSecond = false;

            void Press()
            {
                if (byKey) host.PressKey(Key.Enter);
                else host.PressAt((corners[0] + corners[2]) / 2);
            }
        }

        private Dictionary<Button, string> FindUsable()
        {
            Button[] usable = [.. host.Scenes.GetAll<Button>().Where(button => button is { Running: true, Usable: true })];
            foreach (var button in usable.Where(watched.Add))
            {
                button.Click += () =>
                {
                    if (isSecond && !known.ContainsKey(button)) slips.Add(NameOf(button));
                };
            }
            return usable.ToDictionary(button => button, button => button.Text);
        }

        private static string NameOf(Button button) => $"{button.Node.Path} \"{button.Text}\"";
    }
}
