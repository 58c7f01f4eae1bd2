/*
 * Runs the cancellation task as three blocks: dogs, cats, then both. Each has a demonstration, a
 * practice, a remedial practice and an assessment, which the stage settings switch on or off.
 * CreateBlocks hands over delegates, so rows are made only once a section is played. PlayRows then
 * takes one pattern after another, has PlayRow show it, and logs and scores the finished
 * PlayedRow. The PlayedRow decides which taps count, and the CancellationRow on the screen follows
 * it.
 */
using Brisel.Tasks.Cognitive;
using Quarl.Host;

namespace Brisel.Tasks.Sections;

/// <summary>
/// The cancellation task in sections: tap all pets in a row that look exactly like yours, from left to right, and none of those
/// that only nearly do.
/// </summary>
public sealed class RUDirCancellationPanel : RUDirTaskPanel<RUDirCancellationTaskStageInfo>
{
    /// <summary>
    /// Fixed here, while the mixed block takes its number of sets from the settings. The text shown
    /// for SingleBlockAmount says that there are ten, so the two must change together.
    /// </summary>
    private const int SetsOfSinglePets = 10;
    private const float ExampleSize = 220;

    protected override string Subtitle => "Tap on the pets that look exactly like yours.";

    protected override bool TaskOnly => StageInfo.TaskOnly;

    protected override IReadOnlyList<Block> CreateBlocks() =>
    [
        CreateBlock(Pets.Dogs, new(
            StageInfo.EnableDogTutorial, StageInfo.EnableDogPractice, StageInfo.EnableDogRemedial, StageInfo.EnableDogAssessment)),
        CreateBlock(Pets.Cats, new(
            StageInfo.EnableCatTutorial, StageInfo.EnableCatPractice, StageInfo.EnableCatRemedial, StageInfo.EnableCatAssessment)),
        CreateBlock(Pets.DogsAndCats, new(
            StageInfo.EnableMixedTutorial, StageInfo.EnableMixedPractice, StageInfo.EnableMixedRemedial, StageInfo.EnableMixedAssessment)),
    ];

    /// <summary>
    /// The demonstration page of each block uses this overload, so it shows all eight pictures even
    /// before dogs alone. The other sections use the overload below, which depends on the pets.
    /// </summary>
    protected override void AddExample(Node page) => AddRow(page, 0, 2, 3, 4, 1, 5, 6, 7);

    private static void AddRow(Node page, params int[] pets) =>
        page.AddSmallScreen(room => _ = new CancellationRow(room, pets.Select(pet => LookAlikes.DogsAndCats[pet])), height: 720, scale: 0.6f);

    private static void AddExample(Node page, Pets pets)
    {
        var toFind = page.Row("Pets to find", Theme.Edge, alignment: Align.Center);
        foreach (var pet in pets.ToFind()) toFind.Image(LookAlikes.DogsAndCats[pet], "Pet").Node.Sized(ExampleSize, ExampleSize);
        // Numbers are places in LookAlikes.DogsAndCats. The rows for one kind hold the pet to find
        // at places 0, 3 and 6, between pictures from Others. The mixed row shows each picture
        // once.
        AddRow(page, pets switch
        {
            Pets.Dogs => [0, 2, 3, 0, 4, 2, 0, 3],
            Pets.Cats => [1, 5, 6, 1, 7, 5, 1, 6],
            _ => [0, 2, 3, 4, 1, 5, 6, 7],
        });
    }

    private Block CreateBlock(Pets pets, Switches enabled)
    {
        var (title, names) = pets switch
        {
            Pets.Dogs => ("Dogs", "dogs"),
            Pets.Cats => ("Cats", "cats"),
            _ => ("Dogs and Cats", "dogs and cats"),
        };
        var instructions = $"From left to right, tap on the matching {names}.";
        return new()
        {
            Rule = $"{pets}",
            Demonstration = new(title, $"Tap on the matching {names}. I’ll show you.", () => ShowHow(pets))
            {
                AddExample = AddExample, Button = "Let's Go!", Enabled = enabled.Tutorial,
            },
            Practice = Section("Your turn to practice.", instructions, FirstPractice, enabled.Practice),
            Remedial = Section(pets == Pets.Dogs ? "Let's try again." : "Let’s try that again.", instructions, Practice, enabled.Remedial),
            ErrorsForRemedial = StageInfo.PracticeErrorsForRemedial,
            Assessment = Section(title, $"{instructions} Be fast and accurate.", Assess, enabled.Assessment),
        };

        // Practice, remedial and assessment share this example page. Only the header, the text and
        // what is played differ.
        Section Section(string header, string text, Func<IEnumerator<Wait?>> play, bool isEnabled) =>
            new(header, text, play) { AddExample = page => AddExample(page, pets), Enabled = isEnabled };

        // The very first row has a single dog to find.
        IEnumerator<Wait?> FirstPractice() => pets == Pets.Dogs
            ? PlayRows(pets, [TargetPatterns.WithOneTarget(), .. TargetPatterns.ForRows(StageInfo.PracticeBlockAmount - 1)], isPractice: true)
            : Practice();

        // Also serves as the remedial for all pets, so a second dog practice doesn't begin with
        // the single-target row again.
        IEnumerator<Wait?> Practice() => PlayRows(pets, TargetPatterns.ForRows(StageInfo.PracticeBlockAmount), isPractice: true);

        // A block ends when its time or its rows run out, whichever comes first. With the usual
        // settings, dogs have at most 10 × 10 = 100 rows in 70 s, and the mixed block 10 × 30 =
        // 300 rows in 210 s. With TaskOnly, the mixed rows get the single length, 70 s.
        IEnumerator<Wait?> Assess() => pets == Pets.DogsAndCats
            ? PlayRows(
                pets, Sets(StageInfo.NumOfSetsPerBlock, StageInfo.MixedBlockAmount), isPractice: false,
                TaskOnly ? StageInfo.SingleBlockLength : StageInfo.MixedBlockLength)
            : PlayRows(pets, Sets(SetsOfSinglePets, StageInfo.SingleBlockAmount), isPractice: false, StageInfo.SingleBlockLength);
    }

    /// <summary>
    /// Lazy: the patterns of a set are asked for only when its first row is due, so sets that time
    /// doesn't reach are never made.
    /// </summary>
    private static IEnumerable<bool[]> Sets(int sets, int rows) => Enumerable.Range(0, sets).SelectMany(_ => TargetPatterns.ForRows(rows));

    /// <param name="seconds">The row that is on the screen then is the last. With 0, all of them come.</param>
    private IEnumerator<Wait?> PlayRows(Pets pets, IEnumerable<bool[]> patterns, bool isPractice, int seconds = 0)
    {
        var countdown = new Countdown(Room);
        if (seconds > 0) countdown.Start(seconds);
        var score = new CancellationScore();
        // The lambda captures the variable, not its present value. Whenever the summary is made,
        // it has the score of all rows finished until then.
        SectionLog.Summary =
            () => SectionLog.Summarize("Cancellation", CancellationLog.Summary, new(SectionLog.ScriptContext, StageInfo.StimSet, score));
        foreach (var (number, pattern) in patterns.Index())
        {
            // Time is checked only between rows. A row that has begun is played to its end and
            // counts, even if the countdown stops meanwhile.
            if (seconds > 0 && !countdown.IsRunning) break;
            PlayedRow row = null!;
            // Taken before the row starts, because the delegate below may run more than once and
            // must set the countdown back to the same value each time.
            var timeLeft = countdown.TimeLeft;
            yield return InOneGo(() =>
            {
                // A row that was broken off has taken no time. So another one comes: nobody may look for its targets meanwhile.
                countdown.Start(timeLeft);
                // On the first run row is still null, and the given pattern is used. On a repeat
                // it holds the broken-off row, so the pattern is replaced, while the number stays
                // the same. Only the last PlayedRow is logged and scored.
                return PlayRow(row = new(number, pets, row is null ? pattern : TargetPatterns.Replace(pattern)), isPractice);
            });
            // The log begins only after the first row is complete, since it needs that row. It
            // must still come before the row itself is written.
            if (number == 0) SectionLog.Begin(CancellationLog.Start, row);
            SectionLog.Write(CancellationLog.Row, row);
            foreach (var action in row.Actions) SectionLog.Write(CancellationLog.Action, action);
            score += row.Score;
            // Counts rows with any mistake, not single mistakes. If 1 of 3 rows was perfect,
            // Errors is 2, which is the usual limit for a remedial.
            Errors = score.Rows - score.PerfectRows;
        }
        if (!isPractice) StageInfo.NotifyStats(score);
    }

    private IEnumerator<Wait?> PlayRow(PlayedRow row, bool isPractice)
    {
        yield return Wait.Shown(StageInfo.ITITime);
        var view = new CancellationRow(Room, row.Animals.Select(animal => LookAlikes.DogsAndCats[animal]));
        view.Tapped += place =>
        {
            // Only taps to the right of the last one count. After a tap on place 4, one on place 2
            // is neither recorded nor marked.
            if (!row.Tap(place, view.Age)) return;
            view.Check(place);
            if (isPractice) view.ShowFace(place, row.Targets[place]);
        };
        view.NextPressed += () =>
        {
            // Recorded before the view ends, so that the row's last action is the one that closed
            // it. EndTime and TimedOut read that last action.
            row.Leave(view.Age);
            view.End();
        };
        try
        {
            // Practice rows have no time limit, so they end only with the button for the next row.
            yield return view.Ask(isPractice ? double.PositiveInfinity : StageInfo.TimePerRow);
            // Ages are in milliseconds and the setting is in seconds: 6 s is recorded as 6000. The
            // limit itself is recorded, not the measured age.
            if (view.TimedOut) row.RunOut(StageInfo.TimePerRow * 1000);
            // Actions hold only their age and add ShownTime when Time is read. So this must be set
            // before PlayRows logs them.
            row.ShownTime = view.StartTime;
        }
        finally
        {
            // In a finally block, so that the row also leaves the screen when the iterator is
            // disposed of halfway.
            view.Node.Destroy();
        }
    }

    private IEnumerator<Wait?> ShowHow(Pets pets)
    {
        var demonstration = new CancellationDemonstration(Room.Add("Demonstration").Fill(), pets.ToFind());
        return pets switch
        {
            Pets.Dogs => ShowDogs(demonstration),
            Pets.Cats => ShowCats(demonstration),
            _ => ShowDogsAndCats(demonstration),
        };
    }

    private static IEnumerator<Wait?> ShowDogs(CancellationDemonstration demonstration)
    {
        yield return demonstration.ShowRow(3, 0, 4, 2, 0);
        yield return demonstration.Say("Select matching dogs");
        yield return demonstration.PassOver(0, "This doesn't match");
        yield return demonstration.Tap(1, "This matches!");
        yield return demonstration.PassOver(2, "Not the same as my dog");
        yield return demonstration.Tap(4, "This matches too!");
        yield return demonstration.GoOn("Tap here to continue");

        // The dogs to find are at places 2 and 4. Place 4 is tapped first on purpose, so that the
        // tap on 2 shows that there is no way back.
        yield return demonstration.ShowRow(2, 4, 0, 3, 0);
        yield return demonstration.Tap(4, "This matches!");
        yield return demonstration.Say("Oops, looks like I missed one.");
        yield return demonstration.TapInVain(2, "It matches, so why isn’t it working?");
        yield return demonstration.Say("Oh yeah, I got the order wrong.");
        yield return demonstration.Say("I need to tap from left to right and can’t go back.");
        demonstration.BeginAgain();
        yield return demonstration.Tap(2, "Select in order, from left to right.");
        yield return demonstration.Tap(4, "Try not to miss any.");
        yield return demonstration.GoOn("Tap here to continue");
    }

    private static IEnumerator<Wait?> ShowCats(CancellationDemonstration demonstration)
    {
        yield return demonstration.ShowRow(6, 1, 7, 5, 1);
        yield return demonstration.Say("Select matching cats");
        yield return demonstration.PassOver(0, "This doesn't match");
        yield return demonstration.Tap(1, "This matches!");
        yield return demonstration.Tap(4, "This matches too!");
        yield return demonstration.GoOn("Tap here to continue");
    }

    private static IEnumerator<Wait?> ShowDogsAndCats(CancellationDemonstration demonstration)
    {
        yield return demonstration.ShowRow(4, 0, 5, 6, 1);
        yield return demonstration.PassOver(0, "This doesn't match");
        yield return demonstration.Tap(1, "This matches!");
        yield return demonstration.PassOver(2, "This doesn't match");
        yield return demonstration.Tap(4, "This matches too!");
        yield return demonstration.GoOn("Tap here to continue");
    }

    /// <summary>
    /// Four flags of the same type, passed by position: a swapped pair would compile and switch the
    /// wrong sections.
    /// </summary>
    private readonly record struct Switches(bool Tutorial, bool Practice, bool Remedial, bool Assessment);
}
