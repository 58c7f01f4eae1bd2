/*
 * Checks whether a device's files are out of date, and downloads files by name and version. The
 * check posts the index as base64, and ReadIndex turns the answer's status into a response or an
 * exception, for the callback and the awaitable form alike. The download splits its list into
 * batches and starts a request for each without waiting for the one before. Their callbacks share
 * one count of the files still to come, and errors are reported batch by batch.
 */
using System.Net;
using System.Text.Json.Nodes;
using Quarl.IO;
using Quarl.Utility;
using Quarl.Web.Utility;

namespace Quarl.Web;

public static partial class AWSServer
{
    private const int BatchBytes = 1 << 22;
    private const int BatchFiles = 200;

    /// <summary>Asks whether the server has newer files than the index lists.</summary>
    public static void CheckVersionIndexFile(
        string s3Prefix, byte[] versionIndexFile, Action<CheckVersionIndexFileResponse>? callback, Action<Exception>? errorCallback) =>
        AskForIndex(s3Prefix, versionIndexFile, default).Deliver(answer =>
        {
            // Only the reading is inside the try. An exception from callback itself therefore goes
            // to Deliver's log and not to errorCallback.
            CheckVersionIndexFileResponse response;
            try
            {
                response = ReadIndex(answer);
            }
            catch (Exception failure)
            {
                errorCallback?.Invoke(failure);
                return;
            }

            callback?.Invoke(response);
        });

    /// <summary>
    /// Throws a WebException where the callback form would call errorCallback.
    /// </summary>
    public static async Task<CheckVersionIndexFileResponse> CheckVersionIndexFileAsync(
        string s3Prefix, byte[] versionIndexFile, CancellationToken abortToken = default) =>
        ReadIndex(await AskForIndex(s3Prefix, versionIndexFile, abortToken));

    /// <summary>
    /// Downloads files by name and version, in several requests when they are many or large. Each answer calls back with its
    /// files, its size in kilobytes and whether all files are there now.
    /// </summary>
    public static void GetVersionedFiles(
        string game,
        string serverCode,
        IEnumerable<(string, int)> fileData,
        long expectedTotalFileSizeInBytes,
        Action<IEnumerable<VersionedFileLambdaResponse>, int, bool> successCallback,
        Action<long, string>? errorCallback)
    {
        (string Name, int Version)[] files = [.. fileData];
        // Shared by the callbacks of all batches, whose answers may come in any order. If a batch
        // fails, its files stay counted and no callback reports completion.
        var expected = files.Length;
        foreach (var batch in SplitIntoBatches(files, expectedTotalFileSizeInBytes))
        {
            PostAsync(DeviceApplicationAPIEndpoint + "/GetVersionedFiles", Header(), new JsonObject
            {
                ["Game"] = game,
                ["ServerCode"] = serverCode,
                ["Files"] = JsonUtility.ToJsonArray(
                    batch, file => new JsonObject { ["Prefix"] = file.Name, ["FileVersion"] = file.Version }),
            }).Deliver(answer => Read(answer!, () => ReadVersionedFiles(answer!), received =>
            {
                // Counts what arrived, not what was asked for. Of 450 files, a batch of 200 leaves
                // 250 and reports false; the other 250 leave 0 and report true.
                expected -= received.Length;
                successCallback(received, (int)MathF.Round(answer!.DownloadBytes.Length * 0.001f), expected < 1);
            }, (status, error) =>
                errorCallback?.Invoke(status, answer!.DetailedErrorMessage.Length > 0 ? answer.DetailedErrorMessage : error)));
        }
    }

    /// <summary>About 4 MiB and at most 200 files a request; the last one also takes what doesn't divide evenly.</summary>
    internal static IEnumerable<ArraySegment<T>> SplitIntoBatches<T>(T[] files, long expectedBytes)
    {
        // Rounds up: 10 MiB make 3 batches, so 100 files are split into 33, 33 and 34. An empty
        // list still makes one empty batch, and so one request.
        var batches = (int)Math.Max(1, (expectedBytes + BatchBytes - 1) / BatchBytes);
        var size = files.Length / batches;
        // Many small files would make too large a batch, so the count decides instead of the
        // bytes: 450 files give 2 batches, of 200 and 250.
        if (size > BatchFiles) (size, batches) = (BatchFiles, files.Length / BatchFiles);
        for (var batch = 0; batch < batches; batch++)
        {
            yield return new(files, batch * size, batch < batches - 1 ? size : files.Length - batch * size);
        }
    }

    private static Task<WebRequestResponseWithHandler?> AskForIndex(string s3Prefix, byte[] versionIndexFile, CancellationToken abortToken)
    {
        var body = new JsonObject { ["S3Prefix"] = s3Prefix, ["IndexFileB64"] = Convert.ToBase64String(versionIndexFile) };
        // Gives up after 30 seconds, whereas the downloads set no limit of their own.
        return Rest.PostRequestAsync(
            DeviceApplicationAPIEndpoint + "/CheckVersionIndexFile", Header(), body.ToJsonText(), JsonContent, 30, abortToken: abortToken);
    }

    private static CheckVersionIndexFileResponse ReadIndex(WebRequestResponseWithHandler? answer)
    {
        switch (answer?.StatusCode)
        {
            // No answer at all counts as a reason to download.
            case null:
                return new("", ShouldDownloadNewFiles: true);
            case 204:
                return new("", ShouldDownloadNewFiles: false);
            case 200:
                var json = answer.DownloadAsJsonValue!.AsObject();
                // A missing flag means that there is nothing to download.
                return new(json["IndexFileB64"].ToText() ?? "", (bool?)json["ShouldDownloadNewFiles"] ?? false);
            default:
                // The outer message is general; status and details are found in the inner
                // exception.
                var cause = new WebException(
                    $"Status code = {answer.StatusCode}. Message =  {answer.Error}. Details = {answer.DetailedErrorMessage}");
                throw new WebException("Error occurred while uploading index file.", cause);
        }
    }

    /// <summary>
    /// The array is complete before anyone gets it, so one entry without IsNewVersion fails the
    /// whole batch.
    /// </summary>
    private static VersionedFileLambdaResponse[] ReadVersionedFiles(WebRequestResponseWithHandler answer) =>
    [
        .. answer.DownloadAsJsonValue!.AsArray().Select(file =>
            new VersionedFileLambdaResponse((string)file!["FileName"]!, (string)file["FileData"]!, (bool)file["IsNewVersion"]!)),
    ];
}
