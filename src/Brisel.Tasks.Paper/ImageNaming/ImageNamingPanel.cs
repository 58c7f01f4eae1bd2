/*
 * Shows the pictures of a set one after another and records what is said to each. Present drives
 * it: for each picture it fills the sheet, starts a recording, lets WaitForName decide when the
 * picture goes, and keeps the recording after a pause. The field name ties the steps together,
 * because KeepRecording files the answer under whatever it holds then. The entries gather in
 * recordings, which WriteRecord puts into the log with the stage's settings.
 */
using Quarl.Utility;
using System.Text.Json.Nodes;
using Brisel.Shell;
using Brisel.Stimuli;
using Quarl.Host;

namespace Brisel.Tasks.Paper;

/// <summary>The participant says what pictures show. Rare things are hard to name when words begin to fail.</summary>
public sealed class ImageNamingPanel : SpeakingPanel<WordListBostonImagesStageInfo>
{
    /// <summary>
    /// A JSON node can have only one parent, so the record gets a copy and the panel's own array
    /// stays free to grow.
    /// </summary>
    private static readonly LogRecord<ImageNamingPanel> Battery = new("BatteryLog", "`ImagesRecall`: the participant has named pictures.")
    {
        { "Parameters", "The stage's settings.", panel => panel.StageInfo.Serialize() },
        { "Recordings", "One for each picture: see below.", panel => panel.recordings.DeepClone() },
    };

    private static readonly LogRecord<(SpokenAnswer Answer, string Image)> Named =
        new("BatteryLog", "In a record of `ImagesRecall`, each of the `Recordings` holds:")
        {
            { "StartTime", "ms since 1970", "When the picture was shown and the first sample taken.", named => named.Answer.StartTime },
            { "EndTime", "ms since 1970", "When the last sample was taken.", named => named.Answer.EndTime },
            { "Image", "What the picture shows.", named => named.Image },
            { "RecordingName", "The Ogg file, below `Logs/Permanent`.", named => named.Answer.FileName },
            named => named.Answer,
        };

    private readonly JsonArray recordings = [];

    /// <summary>What the picture shows that was shown last.</summary>
    private string name = "";

    protected override IEnumerator<Wait?> Present()
    {
        Title.SetText(StageInfo.TitleText);
        yield return NeedMicrophone();
        using var pictures = ACTLibrary.GetBostonImages(StageInfo.ImageSet, StageInfo.UseNewImages).GetEnumerator();
        // Looks one picture ahead, so that the button can say whether another follows. An empty
        // set skips the loop.
        for (var hasNext = pictures.MoveNext(); hasNext;)
        {
            var picture = pictures.Current;
            name = ACTLibrary.GetContent(picture.FileName);
            // Moves the enumerator on, so the current picture and its name must be taken before
            // this.
            hasNext = pictures.MoveNext();
            DoneButton.SetText(hasNext ? StageInfo.NextButtonText : Texts.ContinueButtonText);
            var page = ShowPicture(picture.Picture);
            yield return Record(name);
            yield return Wait.For(WaitForName());
            page.Destroy();
            // The sheet is already empty here, but the recording is kept only after the pause, so
            // a late answer still belongs to this picture.
            yield return Wait.Seconds(StageInfo.IntertrialInterval / 1000.0);
            KeepRecording();
            KeepDraft();
            yield return null; // for a moment the dot goes out
        }
    }

    protected override void WriteRecord(BatteryLog log, Moment startTime) => log.Write("ImagesRecall", startTime, Battery, this);

    /// <summary>
    /// Must run before name changes to the next picture, or the answer would be filed under the
    /// wrong one.
    /// </summary>
    private protected override void KeepRecording()
    {
        base.KeepRecording();
        recordings.Add(Named.Of((Recorder.Answer!, name)));
    }

    /// <summary>
    /// Ends the picture by time or by button. With a minimum of 2000 ms and a timeout of 10000 ms,
    /// the button comes after 2 s and the picture goes after 10 s at the latest. Without a timeout
    /// the limit is infinite, and only the button ends it.
    /// </summary>
    private IEnumerator<Wait?> WaitForName()
    {
        var least = StageInfo.MinRecordTime / 1000.0;
        var most = StageInfo.EndTrialType is EndTrialTypeTimeout timeout ? timeout.MaxRecordTime / 1000.0 : double.PositiveInfinity;
        var begun = Time.Now;
        yield return Wait.Seconds(Math.Min(least, most));
        // A timeout no longer than the minimum has already run out: with 1500 against 2000 ms the
        // picture goes after 1.5 s, and the button is never offered.
        if (most <= least) yield break;
        OfferToContinue();
        yield return Wait.Until(() => IsDone || Time.Now - begun >= most);
        OfferToContinue(false);
    }

    private Node ShowPicture(Picture picture)
    {
        // No margin below, because the room for the dot closes the page there. The picture takes
        // the height that caption and dot leave over.
        var page = Sheet.Column("Page", Theme.Gap, new(Theme.Edge, Theme.Edge, Theme.Edge, 0)).Fill().Stretched();
        page.Add("Place").Flexible().Image(picture, "Picture").Node.Fill();
        var caption = page.Text("", Theme.TitleSize, alignment: Align.Center);
        caption.SmallestSize = Theme.TextSize;
        caption.SetText(StageInfo.ImageCaption);
        page.Add("Room for the dot").Sized(height: RecordingDot.Room);
        return page;
    }
}
