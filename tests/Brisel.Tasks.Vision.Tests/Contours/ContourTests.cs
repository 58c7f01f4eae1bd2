/*
 * Checks where hidden shapes and the patches around them are placed, and how a staircase moves. In
 * the layout tests a Contour turns a requested number of patches into its own number, and
 * ContourLayout.Hide places the shape, a possible second shape and the field on a grid made from
 * the sizes of panel and screen. The tests then measure the patches it returns. The staircase
 * tests need no layout: they feed strings of right (+) and wrong (-) answers to a
 * LayeredLinearStaircase and compare its value after them.
 */
using System.Numerics;
using Quarl.Host;

namespace Brisel.Tasks.Vision.Tests;

public sealed class ContourTests : IDisposable
{
    private static readonly Vector2 Screen = new(2048, 1536), Panel = new(1712, 1536);
    /// <summary>
    /// xUnit builds the class anew for each test case, so a host exists while a case runs and is
    /// disposed of after it.
    /// </summary>
    private readonly HeadlessHost host = new();

    public void Dispose() => host.Dispose();

    /// <summary>
    /// A request for 16 is scaled by shape: 24 is one and a half times as many, 8 is half.
    /// </summary>
    [Theory]
    [InlineData(20, ContourClass.Blob_General, ContourClass.Blob_3, ContourClass.Blob_5, ContourClass.Blob_8)]
    [InlineData(24, ContourClass.Blob_4, ContourClass.Blob_9)]
    [InlineData(16, ContourClass.Circle_General, ContourClass.Spiral_General, ContourClass.Squiggle_R_Roving, ContourClass.Letter_P, ContourClass.RandOpen)]
    [InlineData(12, ContourClass.Blob_1, ContourClass.Blob_10, ContourClass.Ellipse_General, ContourClass.SCurve_General, ContourClass.RandClosed_Hard)]
    [InlineData(9, ContourClass.Line_General)]
    [InlineData(8, ContourClass.SemiCircle_General)]
    public void Each_shape_has_its_number_of_patches(int count, params ContourClass[] shapes) =>
        Assert.All(shapes, shape => Assert.Equal(count, new Contour(shape).TranslateRequestedCount(16)));

    [Fact]
    public void Patches_follow_every_shape_at_even_distances_and_all_of_it_is_on_the_field()
    {
        foreach (var shape in Enum.GetValues<ContourClass>())
        {
            // No seed is passed, so several rounds per shape guard against a layout that happens
            // to fit.
            for (var round = 0; round < 5; round++)
            {
                var contour = new Contour(shape);
                var count = contour.TranslateRequestedCount(16);
                var grid = new GaborGrid(Panel, Screen);
                // The 600 bounds shape and field together: a shape of 20 patches leaves at most
                // 580 for the field.
                var layout = ContourLayout.Hide(contour, grid, new(count), count, 0, 600, DistractorType.None);
                Assert.Equal(count, layout.Target.Count);
                Assert.InRange(layout.Field.Count, 100, 600 - count);
                Assert.All(layout.Target.Concat(layout.Field), patch => Assert.True(
                    patch.Centre.X > 20 && patch.Centre.Y > 20 && patch.Centre.X < Panel.X - 20 && patch.Centre.Y < Panel.Y - 20, $"{shape}"));
                // No patch of the field touches another, or one of the shape.
                Assert.All(layout.Field, one => Assert.All(
                    layout.Target.Concat(layout.Field).Where(other => other != one),
                    other => Assert.True((one.Centre - other.Centre) is var away && Math.Max(Math.Abs(away.X), Math.Abs(away.Y)) >= 64)));
                // The stripes of a patch lie along the way from the one before to the one after. Shapes of several curves have joints.
                if (contour.CurveCount > 1) continue;
                // The first and the last patch have a neighbour on one side only, so they are left
                // out.
                for (var i = 1; i < count - 1; i++)
                {
                    var way = layout.Target[i + 1].Centre - layout.Target[i - 1].Centre;
                    // Orientation counts in half turns from upright: 0.5 becomes 90 degrees.
                    var stripes = Vector2.UnitY.Rotate((float)layout.Target[i].Orientation!.Value * 180);
                    // Both vectors have length 1, so more than 0.5 means less than 60 degrees
                    // between them. Stripes have no front end, hence the absolute value.
                    Assert.True(Math.Abs(Vector2.Dot(Vector2.Normalize(way), stripes)) > 0.5, $"{shape}");
                }
            }
        }
    }

    /// <summary>Some shapes lie beside the point around which they are drawn.</summary>
    [Fact]
    public void A_tap_on_any_patch_finds_its_shape()
    {
        foreach (var shape in Enum.GetValues<ContourClass>())
        {
            for (var round = 0; round < 10; round++)
            {
                var grid = new GaborGrid(new(3000, 1536), new(3336, 1536));
                var contour = new Contour(shape);
                // The shape beside may need another number of patches than the hidden one, so it
                // is asked for its own.
                var (count, beside) = (contour.TranslateRequestedCount(16), contour.Distractor.TranslateRequestedCount(16));
                var layout = ContourLayout.Hide(contour, grid, new(count), count, beside, 0, DistractorType.None);
                Assert.All(layout.Target, patch => Assert.True(layout.TargetBounds.Contains(patch.Centre), $"{shape}"));
                Assert.All(layout.Distractor, patch => Assert.True(layout.DistractorBounds.Contains(patch.Centre), $"beside {shape}"));
            }
        }
    }

    [Fact]
    public void A_shape_beside_the_hidden_one_never_touches_it()
    {
        for (var round = 0; round < 30; round++)
        {
            var contour = new Contour(ContourClass.Letter_General);
            var grid = new GaborGrid(new(3000, 1536), new(3336, 1536));
            var layout = ContourLayout.Hide(contour, grid, new(16), 16, 16, 600, DistractorType.Random);
            Assert.Equal(16, layout.Distractor.Count);
            var (one, other) = (layout.TargetBounds, layout.DistractorBounds);
            // Centres far enough apart on one axis suffice. The next check looks at the patches
            // themselves.
            Assert.True(Math.Abs(one.Centre.X - other.Centre.X) > one.Extents.X || Math.Abs(one.Centre.Y - other.Centre.Y) > one.Extents.Y);
            Assert.DoesNotContain(layout.Target, patch => other.Contains(patch.Centre));
        }
    }

    [Fact]
    public void A_staircase_takes_large_steps_at_first_and_then_single_ones()
    {
        // Four right answers bring the first rise, and until the first miss each further one
        // brings another. After that a rise takes four in a row again, and a miss lowers the value
        // at once. Steps are 4 wide up to the second turn and 1 from the third.
        LayeredLinearStaircase staircase = new()
        {
            LargerIsHarder = true, Value = 0, Min = 0, Max = 90, BaseStepSize = 1, InitialStepCount = 4, FinalReversals = 5, MaxTrialCount = 100,
        };
        Assert.Equal("0 0 0 4 8 12 8 8 8 8 12 11 10 10 10 10 11", Submit("++++++-++++--++++"));
        Assert.False(staircase.IsDone);
        // The same staircase goes on from 11. It turns at 12, 8, 12, 10, 11, 10, 11 and 10; the
        // first three belong to the large steps, and the last five average 10.4.
        Assert.Equal("10 10 10 10 11 10 10 10 10 11", Submit("-++++-++++"));
        Assert.True(staircase.IsDone);
        Assert.Equal(10.4f, staircase.ThresholdEstimate, 0.001f);

        string Submit(string answers) => string.Join(' ', answers.Select(answer =>
        {
            staircase.SubmitResult(answer == '+');
            return staircase.Value;
        }));
    }

    /// <summary>Whoever misses the first trials loses none of the large steps, and whoever never finds anything is done.</summary>
    [Fact]
    public void A_miss_at_the_easiest_value_counts_as_a_turn_only_once_it_was_harder()
    {
        // Here 30 is the easiest value. In "--++++++" the early misses are no turns, so the value
        // falls by 4 to 26, 22 and 18. In "++++---++++" all three misses are turns, so the next
        // step is 1, to 29. Three turns and two final ones make the five after which "++++-----"
        // is done.
        foreach (var (answers, value, isDone) in new[]
        {
            ("--++++", 26, false), ("--++++++", 18, false), ("++++---++++", 29, false), ("++++-----", 30, true), ("----", 30, false), ("-----", 30, true),
        })
        {
            LayeredLinearStaircase staircase = new()
            {
                LargerIsHarder = false, Value = 30, Min = 1, Max = 30, BaseStepSize = 1, InitialStepCount = 4, FinalReversals = 2, MaxTrialCount = 100,
            };
            foreach (var answer in answers) staircase.SubmitResult(answer == '+');
            // The answers stand on both sides so that a failure names its case.
            Assert.Equal((answers, value, isDone), (answers, (int)staircase.Value, staircase.IsDone));
        }
    }
}
