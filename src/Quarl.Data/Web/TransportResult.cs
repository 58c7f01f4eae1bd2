namespace Quarl.Web;

/// <summary>How an exchange with a server went, whatever the server thinks of it.</summary>
public enum TransportResult
{
    InProgress,
    Success,

    /// <summary>No answer, or only part of one.</summary>
    ConnectionError,

    /// <summary>The server answered with an error status.</summary>
    ProtocolError,

    /// <summary>The answer came but could not be kept.</summary>
    DataProcessingError,
}
