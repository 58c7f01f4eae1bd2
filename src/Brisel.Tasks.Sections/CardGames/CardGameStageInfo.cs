using Brisel.Shell;
using Quarl.Host;

namespace Brisel.Tasks.Sections;

/// <summary>A game with cards, which people play for pleasure. No battery can hold it, and it writes nothing down.</summary>
public abstract class CardGameStageInfo : GeneralBatteryStageInfo, IIslandTask
{
    public abstract string TaskTitle { get; }

    internal abstract string PracticeText { get; }

    /// <summary>For those who didn't get everything right.</summary>
    internal abstract string SecondPracticeText { get; }

    internal abstract string GameText { get; }

    internal virtual string PracticeButton => "Start";

    internal virtual string GameButton => "Start";

    /// <summary>How many right answers lead to the next level.</summary>
    internal virtual int AnswersToRise => 2;

    public abstract void AddEmblem(Node island);

    /// <summary>Deals the cards of a practice or of the game.</summary>
    internal abstract CardTable Deal(Node room, bool isPractice);
}
