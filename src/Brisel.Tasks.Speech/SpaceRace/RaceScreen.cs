/*
 * Lays out the race: chief, pipes and controls in the left column, the track beside them.
 * OfferSentence and OfferBoost both run Offer, which unlocks one button until it is pressed. Count
 * and StopClock share the meter, the first showing a number at full strength, the second dimming
 * it. Repairs puts its tools into Controls and speaks through Chief.
 */
using Quarl.Host;

namespace Brisel.Tasks.Speech;

/// <summary>The pipes that bring the fuel, the race beside them, and the chief above.</summary>
internal sealed class RaceScreen
{
    private const float TileSize = 150;

    private readonly Button listen;
    private readonly Button boost;
    private readonly Group meter;
    private readonly Label countdown;
    private readonly Label caption;
    private Tween? fading;
    /// <summary>
    /// Shared by both buttons, so only one offer may run at a time; a second would reset the flag
    /// for the first.
    /// </summary>
    private bool pressed;

    public RaceScreen(Node room)
    {
        var table = room.Row("Table", Theme.Gap, Margins.All(28), Align.Center).Fill().Stretched();
        table.Add(new Box { Tint = GameTable.Face, Corner = 36 });
        var left = table.Column("Left", Theme.Gap, alignment: Align.Center).Stretched().Sized(width: PipeBoard.WidthOf(TileSize));
        Chief = new(left);
        Board = new(left, TileSize);
        Controls = left.Row("Controls", Theme.Gap).Sized(height: Theme.LargeControlHeight);
        listen = Controls.TableButton("Listen", () => pressed = true, isMain: true);
        boost = Controls.TableButton("Boost", () => pressed = true, isMain: true);
        // Only the disabled color is kept from the button's former colors.
        boost.Colors = ControlColors.Of(Color.Rgb(0xE07A1F)) with { Disabled = boost.Colors.Disabled };
        foreach (var button in new[] { listen, boost }) button.Node.Sized(width: 350);
        listen.Interactable = boost.Interactable = false;
        var column = Controls.Column("Meter", 0, alignment: Align.Center).Sized(width: 330);
        meter = column.Add<Group>();
        countdown = column.Text("", 84, bold: true, Align.Center);
        countdown.Tint = GameTable.Gold;
        caption = column.Text("", Theme.TextSize, alignment: Align.Center);
        caption.Tint = GameTable.Soft;
        Track = new(table);
    }

    public Chief Chief { get; }

    public PipeBoard Board { get; }

    public RaceTrack Track { get; }

    /// <summary>Where the tools lie, beside the buttons.</summary>
    public Node Controls { get; }

    /// <summary>
    /// OfferSentence unlocks the button but doesn't bring it back into view.
    /// </summary>
    public void HideListenButton() => listen.Node.Active = false;

    /// <summary>Shows how many answers or seconds are left.</summary>
    public void Count(int left, string what)
    {
        // A fade that still runs would pull the opacity down again, so it is stopped before the
        // meter returns to 1. A count of 7 reads 07.
        fading?.Stop();
        (countdown.Text, caption.Text, meter.Opacity) = ($"{left:00}", what, 1);
    }

    /// <summary>Lets the seconds fade that no longer pass.</summary>
    public void StopClock() => fading = meter.Fade(0.45f, 0.25);

    public IEnumerator<Wait?> OfferSentence() => Offer(listen);

    public IEnumerator<Wait?> OfferBoost() => Offer(boost);

    private IEnumerator<Wait?> Offer(Button button)
    {
        // A press from an earlier offer must not answer this one.
        pressed = false;
        button.Interactable = true;
        try
        {
            yield return Wait.Until(() => pressed);
        }
        finally
        {
            button.Interactable = false;
        }
    }
}
