using Quarl.Data;

namespace Quarl.Web;

public static partial class AWSServer
{
    private const string PublicBucket = "quarl";

    public static bool HasFileStore => FileStore != "";

    /// <summary>With "{0}" for the bucket.</summary>
    private static string FileStore => ServerAddress.Get(ServerSettings.StorageEndpoint);

    /// <summary>
    /// The address of something that is published for everybody, such as "Brisel/Standards/manifest.json". Without a file
    /// store it is no address, and asking for it fails like any request without a server.
    /// </summary>
    public static string PublishedFileAddress(string path) => $"{FileStore.Replace("{0}", PublicBucket)}/{path}";
}
