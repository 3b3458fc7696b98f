using Engine.Objects;

namespace ServiceSdk.Windows;

/// <summary>The account service's own windows, one above the other.</summary>
public sealed class UIManager : Component;
