using System.Diagnostics.CodeAnalysis;
using System.Runtime.CompilerServices;
using Quarl.Host;

namespace Quarl.Web;

/// <summary>The value that was asked for, or why there is none.</summary>
public class WebResponse<T>(string errorMessage, T? value)
{
    public readonly string ErrorMessage = errorMessage;
    public readonly T? Value = value;

    public WebResponse(T value) : this("", value)
    {
    }

    public WebResponse(string errorMessage) : this(errorMessage, default)
    {
    }

    public WebResponse(
        Exception e,
        Action<string>? errorLoggerCallback,
        [CallerMemberName] string callerMemberName = "",
        [CallerFilePath] string callerFilepath = "")
        : this(e.ToString(), default) =>
        errorLoggerCallback?.Invoke($"An error occurred in file:\n{callerFilepath}Method: {callerMemberName}");

    public bool HasError => ErrorMessage.Length > 0;

    /// <summary>Hands out the value and tells whether it is one; a failure goes to the log on request.</summary>
    public bool TryGetValue(bool writeError, [MaybeNull] out T value)
    {
        value = Value;
        if (HasError && writeError) Log.Error($"Service Response Error: {ErrorMessage}");
        return !HasError;
    }
}
