using Benchmarks;

// All benchmarks, or those whose names contain one of the given words.
var benchmarks =
    from type in typeof(IBenchmark).Assembly.GetTypes()
    where type is { IsAbstract: false } && type.IsAssignableTo(typeof(IBenchmark))
    where args.Length == 0 || args.Any(word => type.Name.Contains(word, StringComparison.OrdinalIgnoreCase))
    orderby type.FullName
    select (IBenchmark)Activator.CreateInstance(type, nonPublic: true)!;
foreach (var benchmark in benchmarks) Limits.Run(benchmark);
Limits.Summarise();
