/*
 * Checks how the kinds of step templates turn a step number into a value: linear, exponential and
 * list steps. GetValue takes whole steps, GetPartialValue takes fractions, as a threshold may lie
 * between two steps, and CouldStepTo tells whether a step exists within the limits. Exponential
 * and list steps are initialized before they are asked for values.
 */
namespace Quarl.Parameters.Tests;

public class StepTemplateTests
{
    /// <summary>
    /// Step 35 gives 50 - 70 = -20, which is the limit itself and can be reached. Step 36 would be
    /// -22 and comes as -20 too, so only CouldStepTo tells them apart. Step -25 goes upwards to 100
    /// and is held at 90.
    /// </summary>
    [Theory]
    [InlineData(true, 3, 44, true)]
    [InlineData(false, 3, 56, true)]
    [InlineData(true, 35, -20, true)]
    [InlineData(true, 36, -20, false)]
    [InlineData(true, -25, 90, false)]
    public void Linear_steps_stay_within_their_bounds(bool decrease, int step, double value, bool isReachable)
    {
        SimpleDoubleLinearSteps steps = new() { BaseValue = 50, BaseStepSize = 2, Minimum = -20, Maximum = 90, DecreaseParameter = decrease };

        Assert.Equal(value, steps.GetValue(step));
        Assert.Equal(isReachable, steps.CouldStepTo(step));
    }

    [Fact]
    public void A_step_that_meets_a_limit_is_within_it_though_decimals_are_rounded()
    {
        // As doubles, 3 * 0.1 is a little more than 0.3, so the result falls just below 0. An
        // exact comparison with a limit of 0 would refuse the step.
        Assert.True(new SimpleDoubleLinearSteps { BaseValue = 0.3, BaseStepSize = 0.1, Maximum = 1, DecreaseParameter = true }.CouldStepTo(3));
        SimpleDoubleExponentialSteps steps = new()
        {
            BaseValue = 0.7, BaseMajorFactor = 10, StepsPerMajorFactor = 10, Minimum = 0.07, Maximum = 1, DecreaseParameter = true,
        };
        steps.Initialize();
        // Ten steps divide 0.7 by 10, which meets the minimum of 0.07 but for rounding. The
        // eleventh is truly below it, so the tolerance must stay far smaller than a step.
        Assert.Equal([true, false], new[] { 10, 11 }.Select(steps.CouldStepTo));
    }

    [Fact]
    public void A_threshold_of_whole_numbers_keeps_its_fraction()
    {
        SimpleIntLinearSteps steps = new() { BaseValue = 10, BaseStepSize = 3, Minimum = 0, Maximum = 100, DecreaseParameter = false };

        Assert.Equal(16, steps.GetValue(2));
        // 10 + 1.5 * 3 = 14.5, which isn't rounded although the steps have whole values.
        Assert.Equal(14.5, steps.GetPartialValue(1.5));
        // The product with the step size exceeds what an int holds. It must end at the maximum and
        // not wrap round to a negative number.
        Assert.Equal(100, steps.GetValue(int.MaxValue));
    }

    /// <summary>
    /// The value is convergence + (base - convergence) / 2^(step / stepsPerFactor), held within the
    /// limits. From 50 towards 0, step 5 of 10 gives 50 / √2, and step -10 gives 100, held at 90.
    /// From 2 with a convergence of 10 the distance is -8, and step 1 doubles it to -16, which
    /// gives -6.
    /// </summary>
    [Theory]
    [InlineData(50, 0, 10, 10, 25)]
    [InlineData(50, 0, 10, 5, 35.35533905932738)]
    [InlineData(50, 0, 10, -10, 90)]
    // Below the convergence value a step down moves away from it.
    [InlineData(2, 10, 1, 1, -6)]
    [InlineData(2, 10, 1, -1, 6)]
    public void Exponential_steps_divide_the_distance(double baseValue, double convergence, double stepsPerFactor, double step, double value)
    {
        SimpleDoubleExponentialSteps steps = new()
        {
            BaseValue = baseValue,
            ConvergenceValue = convergence,
            BaseMajorFactor = 2,
            StepsPerMajorFactor = stepsPerFactor,
            Minimum = -20,
            Maximum = 90,
        };
        steps.Initialize();

        Assert.Equal(value, steps.GetPartialValue(step), 12);
    }

    [Fact]
    public void Lists_have_no_values_between_their_entries()
    {
        // Repeated commas, spaces and line breaks part values without making empty ones, so the
        // list is 1, 2.5 and 3.
        SimpleDoubleListSteps steps = new() { ValueList = ",,1.0  2.5,\r\n3" };
        steps.Initialize();

        Assert.Equal([1, 2.5, 3, 3], new[] { -1, 1, 2, 5 }.Select(steps.GetValue));
        // A fraction goes to the nearest entry, and a half to the even index: 0.5 to index 0 and
        // 1.5 to index 2. Steps beyond the ends give the first or last entry.
        Assert.Equal([1, 3, 3], new[] { 0.5, 1.5, 7 }.Select(steps.GetPartialValue));
        Assert.Equal([false, true, false], new[] { -1, 2, 3 }.Select(steps.CouldStepTo));
        Assert.Equal(double.NaN, steps.GetPartialValue(double.NaN));
    }

    /// <summary>
    /// A comma parts values, so "62,5 61,5" is read as four numbers. It is marked where commas
    /// without a space stand beside spaces or line breaks that also part values. Decimal points, or
    /// commas as the only separator, leave no doubt.
    /// </summary>
    [Theory]
    [InlineData("62,5 61,5 60,5", "\"62,5\" is two of them")]
    [InlineData("62,5\n61,5", "\"62,5\" is two of them")]
    [InlineData("62,5", null)]
    [InlineData("62,5, 61,5", null)]
    [InlineData("62.5, 61.5", null)]
    [InlineData("62, 61,", null)]
    [InlineData("62.5,61.5 60.5,59.5", null)]
    [InlineData("62,61,60", null)]
    public void Decimal_commas_are_marked_where_they_part_no_values(string values, string? mark)
    {
        var fault = new SimpleDoubleListSteps { ValueList = values }.FindFault();
        Assert.Equal(mark is not null, fault is { LetsRun: true });
        if (mark is not null) Assert.Contains(mark, fault!.Message);
    }
}
