/*
 * Builds a Markdown page from a fixed introduction and from the static LogRecord fields of an
 * assembly. RecordsIn finds these by reflection, private ones included, and reading their values
 * runs the static initialisers of their types. It passes over types with open type parameters,
 * whose static fields can't be read, and records with an empty log name. Write puts the
 * introduction first, then a section for each log with the records in the order they came.
 * Explains looks only at the introduction, so a field that just a record declares doesn't count as
 * an explained header. The class keeps no state between calls.
 */
using System.Reflection;
using System.Text;

namespace Brisel.Shell;

/// <summary>Explains to researchers what the logs hold, from the records that the tasks declare.</summary>
public static class Codebook
{
    /// <summary>
    /// Part of the program's behaviour, not only prose: Explains searches it for a header's name
    /// between backticks, by exact case. So Run is found and run isn't, and Battery needs its own
    /// mention, since BatteryStartTime doesn't contain it with both backticks. A mention anywhere
    /// in the text is enough, in a table or in a sentence. If you rename a header such as
    /// StagePlace, which GeneralBriselLog sets, change it here too. The empty line before the
    /// closing quotes belongs to the text: it makes it end with a line break, on which the headings
    /// of Write build.
    /// </summary>
    private const string Introduction = """
        # What the logs hold

        Brisel writes one log for each task, and one for the whole battery. You find them in the data folder, below `Logs/Converted`: a folder for each participant, a JSON file for each log. What participants said or drew lies below `Logs/Permanent`, as sound files and pictures, or below `Logs/Staging` until it is sent. So copy all of `Logs`, above all before you clear a device.

        In a file, `data` is the list of its records, which are explained below, and `meta_data` says where they come from:

        | Name in `meta_data` | Meaning |
        |---|---|
        | `user_name` | The participant. `Default` has what was tried out at the desk. |
        | `study`, `organization` | Whom the device belongs to, as set there. |
        | `device_id` | The device. |
        | `game_name`, `version` | The program, and its version. |
        | `session_number` | Number of the battery among all that the participant has begun on this device, from 0. The file's name has it too. |
        | `additional_headers` | See below. |

        | Name in `additional_headers` | Meaning |
        |---|---|
        | `Battery`, `BatteryStartTime` | The battery's name, and when it began. |
        | `Protocol`, `Element` | In a session of a study: the study's name, and the number of its element, from 1. |
        | `TestRun` | `true`: somebody tried the battery or the task out at the desk. Leave such logs out. |
        | `StageName`, `StagePlace`, `Run` | In a task's log: which stage has written it. The battery's log has the same. |
        | `IsPractice`, `Section` | In the log of a game or of a task in sections: which part of the task it holds. |
        | `Parameters`, or `Assessment` for a hearing task | The task's settings. Only they tell what stays the same in all trials, as the level with which "Louder or not" compares. |
        | `WithoutEffect` | The names of those that this task doesn't use. |
        | `TaskType` | What kind of hearing task it was. |
        | `AlternateTaskName` | Another name of "Dogs and Monkeys". |
        | `Letters` | In the cancellation test with letters: what each character stands for. |
        | `Automated` | `true`: the program gave the answers itself, to try the task out. Leave such logs out. |
        | `ScriptContext` | The battery's variables, as they were when the task began, each as text; the text of a list is JSON. Tasks in sections have `null` here: the battery's log has the variables. |
        | `SoundDevice` | With what the participant heard sounds when the task began, as the system calls it; `null` without anything. |

        - Times are milliseconds since the beginning of 1970, in UTC, and count from what the display showed and the ear heard: not from what the program had ordered.
        - `PictureTimes` in `additional_headers` says how it is known when something was seen, and `PictureTimesError` by how many ms such times may be too early. `Reported`: the system told when the display had shown each picture. `Awaited`: the program waited until the display had taken it; where the system puts windows together, that may be a refresh too early, the same for all pictures. `Assumed`: this device doesn't tell, and now and then something is seen for a refresh more or less than the log says. Leave such devices out where it matters.
        - `PressTimes` beside it says the same of presses and keys. `Reported`: the system told when it had received each of them. `Noticed`, on Windows, whose clock for them moves only every 10 to 16 ms: the program noted when it heard of it, mostly within a ms. While it was drawing, that may be later, by up to 16 ms.
        - A battery's own log has a record for each stage that participants saw, and a last one that says how the battery ended. Scripts leave none.
        - `NotMeasured` lists the names of numbers that only stand where nothing was measured, such as the average time of no answers. They are in the same object of the record, or in one inside it. Leave them out, or they look like results.
        - Where `IsPractice` is `true`, a record tells of practice.
        - A record with `Interruptions` tells of something that was interrupted so many times: by a question, a gap in its sound, lost headphones or a minimised window, or because the device slept or stood still for over 5 s. Trials were begun anew, and only their last presentation is recorded. What can't begin anew, as a questionnaire, went on. Reaction times, and whatever else a task measures, leave out how long that took. What lies between two moments holds it, and so does `Duration` in the battery's log. Only the time in which a device slept is missing in `Duration` on some systems. Each record there counts all interruptions since its `StartTime`, also those of a page that somebody read. Where the record before has the same `StartTime`, as with the blocks of the n-back, it counts those since that one.
        - A record with `IsInterrupted` was written before its stage had come to its end, and tells what was done until then. Somebody had stopped the stage or closed the window, the stage had failed, or the device had broken down.
        - Where `meta_data` has `unreadable_lines`, the log was damaged on the disk, and so many lines of it are missing here. The original, below `Logs/Staging` or `Logs/Permanent`, has them still.
        - Where `Material` stands, in a record or in `meta_data`, the task played or showed what was made by computer, for trying it out. Its results are no good for research.
        - `StatusCode`, after a search for a threshold, says how far to trust it. 0: it was found. -1: even the softest sound was heard, or the search came to whatever was hardest, so the threshold may lie beyond that, or nearer to it than the steps can tell. 1: even the loudest sound, or whatever was easiest, was too hard, so it may lie beyond. 2: the participant had stopped listening. 3: they wanted a break. 4: somebody ended the task. 5: the task was over before the search was, so the threshold is unfinished. 6: somebody only looked at the task, without any sound. With 2, 3, 4 and 6 there is no threshold. `Status` says the same in words.
        - A status of 0 or -1 doesn't tell who guessed. In tasks with silent trials, count how often somebody said yes to them: `IsCatch` is `true`, and `Response` 1. Where people choose one of two sounds, some of those who hear no difference at all get a status of 0, too: up to one in four in the ready-made tests, every second one with some procedures, and up to three in four where a test begins far from its easy end. Look at their easiest trials: whoever guesses is right in about half of them. A dial has no status: where somebody turned it to the end of its range, the right value may lie beyond.
        - In hearing tests, `Sound` says how the sound of a trial was made. `Drawn` lists what chance has chosen, or which recording a script has: a value's `Title`, its `Path` in the settings, and the `Value`. `Seed` stands for all that chance did, also to noise: with the same one, the program makes the same sound. `Calibration` says what the level rests on. `LeftLevel` and `RightLevel` are what the earphones make of an RMS of 0.03125, in dB SPL. Where `Calibrated` is `false`, nobody has measured them with the sound device that was heard, and both are what usual headphones have, or those at another device: levels are guesses. `HearingLevels` is the date of the calibration for dB HL. Where it is `Nominal`, there was none, and sounds whose level was set in dB HL may have been 20 dB softer or louder than the log says. Where `HearingLevelsDevice` stands beside it, the calibration was made with that sound device, and not with the one that was heard: levels in dB HL are guesses. Those set in dB SPL don't depend on it.
        - The level of a sound is that of the whole, pauses included. So digits with pauses between them are 2 to 3 dB louder than their level says.
        - `Parameters` in a trial are the values that a procedure had chosen for it. `Target` lists them: the `Title`, the `Path` in the settings, by which two of the same name are told apart, and the `Value`.
        - In vision tests, `additional_headers` tell how the participant saw the display: from how many cm (`Distance`), and how many pixels an inch has (`DPI`). Where `Calibrated` is `false`, nobody has measured that on this display, and both are what is usual, or what holds for another one: sizes in degrees are guesses. The contour task and its tutorial have none of the three, since their sizes follow the window, not degrees.
        - Recordings of what participants say are Ogg files, below `Logs/Permanent` or `Logs/Staging`. Each says itself what it belongs to, also where a crash has kept the log from telling it: in its comments, `TITLE` is the word, the picture or the question that was answered, `ALBUM` the stage, `ARTIST` the participant, and `DATE` when the recording began, in UTC. Audio players show them, and so does `ogginfo FILE`.

        ## Since version 1.0.0

        `version` in `meta_data` names the version that has written a log. What older ones have written stays as it is. Before you compare it with newer results, see what was different there:

        - Up to 1.0.1, tones below about 22 dB SPL were silence on most Linux computers. So thresholds of good ears lay up to 15 dB too high.
        - Up to 1.0.1, "Comfortable loudness" ended at 75 dB SPL, as copies from then still do. Now it ends at 88.5, so people who like it louder have higher results.
        - Up to 1.0.2, the reference thresholds in `RETSPLs/DD450.json` could change places with those of a copy that lay beside that file. Since 1.0.3, the file of that name is read first, so a new meter calibration can take the values of before. Before your next **Meter calibration**, see whether the file has your own values.
        - "Progressive", "Method of Constant Stimulus" and "Adaptive Scan" leave out as many right answers as luck brings. In some tests they reckoned with too many or too few. Thresholds of the "RE-ABX Task" mostly lay two or three steps too far towards easy. Those of "Dichotic Sentences" lay about a step too far towards hard where only one of the two sentences changed, and so did those of "Digit Sequence" with a single digit.
        - Where a single race of "Duvuz Uded Pipes" ended before "Method of Constant Stimulus" did, the trials that never came counted as failed. So thresholds lay too far towards easy.
        - Where "Blockwise Staircase" was to show a value that the display couldn't show, the value of the trial before came once more. The trials tell which one it was.
        - Where somebody had put head-related impulses of another rate than 44.1 kHz into the folder `HRTF`, the sounds that they placed were too soft: by 0.7 dB at 48 kHz, by 6.8 dB at 96 kHz.
        - In the "AB Task" and the "Periphery Task", the pictures on the buttons leaned to both sides of upright, whatever "Orientation Center" was. With an oblique one, people who pressed the picture that looked the same were right in half of the trials.
        - In the trail "Part A v2", on an upright sheet, the straight line from 11 to 12 touched 9, and counted as an error.
        - After an interruption that began nothing anew, as in a quiz question, `ResponseTime` was too early by as long as that had taken. Reaction times were right.
        - In the "Raradovo Dedaz Task", `meanAbsError` also counted the way of the mouse to the figure, and in the boat the jump from one line to the other. So it was often two or three times too large, and chance decided what tapping seemed to cost. The `samples` are right.
        - In the "Audio-visual span", `PerItemProcessingTimeMean` and `PerItemProcessingTimeStdDev` took a trial without any time from key to key for one of 0 ms.

        """;

    /// <summary>Whether researchers learn what a name in the header of a log means.</summary>
    public static bool Explains(string header) => Introduction.Contains($"`{header}`", StringComparison.Ordinal);

    /// <summary>All kinds of records that a project declares.</summary>
    public static IEnumerable<LogRecord> RecordsIn(Assembly project) =>
        from type in project.GetTypes()
        where !type.ContainsGenericParameters
        from field in type.GetFields(BindingFlags.Static | BindingFlags.Public | BindingFlags.NonPublic)
        where field.FieldType.IsAssignableTo(typeof(LogRecord))
        orderby type.FullName, field.MetadataToken
        let record = (LogRecord)field.GetValue(null)!
        where record.Log.Length > 0
        select record;

    /// <summary>A page in Markdown, with a table for each kind of record.</summary>
    public static string Write(IEnumerable<LogRecord> records)
    {
        // Starts with the whole introduction, so without any records the page is just that text.
        // The sections of the logs come after its last part, the one about versions.
        var page = new StringBuilder(Introduction);
        // GroupBy gathers records of one log even if they come from different types, and keeps
        // their order within the group. OrderBy then sorts the logs by character code, so the page
        // is the same whatever the language of the system; capitals come before small letters, as
        // Zoo before apple. RecordsIn does most of its work only when enumerated, so a static
        // initialiser that fails may show itself here and not where RecordsIn was called.
        foreach (var log in records.GroupBy(record => record.Log).OrderBy(log => log.Key, StringComparer.Ordinal))
        {
            // The first line break makes an empty line, because whatever stands before ends with
            // one already: the introduction, a paragraph or the last row of a table. The heading
            // has the level of the introduction's version section, so the logs stand beside it,
            // below the one title of the page.
            page.Append($"\n## {log.Key}\n");
            // The order carries meaning. RecordsIn sorts by the type's full name and then by
            // metadata token, which follows the declarations in the source. So in BatteryLog, the
            // record that says that every record begins with its fields comes before Skipped,
            // Failed, End and Seen. Moving a declaration moves its table on the page.
            foreach (var record in log)
            {
                // The meaning goes in as it is, because it is Markdown itself: those in BatteryLog
                // put names between backticks, and one has a link to settings.md. That link is
                // relative, so it works only where the page lies beside that document. The
                // paragraph is written before the fields are looked at, so a record without any is
                // still explained.
                page.Append($"\n{record.Meaning}\n");
                // Keeps a table without rows off the page. This is the case for the Stage record
                // of BatteryLog, whose fields are added only when it is written: its paragraph
                // stands alone, and the loop goes on to the next record.
                if (record.Fields.Count == 0) continue;
                // The empty line sets the table apart from the paragraph. The line of dashes makes
                // it a table in Markdown and needs as many cells as the heading, three, so a
                // further column has to be added here twice and once more in the rows below.
                page.Append($"\n| Field | Unit | Meaning |\n|---|---|---|\n");
                // Makes one row for each field, in the order of Fields. Nothing is escaped, so
                // names, units and meanings must have no upright bar, which would begin another
                // cell, and no line break, which would end the row. A field with a unit, such as
                // Duration, gives the cells Duration, ms and its meaning. Where a unit is null or
                // empty, the cell stays empty but keeps its bars, so the meaning doesn't slip into
                // the wrong column.
                foreach (var field in record.Fields) page.Append($"| `{field.Name}` | {field.Unit} | {field.Meaning} |\n");
            }
        }
        // Gives the page back as text and leaves it to the caller to store it. It ends with a line
        // break in each case, after the introduction, a paragraph or a row. The breaks added here
        // are plain line feeds, while those inside the introduction are whatever its source file
        // has.
        return page.ToString();
    }
}
