using System.Numerics;
using Brisel.Stimuli;
using Quarl.Audio;
using Quarl.Host;

namespace Halvard.Tovra;

internal enum ArtifactState
{
    Open,

    /// <summary>Another game comes first.</summary>
    Locked,

    /// <summary>The game was played. A flower stands in the crystal's place.</summary>
    Cleared,
}

/// <summary>The place of a game on the map: a crystal that floats above the ground until the game was played.</summary>
internal sealed class Artifact(SuiteGame game, ArtifactState state) : Component
{
    /// <summary>How high it floats.</summary>
    private const float Reach = 26;

    /// <summary>With what force the light draws the dust.</summary>
    private const float Pull = 4000;

    // In seconds.
    private const double FloatTime = 2.4;

    /// <summary>Then it rests: software OpenGL works hard for every frame of a map at which nobody may be looking.</summary>
    private const int Floats = 25;
    private const double BurstDelay = 0.2;
    private const double BurstTime = 0.8;
    private const double PullDelay = 0.3;
    private const double FadeTime = 0.6;
    private const double GrowTime = 0.8;

    public static readonly Vector2 Size = new(230, 368);

    private readonly QuarlClipPlayer player = new();
    private readonly Button button = new();
    private Node shadow = null!;
    private VectorImage crystal = null!;
    private VectorImage flower = null!;
    private Group crystalFade = null!;
    private Routine? floating;
    private bool floats = true;
    private bool canOpen = state == ArtifactState.Open;

    public string GameName => game.Name;

    /// <summary>Whether a press shows the game. That of a played or locked game never does.</summary>
    public bool IsActive
    {
        set => button.Interactable = value && canOpen;
    }

    /// <summary>Somebody wants to see the game.</summary>
    public event Action<SuiteGame>? Chosen;

    /// <summary>Closes the game for the rest of the visit.</summary>
    public void Disable()
    {
        canOpen = false;
        IsActive = false;
    }

    /// <summary>Puts a flower in the crystal's place, as soon as that has floated down. What bursts off it flies to a light.</summary>
    public void Retire(Node? light)
    {
        floats = false;
        Run(Burst(light));
        Run(Bloom());
    }

    protected override void OnCreated()
    {
        Node.Add(player);
        shadow = Node.Image(MapPictures.Shadow, "Shadow").Node.At(Align.LowerCenter, new(0, 20), new(0.8f * Size.X, 60));
        shadow.Add(new Group { Opacity = 0.5f });
        flower = Node.Image(MapPictures.CrystalCleared, "Flower");
        flower.Node.Fill().Pivot = Align.LowerCenter;
        flower.Node.Active = state == ArtifactState.Cleared;
        var picture = state == ArtifactState.Locked ? MapPictures.CrystalLocked : MapPictures.Crystal(game.Name);
        crystal = Node.Image(picture, game.Name);
        crystal.Node.Fill();
        crystal.Node.Active = state != ArtifactState.Cleared;
        crystalFade = crystal.Node.Add<Group>();
        button.Face = crystal;
        button.Colors = new(Color.White, Color.Gray(0.92f), Color.Gray(0.8f), Color.White);
        button.Interactable = false;
        button.Click += () => Chosen?.Invoke(game);
        crystal.Node.Add(button);
        if (state == ArtifactState.Open) floating = Run(FloatAbout());
    }

    private IEnumerator<Wait?> FloatAbout()
    {
        // Not all in step.
        yield return Wait.Seconds(Chance.Shared.NextDouble() * FloatTime / 2);
        var times = 0;
        do
        {
            yield return Float(up: true);
            yield return Float(up: false);
        }
        while (floats && ++times < Floats);
    }

    private Tween Float(bool up) => this.Animate(FloatTime / 2, share =>
    {
        var height = (float)(up ? share : 1 - share);
        crystal.Node.Position = new(0, Reach * height);
        shadow.Scale = new(1 - 0.2f * height);
    }).With(Ease.SineInOut);

    private IEnumerator<Wait?> Burst(Node? light)
    {
        yield return Wait.Seconds(BurstDelay);
        var color = Color.Rgb(0xD6C2FF);
        // It flies before everything else on the map.
        var dust = Node.Parent!.Add("Dust").At(Align.Center, Node.Position, default).Add(new Particles
        {
            Rate = 70, Duration = (float)BurstTime, Life = (2, 2.6f), Speed = (80, 320), Size = (18, 6), Drag = 0.8f,
            Colors = (color, color.WithAlpha(0.4f)),
        });
        yield return Wait.Seconds(BurstTime + PullDelay);
        // Without it, the dust would fly past the light.
        dust.Drag = 0.98f;
        if (light is not null) dust.Attraction = (dust.Node.FromWorld(light.WorldPosition), Pull, 3000);
        yield return Wait.Until(() => !dust.Busy);
        dust.Node.Destroy();
    }

    private IEnumerator<Wait?> Bloom()
    {
        player.PlayStream(FeedbackSounds.TwoToneSuccess(softerBy: 6));
        yield return floating;
        crystalFade.Fade(0, FadeTime);
        flower.Node.Active = true;
        flower.Node.Scale = Vector2.Zero;
        yield return flower.Grow(Vector2.One, GrowTime).With(Ease.BackOut);
        crystal.Node.Active = false;
    }
}
