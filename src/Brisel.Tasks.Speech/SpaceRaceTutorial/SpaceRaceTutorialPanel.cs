/*
 * Lets the chief tell the texts of the stage, with a practice before the last one. Play shows the
 * first stored board and calls Practice for each of two places; Practice repeats Ask until the
 * right pipe is pressed, then turns it and moves the rockets. Ask plays one sentence and leaves
 * the press in the board's Answer. No score is kept, so the steps on the track are fixed numbers.
 */
using Brisel.Stimuli;
using Brisel.Stimuli.SpatialRelease;
using Brisel.Tasks.Psychoacoustic;
using Quarl.Host;

namespace Brisel.Tasks.Speech;

/// <summary>The chief explains the race. Before the last word of it, the player follows two sentences that nobody disturbs.</summary>
public sealed class SpaceRaceTutorialPanel : ListeningPanel<SpaceRaceTutorialStageInfo>
{
    /// <summary>In dB SPL.</summary>
    private const double Level = 80;

    /// <summary>
    /// Both must be on the board that Play shows, since Practice goes on until a pipe of that name
    /// is pressed.
    /// </summary>
    private static readonly NamedPlace[] Places = [new(SelectionColor.Green, SelectionNumber._7), new(SelectionColor.Red, SelectionNumber._6)];

    private RaceScreen screen = null!;

    protected override IEnumerator<Wait?> Play()
    {
        string[] texts = [.. StageInfo.DialogueTexts.Select(element => element.DialogueText)];
        // Leaves before a screen is made; the index of the last text would fail on an empty list.
        if (texts.Length == 0) yield break;

        screen = new(Room);
        screen.Board.Show(PipeGrid.Read(StoredBoards.Colocated[0]));
        screen.Track.Begin();
        // Everything but the last text. If there is only one, the practice comes first.
        yield return Wait.For(screen.Chief.Tell(texts[..^1]));
        // Who went on without the recordings has nothing to try.
        if (SpatialReleaseLibrary.GetModule(TalkerLanguage.English).IsPresent)
        {
            yield return Wait.For(AwaitLevels());
            foreach (var place in Places) yield return Wait.For(Practice(place));
        }
        Finish();
        yield return Wait.For(screen.Chief.Tell(texts[^1]));
    }

    private IEnumerator<Wait?> Practice(NamedPlace place)
    {
        var sentence = new SpatialReleaseTrackInfo(Callsign.Charlie, place.Number, place.Color, Talker._0, TalkerLanguage.English);
        var request = RaceTexts.PressListen;
        do
        {
            yield return InOneGo(() => Ask(sentence, request));
            // From the second round on, the chief asks to listen again.
            request = RaceTexts.ListenAgain;
        }
        while (screen.Board.Answer!.Name != place);

        // The state is read before Press, because Turn gets the one from before it.
        var (cell, before) = (screen.Board.Answer, screen.Board.Answer.State);
        cell.Press(isRight: true);
        screen.Board.Turn(cell, before);
        screen.Board.Sparkle(cell);
        screen.Track.ShowStreak(3);
        screen.Track.Advance(own: 180, others: 45);
    }

    private IEnumerator<Wait?> Ask(SpatialReleaseTrackInfo sentence, string request)
    {
        screen.Chief.Say(request);
        yield return Wait.For(screen.OfferSentence());
        yield return Wait.For(Prepare(() => FinishedSound.AtLevel(SpatialReleaseLibrary.GetSRClip(sentence), Level)));
        try
        {
            Player.Play();
            screen.Chief.Say(RaceTexts.Listen);
            yield return Wait.Until(() => !Player.IsPlaying);
            // Ends the attempt with the board still closed, so a sentence that was cut off can't
            // be answered.
            if (!WasHeardWhole()) yield break;
            screen.Chief.Say(RaceTexts.PressTile);
            // Opened only after the sound has ended, so that no press can come before the whole
            // sentence.
            screen.Board.SetOpen(true);
            yield return Wait.Until(() => screen.Board.Answer is not null);
        }
        finally
        {
            screen.Board.SetOpen(false);
        }
    }
}
