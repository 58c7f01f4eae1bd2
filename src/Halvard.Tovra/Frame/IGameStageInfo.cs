namespace Halvard.Tovra;

/// <summary>What the settings of all games have.</summary>
public interface IGameStageInfo
{
    bool EnablePractice { get; }
}
