using Benchmarks;

// All benchmarks, or those whose names contain one of the given words.
Type[] all =
[
    .. from type in typeof(IBenchmark).Assembly.GetTypes()
       where type is { IsAbstract: false } && type.IsAssignableTo(typeof(IBenchmark))
       orderby type.FullName
       select type,
];
var chosen = Array.FindAll(all, type =>
    args.Length == 0 || args.Any(word => type.Name.Contains(word, StringComparison.OrdinalIgnoreCase)));
if (chosen.Length == 0)
{
    Console.Error.WriteLine("No benchmark has such a name. There are " + string.Join(", ", all.Select(static type => type.Name)) + ".");
    return 2;
}
foreach (var type in chosen) Limits.Run((IBenchmark)Activator.CreateInstance(type, nonPublic: true)!);
Limits.Summarise();
return 0;
