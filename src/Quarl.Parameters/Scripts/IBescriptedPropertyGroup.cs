using Quarl.Scripting;

namespace Quarl.Parameters;

/// <summary>A group that runs a script of the user's.</summary>
public interface IBescriptedPropertyGroup : IPropertyGroup
{
    /// <summary>Groups with lower numbers are prepared first: procedures before the templates that they step.</summary>
    int InitPriority { get; }

    /// <summary>Compiles the script and binds it to the battery's variables.</summary>
    void Initialize(GlobalRuntimeContext globalContext);

    /// <summary>Enters the variables that the script writes and reads into the check of a battery.</summary>
    void UpdateStateVarRectifier(InputRectificationContainer rectifier);
}
