using Quarl.Scripting;

namespace Quarl.Parameters;

/// <summary>Decides whether a stage runs when its turn comes.</summary>
[PropertyGroupTitle("Stage Precursor")]
[PropertyGroupInfo("Decides whether the stage runs when its turn comes.")]
public interface IStagePrecursor : IPropertyGroup
{
    /// <summary>Whether the answer is no for everybody, whatever happens before.</summary>
    bool IsAlwaysNo => false;

    bool GetShouldRun(GlobalRuntimeContext globalContext);

    void UpdateStateVarRectifier(InputRectificationContainer rectifier);
}
