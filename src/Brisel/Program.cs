using Brisel;
using Quarl.Host;
using Quarl.Host.Platform;

try
{
    using var engine = new Engine(new SdlPlatform("Brisel"));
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
