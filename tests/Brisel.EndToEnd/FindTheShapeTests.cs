/*
 * Plays the battery "Find the shape" from its button to the closing words, at two window sizes.
 * Scripted participants answer the contour tutorial, the contour task and the leaning patches in
 * turn, and the records of "Ada" are then compared with how they behaved.
 */
using System.Text.Json.Nodes;
using Brisel.Tasks.Vision.Tests;
using Quarl.Host;

namespace Brisel.EndToEnd;

/// <summary>The sample battery for the eyes, with somebody who finds most shapes and sees faint patches up to a point.</summary>
public sealed class FindTheShapeTests
{
    [Theory]
    [InlineData(1280, 800)]
    [InlineData(1024, 768)]
    public void Somebody_finds_shapes_and_tells_which_way_patches_lean(int width, int height)
    {
        const double faintest = 0.02;
        using var device = new NewDevice(width, height);
        var host = device.Host;
        device.Press("Find the shape", "Start");
        host.Type("Ada");
        device.Press("Continue", "Continue");
        new ContourParticipant(host, "GaborContourTutorial").Play();
        // The first value is false for trials 5, 11, 17 and so on, so one shape in six is missed.
        new ContourParticipant(host, "GaborContourTask") { Think = trial => new(trial % 6 != 5, 1.2) }.Play();
        host.Run(0.5);
        device.Press("Continue");
        var guess = new Random(1);
        new LearningParticipant(host)
        {
            // Below a contrast of 0.02 the answer is a seeded guess, from there on it is right.
            // The estimated threshold must therefore land between 0.01 and 0.04.
            Think = trial => trial.Patches.Single().Features is var seen && (seen.Contrast < faintest ? guess.Next(2) == 0 : seen.Orientation > 0)
                ? Key.Left
                : Key.Right,
        }.Play();
        host.Run(0.5);
        Assert.True(host.Shows("Done. Thank you!"));

        JsonNode[] outcomes = [.. NewDevice.Records("Ada", 0, "BatteryLog").Where(record => $"{record["StageType"]}" != "Stage")];
        Assert.Equal(["GaborContour", "PLAssessment"], outcomes.Select(outcome => $"{outcome["StageType"]}"));
        Assert.InRange(double.Parse($"{outcomes[1]["Thresholds"]![0]!["Threshold"]}"), faintest / 2, faintest * 2);
        Assert.Empty(host.Problems);
    }
}
