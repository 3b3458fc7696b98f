namespace App.Figures;

/// <summary>The name under which a figure can be found; it carries the child's sign.</summary>
public sealed record DeviceName(string? Name);
