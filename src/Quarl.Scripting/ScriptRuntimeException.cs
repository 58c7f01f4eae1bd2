namespace Quarl.Scripting;

/// <summary>A fault that only showed while a script ran.</summary>
public sealed class ScriptRuntimeException(string message, Exception? cause = null) : Exception(message, cause);
