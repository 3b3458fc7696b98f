namespace ModelToolkit.Model;

public enum SceneBrickVisibility { Visible, Ghosted, Silhouette, Hidden }
