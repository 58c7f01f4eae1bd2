using BenchmarkDotNet.Configs;
using BenchmarkDotNet.Running;
using Brisel.Benchmarks;

if (args is ["procedures"])
{
    ProcedureTable.Print();
    return;
}

if (args is ["stimuli"])
{
    BuildTimeTable.Print();
    return;
}

if (args is ["devices"])
{
    DeviceTable.Print();
    return;
}

// dotnet run -c Release --project bench/Brisel.Benchmarks -- --filter '*Name*'
// It builds the whole program anew, which takes minutes on a busy machine.
BenchmarkSwitcher.FromAssembly(typeof(Program).Assembly).Run(args, ManualConfig.Create(DefaultConfig.Instance).WithBuildTimeout(TimeSpan.FromMinutes(10)));
