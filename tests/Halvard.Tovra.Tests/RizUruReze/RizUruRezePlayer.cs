using Quarl.Host;

namespace Halvard.Tovra.Tests;

/// <summary>Somebody who answers by shape or by color.</summary>
public sealed class RizUruRezePlayer(HeadlessHost host, bool byTouch) : GamePlayer(host, "RizUruRezeTask", byTouch)
{
    /// <param name="Pressed">Null if nothing was pressed.</param>
    public readonly record struct Memory(int Section, string Rule, string Picture, string? Pressed, double Seconds);

    public List<Memory> Diary { get; } = [];

    /// <summary>Says for a section and a trial whether to answer rightly, and after how many seconds; null does nothing.</summary>
    public Func<int, (bool IsRight, double Seconds)?> Think { get; set; } = _ => (true, 0.45);

    protected override void Act(Node task)
    {
        if (task.Find("Stimulus") is not { } node) return;
        var picture = node.Get<VectorImage>()!;
        var isSun = picture.Picture == Pictures.Sun;
        var isOrange = picture.Tint.R > 0.9f;
        var rule = task.Find("Cue")!.Get<Label>()!.Text;
        var right = (rule == "Shape" ? isSun : isOrange) ? "Left" : "Right";
        var wrong = right == "Left" ? "Right" : "Left";
        var thought = Think(Section);
        var pressed = thought is not { } answer ? null : answer.IsRight ? right : wrong;
        Diary.Add(new(Section, rule, $"{(isOrange ? 0 : 1)}{(isSun ? 0 : 1)}", pressed, thought?.Seconds ?? 0));
        if (pressed is not null) PressAfter(thought!.Value.Seconds, pressed, pressed == "Left" ? Key.F : Key.J);
        Host.RunUntil(() => task.Find("Stimulus") is null);
    }
}
