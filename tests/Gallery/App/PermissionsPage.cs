using App.Figures.Access;
using App.UI.Popups;
using App.Utility;
using Bridges.Permissions;
using Engine.Injection;
using Engine.Motion;
using Engine.Objects;

namespace Gallery.App;

public sealed class PermissionsPage : AppPage
{
    private readonly OldPhone phone = new();

    public override string Title => "What is missing to find figures, page by page; OK gives it";

    protected override IEnumerable<PageState> OwnStates =>
    [
        new("Nothing granted", () => phone.Has(permissions: [], features: [])),
        new("No Bluetooth permission", () => phone.Has([PermissionType.Location], [])),
        new("Location is off", () => phone.Has([PermissionType.Location, PermissionType.Bluetooth], [])),
        new("Bluetooth is off", () => phone.Has([PermissionType.Location, PermissionType.Bluetooth], [FeatureType.Location])),
        new("Back key", () => Scenes.FindAny<NavigationScreenPopup>()?.Return()),
    ];

    private protected override IEnumerable<Installer> Installers =>
        [new PhoneInstaller(phone), new PopupMissingPermissionsOrFeaturesInstaller()];

    protected override void Begin() => OwnStates.First().Show();

    private sealed class PhoneInstaller(OldPhone phone) : Installer
    {
        public override void InstallBindings()
        {
            AndroidVersion.SDK_INT = 30; // the last version on which Bluetooth needs the location
            Bind<OldPhone>().ToInterfaces().From(phone);
            Bind<AppFocusUtility>().ToInterfaces().FromNewObject();
            Bind<AccessHandler>().ToInterfaces();
        }
    }

    /// <summary>Grants each request after a moment, as a user would.</summary>
    private sealed class OldPhone : SampleConnections, INativeRequester, INativeReporter
    {
        public event Action<PermissionType, bool>? OnPermissionChanged;
        public event Action<FeatureType, bool>? OnFeatureChanged;

        public void Has(PermissionType[] permissions, FeatureType[] features)
        {
            foreach (var type in (PermissionType[])[PermissionType.Location, PermissionType.Bluetooth])
                OnPermissionChanged?.Invoke(type, permissions.Contains(type));
            foreach (var type in (FeatureType[])[FeatureType.Location, FeatureType.Bluetooth])
                OnFeatureChanged?.Invoke(type, features.Contains(type));
            RequirePermissions();
        }

        public void RequestPermission(PermissionType type) => Later(() => OnPermissionChanged?.Invoke(type, true));
        public void RequestFeature(FeatureType type) => Later(() => OnFeatureChanged?.Invoke(type, true));
        public void RequestPermissionStatus(PermissionType type) { }
        public void RequestFeatureStatus(FeatureType type) { }

        private void Later(Action give) => Tween.Later(0.3, () =>
        {
            give();
            RequirePermissions();
        });
    }
}
