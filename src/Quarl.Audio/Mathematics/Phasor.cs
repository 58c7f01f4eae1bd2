namespace Quarl.Mathematics;

/// <summary>A pointer that turns steadily. At every step it has the exact angle, however long it has turned.</summary>
/// <param name="start">The pointer at step 0.</param>
/// <param name="frequency">Turns for each step.</param>
internal sealed class Phasor(Complex64 start, double frequency)
{
    /// <summary>Steps after which the pointer is set anew, before its rounding errors could be heard.</summary>
    private const int RenewalInterval = 256;

    private readonly Complex64 turn = Complex64.FromPolarCoordinates(1, 2 * Math.PI * frequency);
    private Complex64 pointer;
    private long position;

    public Complex64 Next()
    {
        if (position % RenewalInterval == 0) pointer = start.Rotation(2 * Math.PI * (frequency * position % 1));
        var value = pointer;
        pointer *= turn;
        position++;
        return value;
    }

    public void Seek(int position)
    {
        // Goes the same steps from the last renewal as reading does, so that the result is the same to the last bit.
        var steps = GeneralMath.Mod(position, RenewalInterval);
        this.position = position - steps;
        for (var i = 0; i < steps; i++) Next();
    }
}
