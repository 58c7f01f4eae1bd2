/*
 * Drives the program through a headless host as a researcher would, by pressing what is written on
 * the screen and typing, and then checks the texts shown, the current menu and the stored
 * batteries and assessments. Most tests start with BeginBattery, which stops in the editor of a
 * named battery, or BeginTest, which goes on to the editor of a new test. Add opens the form of a
 * stage and Enter fills one of its rows, with Show scrolling there first. Each step needs the
 * screen that the step before has left, so presses can't be reordered freely. Batteries,
 * assessments and studies lie in static stores, which a second NewDevice on the same folder reads
 * again.
 */
using System.Text.Json.Nodes;
using Brisel.Shell;
using Brisel.Tasks.Cognitive.Tests;
using Brisel.Testing;
using Quarl.Data;
using Quarl.Host;
using Quarl.Parameters;

namespace Brisel.EndToEnd;

/// <summary>What a researcher does at the desk, from the first screen on.</summary>
public sealed class DeskTests
{
    /// <summary>
    /// Runs at two window sizes. The stages build on each other: the report at the end reads the
    /// "threshold" that "Higher or not" writes, so that test has to come before it.
    /// </summary>
    [Theory]
    [InlineData(1280, 800)]
    [InlineData(1920, 1080)]
    public void A_battery_is_built_tried_saved_and_played_on_the_next_day(int width, int height)
    {
        using var device = BeginBattery("Pitch and arrows", width, height);
        var host = device.Host;

        Add(device, "Instructions");
        Enter(device, "Body:", "Please put on the headphones.");
        device.Press("Add to battery");
        // The search is for a word that isn't in the title, so the stage has to be found by what
        // it is about.
        device.Press("+ Add a stage", "Find");
        host.Type("staircase");
        device.Press("Higher or not", "Switch", "Add to battery");
        // After "Switch" the stage is listed as local. A shared assessment that is added without
        // that press is listed as "Shared:" instead.
        Assert.True(host.Shows("Local: Higher or not"));
        Add(device, "Flanker");
        Enter(device, "Assessment Rounds per Stim:", "1");
        device.Press("Add to battery", "Test");
        // "Test" starts the stage that was just added, not the battery from its beginning, where
        // the instructions would come first.
        Assert.Equal("Flanker", MenuManager.Current);
        device.Press("Quit", "Yes, quit");

        Add(device, "Likert Scale Survey");
        Enter(device, "Question:", "How hard was it?");
        Enter(device, "Response:", "effort");
        device.Press("Add to battery");
        Add(device, "Report");
        device.Press("Add");
        Enter(device, "Report Value:", "Pitch");
        // The key is misspelled on purpose. With the right spelling there would be no warning,
        // neither in the form nor after "Save".
        Enter(device, "Key:", "treshold");
        Assert.True(host.Shows("No earlier stage writes it"));
        device.Press("Add to battery", "Save");
        // Saving repeats the warning, this time with the key in it, and "Ok" leads back to the
        // battery, where the stage can be edited.
        Assert.True(host.Shows("No earlier stage writes \"treshold\""));
        device.Press("Ok", "Edit");
        Enter(device, "Key:", "threshold");
        Assert.False(host.Shows("No earlier stage writes it"));
        device.Press("Done");
        // The corrected key takes the warning from the list of stages as well, but the battery now
        // differs from what was saved.
        Assert.True(host.Shows("● Not saved") && !host.Shows("unknown name"));
        device.Press("Test");
        // A report that is tried alone has no results to show, and has to say so instead of
        // failing.
        Assert.True(host.Shows("This stage needs results from earlier stages."));
        device.Press("Quit", "Yes, quit");
        device.Press("Save");
        Assert.True(host.Shows("✓ Saved"));
        Assert.Empty(host.Problems);

        // The second device opens the data folder of the first, so from here on the battery comes
        // from what was stored. The first device is disposed only at the end of the method.
        using var nextDay = new NewDevice(width, height, Folders.Data);
        host = nextDay.Host;
        nextDay.Press("Pitch and arrows", "Start");
        host.Type("Ada");
        nextDay.Press("Continue");
        Assert.True(host.Shows("Please put on the headphones."));
        nextDay.Press("Continue");
        // The listener answers until the next stage has begun, so the pitch test must come to its
        // end by itself.
        new Listener(host) { JustNoticeable = (1, 8) }.Play(() => MenuManager.Current == "Flanker");
        host.Run(0.5);
        new FlankerParticipant(host).Play();
        host.Run(0.5);
        Assert.True(host.Shows("How hard was it?"));
        nextDay.Press("4", "Continue");
        // The report shows the value right after its title, so for the texts "Pitch", "1007.5"
        // this takes "1007.5". "Pitch" is what was typed as "Report Value:" above.
        var threshold = double.Parse(host.Texts().SkipWhile(text => text != "Pitch").ElementAt(1));
        // The last argument is a tolerance: anything from 1004 to 1012 passes.
        Assert.Equal(1008, threshold, 4.0);
    }

    [Fact]
    public void A_report_offers_the_results_of_all_tests_before_it()
    {
        // The battery stays without a name here, since nothing is saved. The hearing test has to
        // be added first, or the report would have no earlier result to offer.
        using var device = new NewDevice(1280, 800);
        device.Press("Unlock", "Build batteries", "New battery");
        Add(device, "Softest tone");
        device.Press("Add to battery");
        Add(device, "Report");
        device.Press("Add");
        // The row of the key holds a text field and a drop-down list. What is chosen from the list
        // must end up as the text of the field.
        var key = device.Host.Find("Key:").Parent!;
        device.Host.Press(key.GetAll<DropDown>().Single().Node.Find("Arrow")!);
        device.Press("threshold");
        Assert.Equal("threshold", key.GetAll<TextField>().Single().Text);
    }

    /// <summary>Whoever adds answers one after the other presses at the same place.</summary>
    [Fact]
    public void While_answers_are_added_the_button_stays_where_it_is()
    {
        using var device = new NewDevice(1280, 800);
        var host = device.Host;
        device.Press("Unlock", "Build batteries", "New battery");
        Add(device, "Question: Single");
        // The place is taken before the first answer exists, so a slow drift over eight answers
        // fails just like one jump.
        var place = host.Find("Add").WorldPosition;
        for (var answer = 1; answer <= 8; answer++)
        {
            device.Press("Add");
            // There is no press on a field in between: "Add" itself has to put the focus into the
            // text of the new answer.
            host.Type($"{answer}");
            Assert.Equal(place.Y, host.Find("Add").WorldPosition.Y, 1f);
        }
        // Tab ends the typing in the last field, so that its name follows too. Each answer then
        // gives two fields with one character, its text and its name, which makes 11, 22 and so on
        // up to 88.
        host.PressKey(Key.Tab);
        // Nobody has typed their names, so these follow.
        Assert.Equal("1122334455667788", string.Concat(Fields(host).Select(field => field.Text).Where(text => text.Length == 1)));
    }

    [Fact]
    public void An_answer_is_called_like_its_text_unless_somebody_names_it_otherwise()
    {
        // The rule under test: the name follows the text as long as the two are equal, and stays
        // once somebody has typed another one.
        using var device = new NewDevice(1280, 800);
        device.Press("Unlock", "Build batteries", "New battery");
        Add(device, "Question: Single");
        device.Press("Add");
        device.Host.Type("Well");
        Enter(device, "Answer Text:", "Very well");
        Assert.Equal("Very well", NameOfAnswer());
        // From here the name differs from the text, so "Well" must leave it at "1".
        Enter(device, "Answer Choice:", "1");
        Enter(device, "Answer Text:", "Well");
        Assert.Equal("1", NameOfAnswer());
        // The rule has to hold for a stage that is opened again, too. The answer enters the
        // battery with the name "1", which matters for the warning at the end.
        device.Press("Add to battery", "Edit");
        Enter(device, "Answer Text:", "Fine");
        Assert.Equal("1", NameOfAnswer());
        // Typing a name that equals the text ties the two together again, so the name goes along
        // to "Good".
        Enter(device, "Answer Choice:", "Fine");
        Enter(device, "Answer Text:", "");
        Enter(device, "Answer Text:", "Good");
        Assert.Equal("Good", NameOfAnswer());
        // The warning names "1", the name that the answer had when the form was opened, and none
        // of those in between.
        Assert.True(device.Host.Shows("scripts may still wait for \"1\""));

        // The row has more than one text field in reach, and the first one holds the name.
        string NameOfAnswer() => device.Host.Find("Answer Choice:").Parent!.GetAll<TextField>().First().Text;
    }

    /// <summary>A copy whose answers get other words, two of them each other's, is like a question that somebody has typed anew.</summary>
    [Theory]
    [InlineData("Question: Single")]
    [InlineData("Question: Multi")]
    public void Reworded_answers_of_a_copied_question_have_their_new_names_everywhere(string kind)
    {
        // Three stages come about: the first with Left, Right and Both, its copy reworded to
        // Right, Left and Neither, and a third that is typed with these words from the start. The
        // second and the third must then be equal in storage, on the screen and in the log.
        using var device = BeginBattery("Sides");
        var host = device.Host;
        var isSet = kind == "Question: Multi";
        Make("Left", "Right", "Both");
        device.Press("Duplicate", "Edit");
        // The correct answer has to go with the rewording: "Left" was the first answer, and the
        // first answer is called "Right" afterwards. Questions of the other kind get no answer
        // check here.
        if (!isSet) Assert.Equal("Left", Field("Correct Answer:", 0).Text);
        Reword("Right", "Left", "Neither");
        if (!isSet) Assert.Equal("Right", Field("Correct Answer:", 0).Text);
        // "Both" is the one name that no answer has any more. Left and Right have only changed
        // places.
        Assert.True(host.Shows("scripts may still wait for \"Both\""));
        device.Press("Done");
        Make("Right", "Left", "Neither");
        device.Press("Save");
        var stages = BatterySerialization.GetBattery("Sides")!.Stages;
        // Comparing the serialized stages covers names that the form doesn't show, such as a
        // reference to an answer that kept its old name.
        Assert.Equal($"{stages[2].Serialize()}", $"{stages[1].Serialize()}");

        device.Press("Run battery");
        // Each of the three turns notes what a question shows before it is answered, because the
        // texts are others after the press. The spread into an array runs the turns at once and in
        // order.
        string[][] shown = [.. Enumerable.Range(0, 3).Select(_ =>
        {
            string[] texts = [.. host.Texts()];
            device.Press("Left", "Continue");
            // For a moment, it shows whether that was right.
            host.Run(2);
            return texts;
        })];
        Assert.Equal(shown[2], shown[1]);
        // Records without answers give an empty string and drop out, so the index of what is left
        // is the index of the question.
        string[] logged = [.. NewDevice.Records("Default", 0, "BatteryLog").Select(record => $"{record["Answers"]}").Where(answers => answers != "")];
        Assert.Equal(logged[2], logged[1]);

        // Expects the editor of the battery and returns to it. For a multi question, "Add" opens a
        // choice between questions and answers, for a single one it adds an answer directly.
        void Make(params string[] answers)
        {
            Add(device, kind);
            if (isSet)
            {
                device.Press("Add", "Question Choice");
                host.Type("Which side?");
            }
            // All answers are added while still empty and get their words afterwards, so that
            // Reword serves new and copied questions alike.
            foreach (var _ in answers) device.Press(isSet ? ["Add", "Answer Choice"] : ["Add"]);
            Reword(answers);
            if (!isSet)
            {
                device.Press("No answer check", "Correct answer check");
                // The correct answer is entered by name, so the answers must have their words by
                // now.
                Enter(device, "Correct Answer:", answers[0]);
            }
            device.Press("Add to battery");
        }

        // Goes from top to bottom, so a swap passes through a state with two equal answers: Left,
        // Right, Both becomes Right, Right, Both and then Right, Left, Both. The names have to
        // survive that.
        void Reword(params string[] answers)
        {
            foreach (var (place, answer) in answers.Index())
            {
                var field = Field("Answer Text:", place);
                Show(host, field.Node);
                host.Press(field.Node);
                host.PressKey(Key.A, Key.LeftControl);
                host.Type(answer);
            }
            // Pressing the next field ends the typing in the one before, but after the last answer
            // there is no next field, so Tab does it.
            host.PressKey(Key.Tab);
        }

        // Many rows have the same title, so place counts them from zero, from the top of the form.
        // Labels that aren't running are left out, or the count would be wrong.
        TextField Field(string title, int place) => host.Scenes.GetAll<Label>().Where(label => label.Running && label.Text == title)
            .ElementAt(place).Node.Parent!.GetAll<TextField>().First();
    }

    [Fact]
    public void To_see_sounds_missing_recordings_are_offered()
    {
        // A new device has no recordings yet, so asking for a picture of these sounds must lead to
        // the offer to download them.
        using var device = BeginTest("New Auditory Assessment", "Talk");
        device.Press("Pages/Stimulus", "Add", "CRM Babble", "See sounds");
        Assert.True(device.Host.Shows("Download required"));
    }

    /// <summary>What there is, and the words by which researchers of its field look for it.</summary>
    [Theory]
    [InlineData("Softest tone", "hearing threshold", "audiogram", "pure tone audiometry", "absolute threshold", "audiometry")]
    [InlineData("Tone in noise", "masking", "masked threshold", "detection threshold")]
    [InlineData("Gap in noise", "gap detection", "temporal resolution")]
    [InlineData("Higher or not", "pitch", "frequency discrimination", "difference limen", "just noticeable difference", "jnd")]
    [InlineData("Louder or not", "loudness", "intensity discrimination", "level discrimination")]
    [InlineData("Comfortable loudness", "most comfortable level", "method of adjustment", "loudness")]
    [InlineData(
        "New Auditory Assessment", "audiogram", "thresholds", "speech in noise", "speech reception threshold", "dichotic listening", "digits in noise",
        "binaural", "one ear", "localization", "spatial release from masking", "cocktail party", "vocoder", "amplitude modulation", "adaptive", "staircase",
        "constant stimuli", "discrimination", "headphones", "sentences", "2AFC", "psychophysics", "monaural", "wav", "recordings", "word recognition")]
    [InlineData("Higher or not", "forced choice", "2AFC", "frequency discrimination")]
    [InlineData(
        "New PL Assessment", "gabor", "threshold", "staircase", "contrast sensitivity", "visual acuity", "orientation discrimination", "spatial frequency",
        "grating", "crowding", "lateral masking", "flankers", "peripheral vision", "visual search", "perceptual learning", "psychophysics", "adaptive",
        "eye test", "detection", "Landolt", "tilt", "eccentricity", "collinear", "forced choice")]
    [InlineData("Vision: Contour Task", "gabor", "contour integration", "visual perception", "shape", "grouping")]
    [InlineData("Ambient Noise Measurement", "sound level", "room noise", "background noise")]
    [InlineData("nBack Task", "n-back", "nback", "2-back", "working memory", "memory updating", "executive functions", "cognitive load")]
    [InlineData("Cognitive: Corsi Blocks", "spatial span", "visuospatial memory", "short-term memory", "memory", "block tapping", "spatial working memory")]
    [InlineData("Letter/Number Task", "digit span", "memory span", "verbal working memory", "letter-number sequencing", "short-term memory")]
    [InlineData("Varnel: Audio-visual span", "digit span", "divided attention", "multisensory", "working memory", "dual task")]
    [InlineData("ACT: Word List Show Words", "word list", "verbal learning", "episodic memory", "memory", "encoding")]
    [InlineData("ACT: Recording", "free recall", "delayed recall", "microphone", "speech", "verbal fluency")]
    [InlineData("ACT: Word List Recognition", "recognition memory", "old/new", "episodic memory")]
    [InlineData("ACT: Word Pair Recall", "paired associates", "associative memory", "cued recall", "memory")]
    [InlineData("Flanker", "reaction time", "response time", "selective attention", "interference", "cognitive control", "inhibition", "executive functions", "thinking and attention")]
    [InlineData("Cancellation Task", "visual search", "sustained attention", "selective attention", "concentration", "processing speed")]
    [InlineData("Halvard: RIR Task", "go/no-go", "go no go", "vigilance", "continuous performance", "response inhibition", "impulsivity", "sustained attention")]
    [InlineData("Halvard: Raradovo Dedaz Task", "dual task", "divided attention", "multitasking")]
    [InlineData("PASAT Plus Task", "attention", "serial addition", "mental arithmetic", "working memory")]
    [InlineData("Rule Switch Task", "task switching", "switching task", "switch cost", "set shifting", "cognitive flexibility", "executive function", "reaction time", "card sorting")]
    [InlineData("Cognitive: Dogs & Monkeys", "inhibitory control", "response conflict", "reaction time", "stimulus-response compatibility", "children")]
    [InlineData("RUDir Numerical Stroop Task", "stroop", "interference", "numerosity", "number sense")]
    [InlineData("RUDir Magnitude Task", "number comparison", "distance effect")]
    [InlineData("Cognitive: Matrix Reasoning", "intelligence", "IQ", "reasoning", "fluid intelligence", "nonverbal", "problem solving")]
    [InlineData("ACT: Trail Making Task", "trails", "processing speed", "set shifting", "executive functions", "connect the dots")]
    [InlineData("ACT: Boston Naming", "picture naming", "word finding", "confrontation naming", "language", "aphasia")]
    [InlineData("ACT: Verbal Question", "story recall", "verbal fluency", "logical memory", "semantic fluency", "language", "listening comprehension")]
    [InlineData("ACT: Multiple Choice Words", "vocabulary", "synonyms", "verbal intelligence", "language")]
    [InlineData("Varnel: Reading Speed", "reading", "words per minute", "language")]
    [InlineData("ER40 Task", "emotion recognition", "facial expressions", "social cognition", "faces")]
    [InlineData("ACT: Drawing Copy", "figure copy", "visuoconstruction", "drawing")]
    [InlineData("Likert Scale Survey", "questionnaire", "rating scale", "likert", "self-report", "survey", "mood", "effort")]
    [InlineData("Question: Multi", "questionnaire", "inventory", "items", "multiple choice", "grid", "self-report", "survey", "matrix")]
    [InlineData("Question: Single", "multiple choice", "yes/no question", "single choice", "consent", "questionnaire")]
    [InlineData("Input", "demographics", "age", "gender", "open question", "free text", "text field", "comments", "participant ID")]
    [InlineData("Instructions", "consent", "information sheet", "welcome", "debriefing", "text")]
    [InlineData("Script", "randomize", "random order", "counterbalancing", "groups", "conditions", "variable")]
    [InlineData("Conditional SubBattery", "loop", "branch", "repeat", "skip")]
    public void A_stage_is_found_by_the_words_of_its_field(string kind, params string[] searches)
    {
        using var device = new NewDevice(1280, 800);
        device.Press("Unlock", "Build batteries", "New battery", "+ Add a stage", "Find");
        // Collects the searches that fail instead of stopping at the first, so a failure lists all
        // words of this stage that find nothing.
        Assert.Equal([], searches.Where(words =>
        {
            // Selecting everything first makes the new words replace those of the last search.
            device.Host.PressKey(Key.A, Key.LeftControl);
            device.Host.Type(words);
            // A search fails if the exact title isn't among the texts, but also if "Clone Battery
            // Stage" is still there: that entry fits none of the words, so seeing it means that
            // the list wasn't narrowed down.
            return !device.Host.Texts().Contains(kind) || device.Host.Shows("Clone Battery Stage");
        }));
    }

    [Fact]
    public void A_battery_is_found_by_its_name_and_becomes_a_part_of_another()
    {
        using var device = BeginBattery("Hearing check 2");
        // Saving comes first, so that the battery is in the store and could be found like the
        // others.
        device.Press("Save", "+ Add a stage", "Find");
        device.Host.Type("hearing check");
        // The words fit this battery as well, but it must not be offered as a part of itself.
        Assert.False(device.Host.Shows("Hearing check 2"));
        device.Press("Hearing check", "Add to battery");
        Assert.True(device.Host.Shows("SubBattery (Hearing check)"));
    }

    [Theory]
    [InlineData("Channel Mask", "one ear")]
    [InlineData("Channel Mask", "monaural")]
    [InlineData("Truncator", "truncate")]
    [InlineData("Windower", "ramp")]
    public void What_changes_a_sound_is_found_among_many(string kind, string wanted)
    {
        using var device = new NewDevice(1280, 800);
        device.Press("Unlock", "Build batteries", "Shared Assessments", "Softest tone", "Edit", "Pages/Transforms", "Add", "Find");
        device.Host.Type(wanted);
        // "Noise Vocoder" fits none of the wanted words. While it is shown, the list isn't
        // filtered, and finding the right kind would prove nothing.
        Assert.False(device.Host.Shows("Noise Vocoder"));
        device.Press(kind);
        Assert.True(device.Host.Shows($"{kind}:"));
    }

    [Fact]
    public void A_hearing_test_is_made_from_nothing()
    {
        // Follows one test from an empty form to a battery without complaints. On the way it is
        // stored once in a state in which it can't run.
        using var device = BeginBattery("Mine");
        var host = device.Host;
        Add(device, "New Auditory Assessment");
        device.Press("Add to battery");
        // Without a name the form refuses to add the stage and stays open, so the name can be
        // entered after "Ok".
        Assert.True(host.Shows("Please enter a name for the assessment."));
        device.Press("Ok");
        Enter(device, "Assessment Name:", "Tones");
        device.Press("Add to battery", "Task Configuration/Row/i");
        Assert.True(host.Shows("Yes/No Task:\nOne sound for each trial: did you hear it?"));
        device.Press("Ok", "Pages/Stimulus", "Add", "Find");
        host.Type("tone");
        device.Press("Pulsed Puretone", "Pages/Transforms", "Add", "Level Regulator", "Fixed", "Controlled");
        // A controlled level is enough here, because the staircase already moves it. Taking the
        // staircase parameter away is what brings the warning.
        Assert.False(host.Shows("This can't run yet."));
        device.Press("Moved by: Staircase Parameter ›", "Staircase Parameter", "Unassigned");
        Assert.True(host.Shows("This can't run yet."));
        // "Yes" saves the test although it can't run. The battery's list has to carry the warning
        // on, since the editor that showed it is closed.
        device.Press("← Back", "Yes", "← Back");
        Assert.True(host.Shows("can't run"));

        // The way back starts at the other end: the value that nothing moves has a link to the
        // algorithm, where the parameter is assigned again.
        device.Press("Edit", "Pages/Transforms", "Nothing moves this value yet ›", "Unassigned", "Staircase Parameter");
        Assert.True(host.Shows("reports and later stages can use it: Output Threshold"));
        Enter(device, "Output Threshold:", "pitch");
        // The hint speaks of the output that others can use, and goes away once that output has a
        // name of its own.
        Assert.False(host.Shows("reports and later stages can use it"));
        device.Press("Pages/Transforms");
        Assert.True(host.Shows("Moved by: Staircase Parameter ›") && host.Shows("● Not saved"));
        device.Press("Save", "Test");
        Assert.Equal("Assessment Four Interval", MenuManager.Current);
        device.Press("Quit", "Yes, quit", "Pages/General", "Four Interval", "Yes/No Task");
        // Another task can bring another algorithm with it, which would undo the choice made
        // above, so the form has to say so.
        Assert.True(host.Shows("This task begins with the algorithm \"Modified Hughson-Westlake\"."));
        device.Press("Ok", "← Back", "Yes", "← Back", "Save");
        // The warning has to be gone from the list of the battery too, now that the test can run
        // again.
        Assert.False(host.Shows("can't run"));
        Assert.True(host.Shows("✓ Saved"));
        Assert.Empty(host.Problems);
    }

    [Fact]
    public void A_list_of_sounds_leads_to_the_settings_of_each()
    {
        using var device = BeginTest("New Auditory Assessment", "Tone in noise");
        // The task of this test is changed before anything else was set, and that must pass
        // without a word about another algorithm.
        device.Press("Four Interval", "Yes/No Task");
        Assert.False(device.Host.Shows("Another Algorithm"));
        foreach (var sound in new[] { "Pulsed Puretone", "White Noise" })
        {
            // Adding a sound leads away from the list, so each turn goes back to the page first.
            // There is more than one "Add", hence the press beside a certain title.
            device.Press("Pages/Stimulus");
            FirstStudyTests.PressBeside<Button>(device, "Stimulus:", "Add");
            device.Press(sound);
        }
        Assert.True(device.Host.Shows("Where there is no level regulator, the sound plays at 50 dB SPL."));
        device.Press("Pages/General");
        // The link on the general page must open the settings of this very sound, which "Pulse
        // Duration" shows: white noise has no pulses.
        FirstStudyTests.PressBeside<Button>(device, "Pulsed Puretone:", "Its settings ›");
        Assert.True(device.Host.Shows("Pulse Duration"));
        FirstStudyTests.PressBeside<Button>(device, "Transforms", "Add");
        device.Press("Level Regulator");
        // The note is about sounds without a level regulator, so it has to go once one was added.
        Assert.False(device.Host.Shows("Where there is no level regulator"));
    }

    [Fact]
    public void A_value_says_that_nothing_moves_it_until_an_algorithm_does()
    {
        using var device = BeginTest("New PL Assessment", "Contrast");
        FirstStudyTests.PressBeside<DropDown>(device, "Stimulus Contrast:");
        // The value is set to "Controlled" while the algorithm is one that moves nothing. The text
        // beside it is a link as well, and leads to the explanation.
        device.Press("Controlled", "The algorithm moves nothing ›");
        Assert.True(device.Host.Shows("\"Fixed Presentation\" moves nothing"));
        // The last press is a check, too: the link has this text only after the staircase has
        // taken over the value.
        device.Press("Pages/General", "Fixed Presentation", "Simple Staircase", "Moved by: Staircase Parameter ›");
        Assert.False(device.Host.Shows("moves nothing"));
    }

    [Fact]
    public void Where_no_algorithm_moves_a_value_the_way_is_a_fixed_one()
    {
        using var device = BeginTest("New Auditory Assessment", "Words");
        device.Press("Four Interval", "Custom Selection Task", "Pages/Algorithm");
        // With this task, choosing another algorithm would not help. The advice must therefore be
        // the opposite of the usual one: "Fixed" instead of "Controlled".
        Assert.True(device.Host.Shows("No algorithm of this task moves a value"));
        Assert.False(device.Host.Shows("choose \"Controlled\""));
        device.Press("Pages/Transforms", "Add", "Level Regulator", "Fixed", "Controlled");
        device.Press("The algorithm moves nothing ›");
        Assert.True(device.Host.Shows("choose \"Fixed\""));
        Assert.False(device.Host.Shows("choose another algorithm"));
    }

    [Fact]
    public void A_vision_test_with_a_mark_can_run_all_the_same()
    {
        using var device = BeginTest("New PL Assessment", "Faint");
        device.Press("AB Task", "Yes/No Task");
        // Patches that cover each other are a mark and no obstacle, since somebody may want just
        // that. The form warns, but doesn't claim that the test can't run.
        Assert.True(device.Host.Shows("The outer patches cover the middle one"));
        Assert.False(device.Host.Shows("This can't run yet."));
        device.Press("Save", "← Back");
        // The battery's list passes the mark on in milder words than the "can't run" of a test
        // with a real obstacle.
        Assert.True(device.Host.Shows("please look"));
    }

    /// <summary>A press first ends what was typed before, and only then reaches what lies under it.</summary>
    [Fact]
    public void What_a_form_says_further_up_moves_nothing_from_under_the_pointer()
    {
        using var device = BeginTest("New PL Assessment", "Faint");
        var host = device.Host;
        device.Press("AB Task", "Yes/No Task");
        var page = host.Find("Task Configuration").GetAbove<ScrollView>()!;
        var (separation, next) = (host.Find("Flanker Separation:"), host.Find("Flanker Orientation:"));
        var list = next.Parent!.GetAll<DropDown>().Single();
        // The three turns cover a message that stays away, one that appears and one that goes. The
        // last two change the height of what lies above the pressed list.
        foreach (var (typed, isMarked) in new[] { ("5", false), ("1", true), ("5", false) })
        {
            page.Show(separation);
            host.Run(0.1);
            host.Press(separation.Parent!.GetAll<TextField>().First().Node);
            host.PressKey(Key.A, Key.LeftControl);
            host.Type(typed);
            // The place is taken while the typing isn't finished. The press on the list ends it,
            // and only then the message further up comes or goes.
            var place = next.WorldPosition;
            host.Press(list.Node);
            Assert.Equal(isMarked, page.Node.GetAll<Label>().Any(label => label.Text.Contains("cover the middle one")));
            // The page has to make up for the height of the message by scrolling. Otherwise the
            // list would slip away under the pointer, and the press would hit something else.
            Assert.Equal(place.Y, next.WorldPosition.Y, 0.5f);
            Assert.NotNull(host.Scenes.Find("DropDownList"));
            // Closes the list again, as the next turn has to reach the fields behind it.
            host.PressKey(Key.Escape);
        }
    }

    /// <summary>The shared assessments that can be judged by somebody who hears tones only.</summary>
    [Theory]
    [InlineData("Softest tone", 28, 5)]
    [InlineData("Louder or not", 61, 1)]
    [InlineData("Higher or not", 1008, 4)]
    [InlineData("Comfortable loudness", 86, 2)]
    public void The_hearing_tests_to_copy_find_what_somebody_hears(string assessment, double expected, double tolerance)
    {
        using var device = new NewDevice(1280, 800);
        var host = device.Host;
        device.Press("Unlock", "Who is taking part?");
        host.Type("Ada");
        device.Press("Continue", "Build batteries", "Shared Assessments", assessment, "Test");
        // The same listener takes all four tests. The expected value is also his comfortable
        // level, so in that row the test must find what he was given.
        Listener listener = new(host) { Headphones = (91, 91), Threshold = _ => 28, ComfortableLevel = expected, JustNoticeable = (1, 8) };
        // The test is over when the program is back at the menu from which it was started.
        listener.Play(() => MenuManager.Current == "Manage");
        // Single fails if the run has left no record of the assessment, or more than one.
        var found = NewDevice.Records("Default", 0, "BatteryLog").Single(record => $"{record["StageType"]}" == "LocalAssessment");
        // The tolerance differs from row to row: for "Softest tone", 28 with a tolerance of 5 lets
        // 23 to 33 pass.
        Assert.Equal(expected, double.Parse($"{found["Thresholds"]![0]!["Threshold"]}"), tolerance);
        Assert.Empty(host.Problems);
    }

    [Fact]
    public void Nothing_that_others_use_goes_without_a_word()
    {
        using var device = new NewDevice(1280, 800);
        var host = device.Host;
        // The study is added straight to the store, so that the battery has two users: this one
        // and the battery "Hearing check", which comes with the device.
        ProtocolManager.Add("Memory", [new JsonObject { ["Type"] = "Battery", ["Battery"] = "Hearing check tones" }]);
        device.Press("Unlock", "Build batteries", "Hearing check tones", "Delete");
        Assert.True(host.Shows("The battery \"Hearing check\" uses it.") && host.Shows("The study \"Memory\" uses it."));
        device.Press("Cancel");
        // After "Cancel" the battery must still be in the list.
        Assert.True(host.Shows("Hearing check tones (hidden)"));
        device.Press("Clone");
        // A copy under its own name is free to change. The warning is due only when the copy takes
        // the name of the standard battery, for then it would replace it.
        host.Type("My tones");
        device.Press("Confirm", "Edit", "Name of the battery");
        host.PressKey(Key.A, Key.LeftControl);
        host.Type("Hearing check tones");
        device.Press("Save");
        Assert.True(host.Shows("Overwrite Standard Battery?") && host.Shows("The battery \"Hearing check\" uses it."));
        device.Press("Cancel");
        // Nothing is pressed before the typing, so the name field must have the focus again after
        // "Cancel".
        host.Type("Other tones");
        device.Press("← Back");
        Assert.True(host.Shows("Unsaved Changes"));
        // Escape answers the question with neither yes nor no, and has to leave the editor open
        // with the changes in it.
        host.PressKey(Key.Escape);
        Assert.Equal("Battery", MenuManager.Current);
        device.Press("← Back", "No", "Shared Assessments", "Higher or not", "Delete", "Confirm");
        Assert.True(host.Shows("This is a standard assessment."));
        // The second press on the assessment shows that it is still in the list after the refusal.
        device.Press("Ok", "Higher or not");
        Assert.Empty(host.Problems);
    }

    [Fact]
    public void Whoever_renames_a_battery_hears_that_the_old_one_is_still_there()
    {
        using var device = BeginBattery("Pilot");
        var host = device.Host;
        Add(device, "Flanker");
        device.Press("Add to battery", "Save");
        // The study names "Second" before there is such a battery. That makes the difference
        // between the two renamings: nothing uses "Pilot", but the study uses "Second".
        ProtocolManager.Add("Memory", [new JsonObject { ["Type"] = "Battery", ["Battery"] = "Second" }]);
        Rename("Second");
        Assert.True(host.Shows("\"Second\" is saved. \"Pilot\" is still there, too"));
        device.Press("Delete the old one");
        // With "Pilot" unused, the old battery may go at a single press, and the new one stays
        // saved.
        Assert.Null(BatterySerialization.GetBattery("Pilot"));
        Assert.True(host.Shows("✓ Saved"));

        Rename("Third");
        Assert.True(host.Shows("\"Second\" is still there") && host.Shows("The study \"Memory\" uses it."));
        // Deleting "Second" would leave the study without its battery, so the form says who uses
        // it and makes no offer.
        Assert.False(host.Shows("Delete the old one"));
        device.Press("Ok", "← Back", "Third");
        Assert.True(host.Shows("Second"));

        // Saves at once, so a message about the old battery is open when this returns, and the
        // caller has to answer it.
        void Rename(string name)
        {
            host.Press(host.Scenes.GetAll<TextField>().First(field => field.Hint == "Name of the battery").Node);
            host.PressKey(Key.A, Key.LeftControl);
            host.Type(name);
            device.Press("Save");
        }
    }

    [Fact]
    public void A_shared_test_that_is_renamed_in_a_battery_is_the_one_that_is_played()
    {
        // Who uses an assessment decides whether its old version may be deleted, and the stages of
        // the battery in the editor count as users, even before they are saved.
        using var device = BeginBattery("Tones");
        var host = device.Host;
        Add(device, "Softest tone");
        device.Press("Add to battery");
        // Saving under a new name makes a new shared assessment. The stage has to change over to
        // it, or it would go on playing the old one.
        Rename("Tone 4 kHz");
        device.Press("Ok", "← Back");
        Assert.True(host.Shows("Shared: Tone 4 kHz"));

        // The other stage still plays the old one, which is just like the new one.
        device.Press("Duplicate");
        // Only the copy is renamed. The first stage still plays "Tone 4 kHz", so there is no offer
        // to delete that.
        Rename("Tone 8 kHz");
        Assert.True(host.Shows("Another stage of this battery uses it.") && !host.Shows("Delete the old one"));
        device.Press("Ok");
        // Now the copy takes a name that is in use. Saving would change what the first stage
        // plays, hence the warning, and "Cancel" with "No" leaves the copy at "Tone 8 kHz".
        Enter(device, "Assessment Name:", "Tone 4 kHz");
        Assert.True(host.Shows("● Not saved"));
        device.Press("Save");
        Assert.True(host.Shows("Another stage of this battery uses it."));
        device.Press("Cancel", "← Back", "No", "1.  Shared: Tone 4 kHz");
        // The first stage was the last user of "Tone 4 kHz" in this battery, so this time the
        // offer to delete it appears.
        Rename("Tone 2 kHz");
        device.Press("Delete the old one", "← Back", "Save");
        // Read from the store, in the order of the stages: the first was renamed last, and the
        // copy kept its name.
        Assert.Equal(["Tone 2 kHz", "Tone 8 kHz"], BatterySerialization.GetBattery("Tones")!.Stages.Select(stage => ((AssessmentStageInfo)stage).GetAssessment()?.Name));
        Assert.False(AssessmentSerialization.HasAssessment("Tone 4 kHz"));

        // Leaves the message that follows "Save" to the caller, because each call expects another
        // one.
        void Rename(string name)
        {
            device.Press("Edit");
            Enter(device, "Assessment Name:", name);
            device.Press("Save");
        }
    }

    [Fact]
    public void Closing_the_window_asks_about_all_that_isnt_saved()
    {
        using var device = BeginBattery("Kept");
        var host = device.Host;
        Add(device, "Flanker");
        // The field gets the focus without a press, and the typing isn't ended by Tab. Even such a
        // half-finished entry has to count as a change.
        host.Find("Assessment Rounds per Stim:").Parent!.GetAll<TextField>().First().TakeFocus();
        host.Type("1");
        Close();
        // The question is about the innermost thing that is open, here the form of the stage.
        // Escape takes the closing back.
        Assert.True(host.Shows("Shall the battery keep what you have changed in this stage?"));
        host.PressKey(Key.Escape);
        device.Press("Add to battery", "Test");
        Assert.Equal("Flanker", MenuManager.Current);
        // From within a running test, two attempts lead to the question about the battery. The
        // program must not have begun to quit by then.
        Close();
        Close();
        Assert.True(host.Shows("This battery appears to have unsaved changes."));
        Assert.False(host.Engine.Quitting);
        device.Press("Yes");
        Assert.True(host.Engine.Quitting);
        // "Yes" has to save before the program quits, so the battery is in the store with its one
        // stage.
        Assert.Single(BatterySerialization.GetBattery("Kept")!.Stages);

        void Close()
        {
            // The question needs some frames to appear, so time passes before the caller looks for
            // it.
            host.CloseWindow();
            host.Run(0.5);
        }
    }

    [Fact]
    public void The_desk_changes_the_laboratorys_batteries_whoever_takes_part()
    {
        using var device = new NewDevice(1280, 800);
        var host = device.Host;
        // Two batteries get the same name in different folders, and the description tells which
        // one is shown. The user is set before the second is stored, since that one belongs to
        // Ada.
        Store(BatteryFolder.Custom, "The laboratory's");
        BatterySerialization.SetUser("Ada");
        Store(BatteryFolder.User, "Ada's");
        device.Press("Unlock", "Who is taking part?");
        host.Type("Ada");
        device.Press("Continue");
        Assert.True(host.Shows("Ada's"));
        device.Press("Build batteries", "Twice");
        // Ada still takes part, and on the first screen her own battery comes before the
        // laboratory's. At the desk it must be the other way round.
        Assert.True(host.Shows("The laboratory's"));
        device.Press("Delete", "Confirm");
        // With the laboratory's battery gone, Ada's must not move up into its place at the desk.
        // On the first screen it has to be there unharmed.
        Assert.False(host.Shows("Twice"));
        device.Press("← Back");
        Assert.True(host.Shows("Ada's"));

        static void Store(BatteryFolder folder, string description) =>
            BatterySerialization.AddBattery(new("Twice", description, [new InstructionsStageInfo("", "")]) { BatteryFolder = folder }, replace: false);
    }

    [Fact]
    public void The_tab_key_never_leads_out_of_sight()
    {
        using var device = new NewDevice(1280, 800);
        var host = device.Host;
        device.Press("Unlock", "Build batteries", "Shared Assessments", "Softest tone", "Edit", "Pages/Algorithm", "Pages/General");
        // Remembers whether the page ever moved. If all fields fitted on it, the checks below
        // would pass without having tried anything.
        var isScrolled = false;
        for (var i = 0; i < 50; i++)
        {
            host.PressKey(Key.Tab);
            var focused = (Control)host.Engine.Input.Focus!;
            // Tab also reaches controls outside the scrolled page, such as the buttons around it.
            // Those can't be scrolled out of sight and are skipped.
            if (focused.Node.GetAbove<ScrollView>() is not { } view) continue;
            isScrolled |= view.Offset > 0;
            // Corners 0 and 2 lie opposite each other, with the smaller Y at 0, so two comparisons
            // are enough to see that the field lies within the page from bottom to top.
            var (field, page) = (focused.Node.WorldCorners(), view.Node.WorldCorners());
            Assert.True(field[0].Y >= page[0].Y && field[2].Y <= page[2].Y, $"Field {i} is out of sight.");
        }
        Assert.True(isScrolled);
    }

    /// <summary>Fills every field of every kind of stage, as far as somebody can type into it.</summary>
    [Fact]
    public void Every_kind_of_stage_keeps_what_was_typed()
    {
        using var device = BeginBattery("All kinds");
        var host = device.Host;
        // Keeps the texts of each form under the title of its stage. The titles must differ, or a
        // later stage would replace an earlier one and the positions would no longer fit.
        Dictionary<string, string[]> typed = [];
        // The kinds that derive from CreationStageInfo stand for tests that are yet to be made,
        // and are left out here.
        var kinds = StageKinds.New.SelectMany(purpose => purpose.Kinds).Where(kind => !kind.Settings.IsAssignableTo(typeof(CreationStageInfo)));
        foreach (var kind in kinds)
        {
            var title = kind.Settings.GetSelectionTitle();
            Assert.False(string.IsNullOrEmpty(kind.Settings.GetChoiceInfoText()), $"Nobody knows what {title} is for.");
            Add(device, title);
            var fields = Fields(host).Where(field => !field.MultiLine).ToArray();
            // Plain fields get a text with their number in it, so values that change places are
            // noticed: a stored name "Word List" gives "WordList0", "WordList1" and so on. Other
            // fields may refuse letters and get a "2".
            foreach (var (number, field) in fields.Index())
            {
                Show(host, field.Node);
                host.Press(field.Node);
                host.PressKey(Key.A, Key.LeftControl);
                host.Type(field.Kind == TextFieldKind.Plain ? $"{kind.StoredName.Replace(" ", "")}{number}" : "2");
            }
            host.PressKey(Key.Enter);
            // Takes what the form shows after the typing has ended, not what was typed, since a
            // form may correct an entry. Fields with several lines are included, though nothing
            // was typed there.
            typed[title] = [.. Fields(host).Select(field => field.Text)];
            host.Press("Add to battery");
            host.Run(0.1);
            // An open dialog means that the form refuses the stage. Its texts go into the message,
            // as they tell the reason.
            Assert.False(ModalDialog.IsShown, $"{title} can't be added: {string.Join(" | ", host.Texts())}");
        }
        // The button lies where the last press was.
        host.Run(1);
        device.Press("Save");
        Assert.True(host.Shows("✓ Saved"));
        Assert.Empty(host.Problems);

        // Opens the same folder again, so the forms below are filled from storage. The first
        // device has unlocked it already, so "Unlock" isn't pressed a second time.
        using var nextDay = new NewDevice(1280, 800, Folders.Data);
        host = nextDay.Host;
        nextDay.Press("Build batteries", "All kinds", "Edit");
        // The position in the dictionary serves as the position in the battery. That works because
        // titles are added in the order of the stages and none is removed.
        foreach (var (index, (kind, texts)) in typed.Index())
        {
            // The battery can be longer than the list is high, so the row has to be scrolled into
            // view and a frame drawn before its label is looked for.
            host.Scenes.GetAll<ListView>().Last(list => list.Running).Show(index);
            host.StepFrame();
            // Rows begin with their number, counted from one: index 0 is the row that starts with
            // "1." and two spaces.
            var row = host.Scenes.GetAll<Label>().First(label => label.Running && label.Text.StartsWith($"{index + 1}.  "));
            host.Press(row.Node);
            host.Press("Edit");
            host.Run(0.1);
            Assert.True(texts.SequenceEqual(Fields(host).Select(field => field.Text)), $"{kind} holds other values than those that were typed.");
            host.Press("← Back");
            host.Run(0.1);
        }
    }

    /// <summary>Lets a variable supply everything that it can, in every kind of stage, and thinks better of it after "Done".</summary>
    [Fact]
    public void Variables_that_are_taken_back_leave_a_battery_as_it_was()
    {
        using var device = new NewDevice(1280, 800);
        var host = device.Host;
        // One stage of each kind, built with its default settings. OfType drops what isn't a
        // stage, and kinds with an editor of their own are left out, as they have no form like the
        // one used below.
        BatteryStageInfo[] stages =
        [
            .. StageKinds.New.SelectMany(purpose => purpose.Kinds).Select(kind => PropertyGroupExtensions.Build(kind.Settings))
                .OfType<BatteryStageInfo>().Where(stage => stage.UsesStandardEditor),
        ];
        // The battery goes straight to the store, which is much shorter than filling a form for
        // each stage.
        BatterySerialization.AddBattery(new("All kinds", "", stages), replace: false);
        device.Press("Unlock", "Build batteries", "All kinds", "Edit");
        foreach (var (index, stage) in stages.Index())
        {
            host.Scenes.GetAll<ListView>().Last(list => list.Running).Show(index);
            host.StepFrame();
            host.Press(host.Scenes.GetAll<Label>().First(label => label.Running && label.Text.StartsWith($"{index + 1}.  ")).Node);
            // A form chooses where nothing is chosen yet.
            device.Press("Edit", "Done", "Save");
            // The number of variable buttons decides what is expected: a form without any can't
            // have changed the battery.
            var count = Change("earlier");
            Assert.True(count == 0 || host.Shows("● Not saved"), $"{stage.DisplayText} takes no variable.");
            // Pressing the same buttons a second time takes the variables back.
            Change("");
            // Nobody has pressed "Save" since the variables were set. The battery counts as saved
            // because it equals the stored one again, so a trace of a variable left in the stage
            // would show up here.
            Assert.True(host.Shows("✓ Saved"), $"{stage.DisplayText} keeps a variable.");
        }

        // Expects a stage to be selected and comes back to the list with "Done". Returns how many
        // buttons were pressed.
        int Change(string variable)
        {
            device.Press("Edit");
            // The buttons are gathered before the first press, because each press changes the form
            // that is being searched.
            Button[] buttons = [.. host.Scenes.Find("Form")!.GetAll<Button>().Where(button => button.Text == "{x}")];
            foreach (var button in buttons)
            {
                Show(host, button.Node);
                host.Press(button.Node);
                // The press puts the focus where the name of the variable belongs, so it can be
                // typed at once.
                if (variable != "") host.Type(variable);
            }
            device.Press("Done");
            return buttons.Length;
        }
    }

    /// <summary>
    /// Looks at the page of the open form alone, so fields such as the name of the battery don't
    /// get in. The order is that of the form, on which comparisons by position rely.
    /// </summary>
    private static IEnumerable<TextField> Fields(HeadlessHost host) =>
        host.Scenes.Find("Form/Screen/Page")!.GetAll<TextField>().Where(field => field.Running);

    /// <summary>A new device on which somebody begins to build a battery.</summary>
    private static NewDevice BeginBattery(string name, int width = 1280, int height = 800)
    {
        // The caller gets the device and has to dispose it. The last press goes to the name field,
        // so the typing lands there, and the battery isn't saved yet.
        var device = new NewDevice(width, height);
        device.Press("Unlock", "Build batteries", "New battery", "Name of the battery");
        device.Host.Type(name);
        return device;
    }

    /// <summary>The desk of a new device, at the editor of a test that was just made.</summary>
    private static NewDevice BeginTest(string kind, string name)
    {
        var device = new NewDevice(1280, 800);
        device.Press("Unlock", "Build batteries", "New battery");
        Add(device, kind);
        // The name isn't optional: without one, "Add to battery" would be refused and the editor
        // would not open.
        Enter(device, "Assessment Name:", name);
        device.Press("Add to battery");
        return device;
    }

    /// <summary>
    /// Expects the editor of a battery and leaves the form of the new stage open, so the caller
    /// still has to press "Add to battery".
    /// </summary>
    internal static void Add(NewDevice device, string kind)
    {
        device.Press("+ Add a stage", "Find");
        device.Host.Type(kind);
        device.Press(kind);
    }

    /// <summary>
    /// Replaces the text in the first field of the row with this title. The title has to be on the
    /// screen, and where several rows share it, Find decides which one is meant.
    /// </summary>
    internal static void Enter(NewDevice device, string title, string text)
    {
        var host = device.Host;
        // The title and its field may lie in different branches, so this climbs until a field
        // comes into reach. Without one anywhere above, it ends with an exception at the root.
        var row = host.Find(title).Parent!;
        while (!row.GetAll<TextField>().Any()) row = row.Parent!;
        var field = row.GetAll<TextField>().First();
        Show(host, field.Node);
        host.Press(field.Node);
        // Selects the old text, so that the typing replaces it instead of being added to it.
        host.PressKey(Key.A, Key.LeftControl);
        host.Type(text);
        // A form takes an entry over when the field loses the focus. Without Tab, a check right
        // after this call would see the state from before.
        host.PressKey(Key.Tab);
    }

    /// <summary>
    /// Needs a scroll view above the node and fails without one. The frame afterwards puts the node
    /// at its new place, so that a press that follows hits it.
    /// </summary>
    internal static void Show(HeadlessHost host, Node node)
    {
        node.GetAbove<ScrollView>()!.Show(node);
        host.StepFrame();
    }
}
