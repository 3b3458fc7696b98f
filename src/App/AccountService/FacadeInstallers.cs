using Engine.Injection;
using ServiceSdk;
using ServiceSdk.Access;
using ServiceSdk.AppState;
using ServiceSdk.Configuration;
using ServiceSdk.Http;
using ServiceSdk.Identity;
using ServiceSdk.Native;
using ServiceSdk.Profile;
using ServiceSdk.Sessions;
using ServiceSdk.Windows;

namespace App.AccountService;

/// <summary>Binds the parts of the account service and their facades.</summary>
internal sealed class ZEKORootFacadeInstaller : Installer
{
    /// <summary>The profile tells who is signed in as soon as it is initialised, when all others must be listening.</summary>
    public override int Order => 1;

    public override void InstallBindings()
    {
        Bind<OSTRELProvider>().From(ZEKORoot.OSTRELProvider);
        Bind<IAvatarService>().From(ZEKORoot.AvatarService);
        Bind<IZEKOIDService>().From(ZEKORoot.ZEKOIDService);
        Bind<IProfileService>().From(ZEKORoot.ProfileService);
        Bind<ISession>().From(ZEKORoot.Session);
        Bind<UIManager>().From(ZEKORoot.UIManager);
        Bind<IHttpService>().From(ZEKORoot.HttpService);
        Bind<ConfigurationManager>().From(ZEKORoot.ConfigurationManager);
        Bind<IAppStateService>().From(ZEKORoot.AppStateService);

        Bind<AvatarServiceFacade>().ToInterfaces().AtOnce();
        Bind<IdServiceFacade>().ToInterfaces().AtOnce();
        Bind<ProfileServiceFacade>().ToInterfaces().AtOnce();
        Bind<SessionFacade>().ToInterfaces().AtOnce();
        Bind<UIManagerFacade>().ToInterfaces().AtOnce();
        Bind<HttpServiceFacade>().ToInterfaces().AtOnce();
        Bind<ConfigurationManagerFacade>().ToInterfaces().AtOnce();
        Bind<AppStateServiceFacade>().ToInterfaces().AtOnce();
    }
}

internal sealed class ZEKORootBridgeFacadeInstaller : Installer
{
    public override void InstallBindings()
    {
        Bind<DialogViewBridge>().From(ZEKORoot.DialogViewBridge);
        Bind<PermissionsBridge>().From(ZEKORoot.PermissionsBridge);
        Bind<ThreadDispatcher>().FromNewObject().AtOnce();
        Bind<DialogViewBridgeFacade>().ToInterfaces().AtOnce();
        Bind<PermissionsBridgeFacade>().ToInterfaces().AtOnce();
    }
}
