/*
 * Registers the types that scripts can use with ClassRegistrar. The adapters get shorter names, so
 * scripts reach UserAdapter as "User", and changing such a string breaks the scripts that use it.
 */
using Quarl.Mathematics;
using Quarl.Reports;
using Quarl.Scripting;

namespace Brisel.Shell;

/// <summary>The names under which scripts reach the app around them.</summary>
public static class ScriptAdapters
{
    public static void Register()
    {
        ClassRegistrar.TryRegisterClass(typeof(GeneralMath), limited: false);
        ClassRegistrar.TryRegisterClass<DataFile>();
        ClassRegistrar.TryRegisterClass<SystemAdapter>("System");
        ClassRegistrar.TryRegisterClass<UserAdapter>("User");
        ClassRegistrar.TryRegisterClass<AudiometryAdapter>("Audiometry");
        ClassRegistrar.TryRegisterClass<DebugAdapter>("Debug");
    }
}
