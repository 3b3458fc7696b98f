using Bridges.Permissions;

namespace App.Figures.Access;

public readonly record struct HasPermission(bool Value);

public readonly record struct HasFeature(bool Value);

/// <summary>The permissions and features reported so far; those not reported yet count as refused or off.</summary>
public interface IAccessState
{
    IReadOnlyDictionary<PermissionType, HasPermission> Permissions { get; }
    IReadOnlyDictionary<FeatureType, HasFeature> Features { get; }
}

public sealed class AccessState : IAccessState
{
    internal Dictionary<PermissionType, HasPermission> Permissions { get; } = [];
    internal Dictionary<FeatureType, HasFeature> Features { get; } = [];

    IReadOnlyDictionary<PermissionType, HasPermission> IAccessState.Permissions => Permissions;
    IReadOnlyDictionary<FeatureType, HasFeature> IAccessState.Features => Features;
}
