using App.Data.Serialization;
using App.Data.UserCreations;
using App.Data.UserData;
using App.Sets;
using Engine.Injection;

namespace App.Data;

internal sealed class DataInstaller : Installer
{
    private const string UserStateFileName = "userstate", UserCreationDataFileName = "usercreationdata";

    public override void InstallBindings()
    {
        Bind<JSONSerializer<UserStateStore>>().ToInterfaces();
        Bind<JSONSerializer<MoskContentData>>().ToInterfaces();
        Bind<JSONSerializer<UserCreationDataStore>>().ToInterfaces();
        Bind<UserStateFile>().With(UserStateFileName);
        Bind<CreationFile>().With(UserCreationDataFileName);
        Bind<ContentIndex>();
        BindAll<Room>();
        Bind<CreationRoom>();
        Bind<ProgressFiles>();
        Bind<DataManager>().ToInterfaces();
        Bind<UserOnboardingManager>().ToSelfAndInterfaces();
    }
}
