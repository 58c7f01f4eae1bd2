/*
 * Keeps the chief's sentences in one place: single ones as constants, and speeches as arrays that
 * suit Chief.Tell, which waits for the player after each sentence. The names have to match the
 * rockets that RaceTrack labels.
 */
namespace Brisel.Tasks.Speech;

/// <summary>What the chief says in a race.</summary>
internal static class RaceTexts
{
    public const string PressListen = "Press Listen, Charlie. Somebody will call you.";
    public const string Listen = "Where does the voice send Charlie? Don't mind the others.";
    public const string PressTile = "Press the number that you heard, in its color.";
    public const string ListenAgain = "That was another one. Press Listen, and hear it again.";
    /// <summary>
    /// Repairs compares the chief's text with this order, or the one for fire, to see whether it
    /// still stands there before it puts the earlier text back.
    /// </summary>
    public const string Leak = "A pipe leaks! Drag the wrench onto it.";
    public const string Fire = "A pipe burns! Drag the extinguisher onto it.";
    /// <summary>
    /// Repairs passes this to Chief.Tell after the first miss only.
    /// </summary>
    public const string Missed = "The wrench helps against leaks, the extinguisher against fires. Drag it there quickly, or the others get ahead!";
    public const string PressBoost = "Press Boost when you are ready!";
    public const string Solve = "Turn the pipes until the fuel can flow from left to right!";

    /// <summary>
    /// The 25 seconds are plain text and don't follow a changed time limit.
    /// </summary>
    public static readonly string[] FirstBoost =
    [
        "Well done, Charlie! The boost is ready.",
        "When you press it, some of the right pipes show themselves. But Tiger and Baron will set off for the finish, too.",
        "Turn the other pipes until the fuel can flow from left to right. You have 25 seconds.",
    ];

    public static readonly string[] Boost = ["The boost is ready. Turn the last pipes before Tiger and Baron are there!"];
    public static readonly string[] Won = ["You have won, Charlie! On to the next race."];
    public static readonly string[] WonAll = ["Another victory, Charlie! What a pilot."];
    public static readonly string[] Lost = ["Tiger and Baron were faster this time. You will get them next time."];
}
