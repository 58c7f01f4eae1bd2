/*
 * Claims the data folder, then runs the app, or only a message if the claim failed; the exit code
 * is 0 after an ordinary run and 1 otherwise.
 */
using Brisel;
using Brisel.Shell;
using Quarl.Host;
using Quarl.Host.Platform;

try
{
    // Declared before the engine and so disposed after it: the folder stays claimed until the
    // engine is gone.
    using var claim = OnlyCopy.TryClaim(out var obstacle);
    // Without its data folder the app can still say so.
    using var engine = new Engine(new SdlPlatform("Brisel"), new() { DataFolder = obstacle is null ? null : Path.GetTempPath() });
    if (obstacle is not null)
    {
        ModalDialog.ShowSimpleModal(ModalDialog.Mode.Accept, obstacle.Title, obstacle.Explanation, _ => engine.Quit());
        engine.Run();
        return 1;
    }

    BriselApp.Begin(engine, args);
    engine.Run();
    BriselApp.End();
    return 0;
}
catch (PlatformException problem)
{
    SdlPlatform.TellWhyNotStarted("Brisel", problem.Message);
    return 1;
}
