using Brisel;
using Brisel.Shell;
using Quarl.Host;
using Quarl.Host.Platform;

try
{
    using var engine = new Engine(new SdlPlatform("Brisel"));
    using var claim = OnlyCopy.TryClaim();
    if (claim is null)
    {
        ModalDialog.ShowSimpleModal(
            ModalDialog.Mode.Accept, "Brisel is already open", "Go on in its other window. Two at once would mix up the records.", _ => engine.Quit());
        engine.Run();
        return 1;
    }

    BriselApp.Begin(engine);
    engine.Run();
    BriselApp.End();
    return 0;
}
catch (PlatformException problem)
{
    Console.Error.WriteLine(problem.Message);
    return 1;
}
