/*
 * Prints how long the app's first screens take with a nearly empty data folder and with a full
 * one. Two temporary folders are filled through a host of their own, then the app is started on
 * them again and again, and a visit returns its times by step. The first visit to each folder is
 * thrown away; the table shows the medians of the later ones.
 */
using System.Diagnostics;
using Brisel.Shell;
using Quarl.Data;
using Quarl.Host;
using Quarl.IO;

namespace Brisel.Benchmarks;

/// <summary>
/// How long people wait on a device that is new, and on one that has been in use for years. All that goes on beside the frames counts
/// too, so these are the longest waits there can be.
/// <c>dotnet run -c Release --project bench/Brisel.Benchmarks -- devices</c>
/// </summary>
public static class DeviceTable
{
    /// <summary>
    /// Odd, so that the median is a measured value: the third of five.
    /// </summary>
    private const int Rounds = 5;

    public static void Print()
    {
        var young = Directory.CreateTempSubdirectory("brisel-new-").FullName;
        var old = Directory.CreateTempSubdirectory("brisel-old-").FullName;
        try
        {
            Fill(young, participants: 1, logs: 1, batteries: 1);
            Fill(old, participants: 2000, logs: 5000, batteries: 500);
            // The first start installs what comes with the program.
            Visit(young, isFirst: true);
            // Besides installing, this visit begins the battery, and the later ones rely on that
            // when they answer the question about beginning again.
            Visit(old, isFirst: true);
            // New and old take turns within a round, so a slow spell of the machine touches both
            // columns. ToArray runs the visits once; without it every query below would start the
            // app anew.
            var visits = Enumerable.Range(0, Rounds).Select(_ => (New: Visit(young), Old: Visit(old))).ToArray();
            Console.WriteLine($"{"ms",-24}{"new",8}{"old",8}");
            foreach (var step in visits[0].New.Keys)
                Console.WriteLine($"{step,-24}{Median(visits.Select(visit => visit.New[step])),8:F0}{Median(visits.Select(visit => visit.Old[step])),8:F0}");
        }
        finally
        {
            Directory.Delete(young, recursive: true);
            Directory.Delete(old, recursive: true);
        }
    }

    /// <summary>Starts the app and goes through its first screens.</summary>
    private static OrderedDictionary<string, double> Visit(string folder, bool isFirst = false)
    {
        // Keeps the steps in the order in which they were measured, which is also the order of the
        // table's rows.
        OrderedDictionary<string, double> times = [];
        using var host = new HeadlessHost(1280, 800, dataFolder: folder);
        Measure("First screen", "Who is taking part?", () => BriselApp.Begin(host.Engine));
        Measure("Participants", "P0000", () => host.Press("Who is taking part?"));
        host.Press("P0000");
        host.Run(0.5);
        Measure("Desk", "Shared Assessments", () => host.Press("Build batteries"));
        host.Press("← Back");
        host.Run(0.5);
        Measure("Files", "Logs", () => host.Press("Files"));
        host.Press("Logs");
        host.Run(0.5);
        Measure("Files of participants", "P0000", () => host.Press("Permanent"));
        host.Press("← Back");
        host.Run(0.5);
        if (!isFirst)
        {
            // Whoever has begun it before is asked about that.
            host.Press("Start");
            // This press and the wait lie outside the measurement, which covers only the answer to
            // the question.
            host.Run(1);
        }
        Measure("Start of a battery", "Welcome!", () => host.Press(isFirst ? "Start" : "Yes, begin again"));
        return times;

        void Measure(string step, string awaited, Action begin)
        {
            var start = Stopwatch.GetTimestamp();
            begin();
            // Frames are run until the awaited text shows, so a text that is reworded in the app
            // has to be changed here too.
            host.RunUntil(() => host.Shows(awaited));
            times[step] = Stopwatch.GetElapsedTime(start).TotalMilliseconds;
            // Lets the screen settle before the next press; the time has been taken already, so
            // this doesn't count.
            host.Run(0.5);
        }
    }

    private static void Fill(string folder, int participants, int logs, int batteries)
    {
        using var host = new HeadlessHost(dataFolder: folder);
        for (var i = 0; i < participants; i++) Users.Create($"P{i:0000}");
        for (var i = 0; i < logs; i++)
        {
            // Logs go round the participants: with 2000 of them, log 4321 belongs to P0321 and
            // gets the number 4321 / 2000 = 002. With 5000 logs the first 1000 participants have
            // three and the others two. Participants must not be 0 if there are logs.
            var user = $"P{i % participants:0000}";
            var name = $"{user}_{i / participants:000}_000_Flanker_26_01_05_09_00_00";
            File.WriteAllText(Path.Combine(LogDirectories.UserPermanentDirectory(user), name + ".jsons"), "{}\n");
            File.WriteAllText(Path.Combine(LogDirectories.UserConvertedDirectory(user), name + ".json"), "{}");
        }

        Administrator.Unlock();
        StageKinds.Offer(StageKind.Of<InstructionsStageInfo>());
        var battery = new BatteryInfo("Battery", "Sounds and questions.", [new InstructionsStageInfo("Hello", "Press the button.")]);
        for (var i = 0; i < batteries; i++) BatterySerialization.AddBattery(battery.Clone($"Battery {i}"), replace: false);
    }

    private static double Median(IEnumerable<double> values) => values.Order().ElementAt(Rounds / 2);
}
