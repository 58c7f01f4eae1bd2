using Quarl.Host;

namespace Brisel.Laboratory;

/// <summary>Keeps a unit right behind what is typed into a field.</summary>
internal sealed class UnitText : Component
{
    private Label typed = null!;
    private Label unit = null!;

    public required TextField Field { get; init; }

    public required string Unit { get; init; }

    protected override void OnCreated()
    {
        typed = Node.Add("Typed").Add(new Label { Plain = true, Wrap = false, Size = Field.TextSize });
        typed.Node.Active = false;
        unit = Node.Add("Unit").Fill().Add(new Label
        {
            Text = Unit,
            Size = Field.TextSize,
            SmallestSize = 20,
            Tint = Theme.Muted,
            Alignment = Align.MiddleLeft,
        });
        Follow();
    }

    protected override void OnLateFrame()
    {
        if (typed.Text != Field.Text) Follow();
        Engine.Arrange();
        // What an empty field says itself stands in the same place. A long number leaves no room for the unit.
        unit.Node.Active = (Field.Text != "" || Field.Hint == "") && unit.Wish(Axis.X)!.Value.Minimum <= unit.Node.Width;
    }

    private void Follow()
    {
        typed.Text = Field.Text;
        unit.Node.Fill(Theme.Gap + typed.Wish(Axis.X)!.Value.Preferred + Theme.SmallGap, 0, Theme.SmallGap, 0);
    }
}
