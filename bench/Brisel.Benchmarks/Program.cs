using BenchmarkDotNet.Running;

// dotnet run -c Release --project bench/Brisel.Benchmarks -- --filter '*Name*'
BenchmarkSwitcher.FromAssembly(typeof(Program).Assembly).Run(args);
