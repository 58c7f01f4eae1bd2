using Brisel.Shell;
using Quarl.Host;

namespace Brisel.Tasks.Cognitive;

public enum Direction { Left, Right }

/// <summary>Two large buttons at the bottom of a task, one for each side. The arrow keys press them too.</summary>
public static class SideAnswers
{
    public const float Height = 280;

    public static Answers<Direction> AddSideAnswers(this Node room)
    {
        var answers = room.Add<Answers<Direction>>();
        var buttons = room.AddAnswerRow();
        Add(Direction.Left, Key.Left);
        Add(Direction.Right, Key.Right);
        return answers;

        void Add(Direction direction, Key key)
        {
            var button = answers.Add(buttons, $"{direction}", Drawings.Arrow, direction, key);
            button.Node.Sized(height: Height).Flexible();
            button.Picture!.Node.Scale = new(direction == Direction.Left ? 1 : -1, 1);
        }
    }

    /// <summary>The place of the buttons.</summary>
    public static Node AddAnswerRow(this Node room) =>
        room.Row("Answers", Theme.Gap * 2).Anchor(default, new(1, 0), default, new(0, Height));
}
