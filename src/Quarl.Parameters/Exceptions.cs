namespace Quarl.Parameters
{
    /// <summary>A setting that is to come from a script variable names none.</summary>
    public sealed class KeyEmptyException(string keyPath, string message) : Exception(message)
    {
        public string KeyPath { get; } = keyPath;
    }
}

namespace Quarl.Parameters.Exceptions
{
    /// <summary>One script variable is used with two types.</summary>
    public sealed class KeyMismatchException(string keyName, string keyPath, string message)
        : Exception(message)
    {
        public string KeyName { get; } = keyName;

        public string KeyPath { get; } = keyPath;
    }

    /// <summary>Settings that can't run together. The source is the path of the group to mend.</summary>
    public sealed class ParameterizedCompositionException : Exception
    {
        public ParameterizedCompositionException(string message, string source) : base(message) => Source = source;
    }
}
