namespace ModelToolkit.Model;

/// <summary>How a brick is shown. Each state has its layers; how a layer looks is the pipeline's business.</summary>
public enum SceneBrickVisibility { Visible, Ghosted, Silhouette, Hidden }
