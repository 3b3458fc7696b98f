using Engine.Time;
using LocalServices.Identity;
using ServiceSdk.Profile;

namespace ServiceSdk.Tests;

public sealed class SignInTests : IDisposable
{
    private readonly ServiceRun run = new();

    public SignInTests() => run.Initialize();

    public void Dispose() => run.Dispose();

    [Fact]
    public void A_child_signs_in_and_still_is_after_a_restart()
    {
        var changes = 0;
        ZEKORoot.ZEKOIDService!.OnAuthenticationChanged += () => changes++;
        Assert.Equal(200, SignIn("Mika"));
        Assert.Equal(1, changes);
        Check();

        run.Restart();
        Check();
        Assert.Equal(200, ServiceRun.Wait(ZEKORoot.Session.Refresh()).StatusCode);

        void Check()
        {
            Assert.True(ZEKORoot.ZEKOIDService!.IsAuthenticated);
            var profile = ZEKORoot.ProfileService.UserProfile!;
            Assert.Equal((run.Account("Mika").Id, "Mika", AccountLevel.PlayAccount), (profile.UserID, profile.DisplayName, profile.AccountLevel));
        }
    }

    private int SignIn(string name, bool adult = false)
    {
        run.InBrowser = visitor => visitor.Tap(name);
        return ServiceRun.Wait(ZEKORoot.ZEKOIDService!.Login(adult, useTimeout: true, 100, hideExternalLogin: true)).StatusCode;
    }
}
