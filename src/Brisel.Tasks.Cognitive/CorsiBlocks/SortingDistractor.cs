using System.Numerics;
using Brisel.Shell;
using Quarl.DataStructures.Generic;
using Quarl.Host;

namespace Brisel.Tasks.Cognitive;

/// <summary>
/// What keeps people from repeating a sequence to themselves: in between they give a dog its bone, or a monkey its banana.
/// </summary>
internal sealed class SortingDistractor(Node room)
{
    private const int EnoughPercent = 85;
    private const float AnimalSize = 340;
    private const float FoodSize = 380;

    private static readonly VectorPicture Bone = VectorPicture.Load(typeof(SortingDistractor).Assembly, "Bone");
    private static readonly VectorPicture Banana = NBackStimuli.LoadPicture("Banana");

    private readonly DepletableBag<bool> dogs = new([true, true, true, false, false, false], autoRefill: true);
    private readonly DepletableBag<bool> bonesOnLeft = new([true, true, true, false, false, false], autoRefill: true);
    private int hits;
    private int others;

    /// <summary>Whether the last animal got its food; null when it got nothing.</summary>
    public bool? IsCorrect { get; private set; }

    /// <summary>Forgets how well it went so far.</summary>
    public void Reset() => hits = others = 0;

    /// <summary>Shows an animal, and waits until it was dragged to one of the two, or time is up.</summary>
    /// <param name="request">Says what to do with it.</param>
    public IEnumerator<Wait?> Play(string request, double seconds)
    {
        IsCorrect = null;
        var panel = room.Add("Distractor").Fill();
        try
        {
            Build(panel, request);
            var deadline = Time.Now + seconds;
            yield return Wait.Until(() => IsCorrect is not null || Time.Now >= deadline);
            if (IsCorrect == true) hits++;
            else others++;
        }
        finally
        {
            panel.Destroy();
        }
    }

    private void Build(Node panel, string request)
    {
        var percent = others == 0 ? 100 : 100 * hits / (hits + others);
        var score = panel.Text($"{percent}%", Theme.TitleSize, bold: true, Align.Center);
        score.Node.At(Align.UpperCenter, new(0, -80), new(400, 120));
        score.Tint = percent >= EnoughPercent ? Theme.Text : Theme.Danger;

        panel.Text(request, Theme.HeadingSize, alignment: Align.Center).Node.At(Align.Center, new(0, 20), new(600, 100));

        var isDog = dogs.PopNext();
        var boneOnLeft = bonesOnLeft.PopNext();
        AddFood("Bone", Bone, boneOnLeft, isRight: isDog);
        AddFood("Banana", Banana, !boneOnLeft, isRight: !isDog);

        var animal = panel.Image(isDog ? Drawings.DogFace : Drawings.MonkeyFace, "Animal").Node;
        var home = new Vector2(0, -220);
        animal.At(Align.Center, home, new(AnimalSize));
        var drag = animal.Add(new Touchable { DragsAtOnce = true });
        drag.DragMoved += finger => animal.LocalPosition += finger.Movement;
        drag.DragEnded += _ => animal.Position = home;

        void AddFood(string name, VectorPicture picture, bool onLeft, bool isRight)
        {
            var place = panel.Add($"{name}Place").At(new(onLeft ? 0.2f : 0.8f, 0.5f), new(0, 120), new(FoodSize)).AsCard();
            place.Image(picture, name).Node.Fill(50);
            place.Add<Touchable>().Dropped += _ => IsCorrect = isRight;
        }
    }
}
