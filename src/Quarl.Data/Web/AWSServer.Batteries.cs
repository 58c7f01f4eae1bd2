/*
 * Asks the server for a participant's next battery stages or span trials, in exchange for the
 * results so far. Battery requests are plain or for a model, and each kind has a callback form
 * that asks once and a task form that retries. All four methods build a BatteryRequest and call
 * its AskAsync, where SendAsync posts and waits, and Judge turns the last answer into a
 * WebResponse. Span trials go another way: a single post, whose answer passes through Read to the
 * callback.
 */
using System.Text.Json.Nodes;
using Quarl.Host;
using Quarl.IO;
using Quarl.Utility;
using Quarl.Web.Utility;

namespace Quarl.Web;

public static partial class AWSServer
{
    /// <summary>
    /// Goes out as "Version" in the body of model requests; plain requests carry no version.
    /// </summary>
    private const int MatRequestVersion = 1;
    /// <summary>
    /// Counts the requests after the first, so five retries make up to six requests.
    /// </summary>
    private const int BatteryRetries = 5;

    /// <summary>
    /// Sends all that was played so far and receives the next stages; an empty object when there are none left. The value is
    /// a battery's own JSON.
    /// </summary>
    public static void GetSwitchboardBatteryFromServer(
        string subjectID, IEnumerable<SwitchboardBatteryRun> runsData, Action<WebResponse<JsonObject>> callback) =>
        PlainRequest(subjectID, runsData).AskAsync(retries: 0, null, default).Deliver(callback);

    /// <summary>Sends all that was played so far and receives the next stages. When no answer comes, it asks a few times more.</summary>
    public static Task<WebResponse<JsonObject>> GetSwitchboardBatteryFromServerAsync(
        string subjectID,
        IEnumerable<SwitchboardBatteryRun> runsData,
        IProgress<float>? progressReporter = null,
        CancellationToken abortToken = default) =>
        PlainRequest(subjectID, runsData).AskAsync(BatteryRetries, progressReporter, abortToken);

    /// <summary>Lets a model on the server choose the next stages.</summary>
    public static void GetModelBattery(
        string subjectID,
        string study,
        string logFilePrefix,
        string serverCode,
        string primerBatteryFilename,
        JsonObject logMetadata,
        Guid sessionID,
        IEnumerable<SwitchboardBatteryRun> runsData,
        Action<WebResponse<JsonObject>> callback,
        string mlModel,
        int modelConfig) =>
        ModelRequest(
            subjectID, study, sessionID, logFilePrefix, serverCode, primerBatteryFilename, logMetadata, runsData, mlModel, modelConfig)
            .AskAsync(retries: 0, null, default).Deliver(callback);

    /// <summary>Sends all that was played so far and receives the next stages. When no answer comes, it asks a few times more.</summary>
    public static Task<WebResponse<JsonObject>> GetModelBatteryAsync(
        string subjectID,
        string study,
        Guid sessionID,
        string logFilePrefix,
        string serverCode,
        string primerBatteryFilename,
        JsonObject logMetadata,
        IEnumerable<SwitchboardBatteryRun> runsData,
        IProgress<float>? progressReporter,
        string mlModel,
        int modelConfig,
        CancellationToken abortToken = default) =>
        ModelRequest(
            subjectID, study, sessionID, logFilePrefix, serverCode, primerBatteryFilename, logMetadata, runsData, mlModel, modelConfig)
            .AskAsync(BatteryRetries, progressReporter, abortToken);

    /// <summary>Sends the results of span trials and receives the lengths of the next, or none and the server's status.</summary>
    public static void GetSpanTrials(
        MatTaskTypes taskType,
        IReadOnlyList<GetSpanTrialsBatchDataPoint> batch,
        Action<List<int>?, long> callback,
        bool shouldDelay = false)
    {
        var url = $"{EC2APIEndpoint}/MAT/Trials/{taskType}{(shouldDelay ? "?shouldDelay=true" : "")}";
        // The parsing is handed to Read as a function, so an answer that isn't a list of numbers
        // ends in the error branch instead of an exception.
        PostAsync(url, EC2Headers(), JsonUtility.ToJsonArray(batch, trial => trial.ToJson()), timeoutInSeconds: 30).Deliver(answer => Read(
            answer!,
            () => answer!.DownloadAsJsonValue!.AsArray().JsonArrayToIntList(),
            lengths =>
            {
                Log.Info("Successfully received span trials from MAT");
                callback(lengths, answer!.StatusCode);
            },
            (status, error) =>
            {
                Log.Error($"Error occurred while retrieving span trials from MAT. Status Code = {status}\nError = {error}");
                // The status can be 200 here, when the answer came but couldn't be read. Callers
                // tell failure by the missing list, not by the status.
                callback(null, status);
            }));
    }

    /// <summary>
    /// The empty Model is what marks a request as plain. The runs are turned into JSON here, once,
    /// so that each retry sends the same body.
    /// </summary>
    private static BatteryRequest PlainRequest(string subjectID, IEnumerable<SwitchboardBatteryRun> runsData) => new(
        $"{EC2APIEndpoint}/Battery/Switchboard/Next/{subjectID.Encode()}",
        new() { ["Runs"] = JsonUtility.ToJsonArray(runsData, run => run.ToJson()) },
        Model: "",
        FirstTimeout: 30);

    /// <summary>
    /// The metadata is cloned because a JSON node can have only one parent: putting the caller's
    /// own object into this body would throw if it already belonged to another, and would tie it to
    /// this request if not.
    /// </summary>
    private static BatteryRequest ModelRequest(
        string subjectID,
        string study,
        Guid sessionID,
        string logFilePrefix,
        string serverCode,
        string primerBatteryFilename,
        JsonObject logMetadata,
        IEnumerable<SwitchboardBatteryRun> runsData,
        string mlModel,
        int modelConfig) => new($"{EC2APIEndpoint}/MAT/Switchboard/{study.Encode()}/{subjectID.Encode()}", new()
        {
            ["SessionID"] = sessionID.ToString(),
            ["LogFilePrefix"] = logFilePrefix,
            ["ServerCode"] = serverCode,
            ["PrimerBatteryFilename"] = primerBatteryFilename,
            ["MlModel"] = mlModel,
            ["ModelConfig"] = modelConfig,
            ["DeviceID"] = Engine.Current.Device.UniqueId,
            ["Version"] = MatRequestVersion,
            ["LogMetadata"] = logMetadata.DeepClone(),
            ["Runs"] = JsonUtility.ToJsonArray(runsData, run => run.ToJson()),
        }, Model: "MAT ", FirstTimeout: 60);

    /// <summary>A request for the next stages, which always ends in a response, never in an exception.</summary>
    private sealed record BatteryRequest(string Url, JsonObject Body, string Model, int FirstTimeout)
    {
        /// <summary>
        /// A plain request gets 30 seconds at first and 60 on each retry; a model request gets 60
        /// throughout.
        /// </summary>
        private const int LaterTimeout = 60;

        /// <summary>
        /// Model doubles as a word in messages, hence the blank at its end: "MAT " gives "MAT
        /// switchboard battery", and the empty text leaves no gap.
        /// </summary>
        private bool IsPlain => Model.Length == 0;

        public async Task<WebResponse<JsonObject>> AskAsync(int retries, IProgress<float>? progressReporter, CancellationToken abort)
        {
            // Ends before anything is sent, as the URL would have no host and retrying couldn't
            // help.
            if (EC2APIEndpoint.Length == 0) return new("No server address is set.");

            try
            {
                // The await has to stay inside the try. Returning the task itself would let
                // failures in sending, a cancelled wait among them, get past the catch.
                return Judge(await SendAsync(retries, progressReporter, abort), retries);
            }
            catch (Exception failure)
            {
                // Cancellation arrives here too, so a caller who aborts gets a response with a
                // failure and no OperationCanceledException.
                return new(failure, message => Log.Error(message));
            }
        }

        /// <summary>
        /// Repeats the post only while the status is 0, and returns the last answer for Judge to
        /// interpret.
        /// </summary>
        private async Task<WebRequestResponseWithHandler?> SendAsync(
            int retries, IProgress<float>? progressReporter, CancellationToken abort)
        {
            for (var retry = 0; ; retry++)
            {
                var timeout = retry == 0 ? FirstTimeout : LaterTimeout;
                var answer =
                    await Rest.PostRequestAsync(Url, EC2Headers(), Body.ToJsonText(), JsonContent, timeout, progressReporter, abort);
                // The pattern also lets a null answer out at once, and any real status, even a
                // server error: only status 0 is worth another try. With retries = 0 the first
                // answer is returned whatever it is.
                if (answer is not { StatusCode: 0 } || retry == retries) return answer;

                Log.Warning($"Unable to retrieve {Model}switchboard battery. Status code 0. Retrying...");
                // The wait doubles each time: 1, 2, 4, 8 and 16 seconds for five retries, 31 in
                // all, besides the time the requests take. The delay runs on the host's clock and
                // ends early with an exception on abort.
                await Task.Delay(TimeSpan.FromSeconds(1 << retry), Time.Clock.Provider, abort);
            }
        }

        /// <summary>
        /// The order of the checks matters: each relies on the earlier ones having returned, and
        /// the body is read only when nothing else applies.
        /// </summary>
        private WebResponse<JsonObject> Judge(WebRequestResponseWithHandler? answer, int retries)
        {
            if (answer is null)
            {
                Log.Error(IsPlain
                    ? "Web response in GetSwitchboardBatteryFromServerAsync is null."
                    : $"Web response in GetModelBatteryAsync is null. Request Body = {Body.ToJsonText()}");
                return new("Unable to retrieve battery from server.");
            }

            // Applies only where retries were allowed, since the message speaks of them. A status
            // of 0 from a single request goes on to the checks below.
            if (answer.StatusCode == 0 && retries > 0)
            {
                return new(
                    $"Unable to contact server for {Model}battery. Maximum retries have been tried. Status Code = 0. "
                    + $"Error: {answer.Error}. Detailed error: {answer.DetailedErrorMessage}");
            }

            if (answer.HasError)
            {
                Log.Error(
                    $"Unable to retrieve a valid switchboard battery from server. Status Code = {answer.StatusCode}. "
                    + $"Message = {answer.Error}. Detailed Error Message = {answer.DetailedErrorMessage}"
                    + (IsPlain ? "" : $". Request Body = {Body.ToJsonText()}"));
                return new($"An unexpected error occurred while retrieving the battery from the server. Error: {answer.Error}");
            }

            // 204 means that there is no content, so this has to come before the body is parsed.
            // The empty object is how callers learn that no stages are left.
            if (answer.StatusCode == 204)
            {
                Log.Info("Session finished. No more trials to run.");
                return new([]);
            }

            // A missing body, or JSON that is no object, throws here, and AskAsync makes a failure
            // response of it.
            var battery = answer.DownloadAsJsonValue!.AsObject();
            Log.Info($"Successfully received switchboard battery {(IsPlain ? "trials " : "")}from Quarl Server.");
            return new(battery);
        }
    }
}
