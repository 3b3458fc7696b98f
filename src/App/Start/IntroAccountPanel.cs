using App.AccountService;
using App.UI.Navigation.Screens;
using App.UI.Texts;
using App.UI.Tweeners;
using App.Utility;
using Engine.Controls;
using Engine.Devices;
using Engine.Layout;
using Engine.Maths;
using Engine.Objects;
using Engine.Time;
using ServiceSdk.Profile;

namespace App.Start;

/// <summary>Shows the signed-in user, or a button to sign in before playing.</summary>
public sealed class IntroAccountPanel : Component
{
    /// <summary>Seconds after a tap in which further taps are ignored.</summary>
    private const float TimeLimit = 3;

    private ILoginUtility loginUtility = null!;
    private IProfileServiceFacade profileServiceFacade = null!;

    [field: Designed] public SceneObject LoggedInView { get; set; } = null!;
    [field: Designed] public SceneObject LoggedOutView { get; set; } = null!;
    [field: Designed] public ContentChange ContentChange { get; set; } = null!;
    [field: Designed] public Picture AccountImage { get; set; } = null!;
    [field: Designed] public Label AccountName { get; set; } = null!;
    [field: Designed] public Button LoginButton { get; set; } = null!;
    [field: Designed] public Button LogoutButton { get; set; } = null!;

    public void InjectDependencies(ILoginUtility loginUtility, IProfileServiceFacade profileServiceFacade) =>
        (this.loginUtility, this.profileServiceFacade) = (loginUtility, profileServiceFacade);

    protected override void Created()
    {
        LoginButton.OnClick(() => loginUtility.AttemptLogin().Unawaited()).WithTimeLimit(TimeLimit);
        LogoutButton.OnClick(Logout).WithTimeLimit(TimeLimit);
        loginUtility.RefreshLoginSession().Unawaited();
    }

    protected override void Enabled()
    {
        profileServiceFacade.OnProfileUpdated += OnProfileUpdated;
        loginUtility.OnAuthenticationChanged += OnAuthenticationChanged;
        ShowAccount();
    }

    protected override void Disabled()
    {
        profileServiceFacade.OnProfileUpdated -= OnProfileUpdated;
        loginUtility.OnAuthenticationChanged -= OnAuthenticationChanged;
    }

    private void Logout()
    {
        LoginButton.Limit(); // this button appears where the other one was, and must not receive the second tap of a double tap
        loginUtility.AttemptLogout().Unawaited();
    }

    private void OnAuthenticationChanged(bool isAuthenticated)
    {
        if (isAuthenticated == LoggedInView.Active) ShowAccount();
        else ContentChange.Play(ShowAccount);
    }

    private void ShowAccount()
    {
        var isAuthenticated = loginUtility.IsAuthenticated;
        (LoggedInView.Active, LoggedOutView.Active) = (isAuthenticated, !isAuthenticated);
        if (isAuthenticated) SetupAccountUI();
    }

    private void OnProfileUpdated(IUserProfile? profile)
    {
        if (profile is not null) SetupAccountUI();
    }

    /// <summary>Also called after the sign-in, as the profile may arrive later.</summary>
    private void SetupAccountUI()
    {
        AccountImage.Sprite = profileServiceFacade.AvatarSprite;
        AccountName.Text = profileServiceFacade.CurrentName;
    }

    /// <summary>A card at the upper right. On phones it is a single line with only the buttons' texts.</summary>
    internal static void Put(SceneObject screen)
    {
        var (inset, side) = Device.IsTablet ? (20, 64) : (10, 44);
        var card = screen.Put<Shape>("Account", shape => (shape.Corners, shape.Shadow) = (Device.IsTablet ? 24 : 16, 4)).Object;
        card.Rect.Pin(new(1), new(-ScreenBuilding.Edge), new(336, 100));
        card.Add<Column>(column => column.StretchesWidth = true);
        card.Add<FitContent>(fit => (fit.Width, fit.Height) = (Device.IsTablet ? Fit.Free : Fit.Preferred, Fit.Preferred));
        card.Add<LocaleChangedRebuilder>();
        var (loggedOut, loggedIn) = (PutView("LoggedOut"), PutView("LoggedIn"));

        var person = PutWho(loggedOut, out var prompt).Put<LineIcon>("Person", icon =>
            (icon.Path, icon.Tint) = ("M24 8 A8 8 0 1 1 23.9 8 Z M8 42 C8 24 40 24 40 42", ColorLibrary.DarkBlue));
        person.Rect.Fill(side / 4, side / 4, side / 4, side / 4);
        if (Device.IsTablet) prompt.Object.Add<Localize>(text => text.Term = "MOSK_UI/Login Prompt");
        else prompt.Object.Active = false;

        var avatar = PutWho(loggedIn, out var name);
        avatar.Add<Mask>();
        var image = avatar.Put<Picture>("Avatar", picture => picture.KeepsAspect = true);
        image.Rect.Fill();
        (name.Size, name.SmallestSize, name.Wraps, name.EndsInDots) = (Device.IsTablet ? 22 : 18, 14, false, true);

        var (login, logout) = (PutAction(loggedOut, "Login", "MOSK_UI/Login"), PutAction(loggedIn, "Logout", "MOSK_UI/Logout"));
        card.Add<IntroAccountPanel>(panel =>
        {
            panel.LoggedInView = loggedIn;
            panel.LoggedOutView = loggedOut;
            panel.LoginButton = login;
            panel.LogoutButton = logout;
            panel.ContentChange = card.Add<ContentChange>();
            (panel.AccountImage, panel.AccountName) = (image, name);
        });

        SceneObject PutView(string name)
        {
            var view = new SceneObject(name, card);
            Padding padding = new(inset, inset, inset, inset + (int)Button.Lip);
            if (Device.IsTablet) view.Add<Column>(column =>
            {
                column.Padding = padding;
                column.Spacing = inset;
                column.StretchesWidth = true;
            });
            else view.Add<Row>(row => (row.Padding, row.Spacing, row.Align) = (padding, 12, Align.Left));
            return view;
        }

        SceneObject PutWho(SceneObject view, out Label text)
        {
            if (Device.IsTablet) view = view.Put<Row>("Who", row => (row.Spacing, row.Align) = (16, Align.Left)).Object;
            var circle = view.Put<Shape>("Circle", shape => (shape.Corners, shape.Tint) = (Corners.Pill, Color.Hex("B9DDF4"))).Object;
            circle.Add<SizeHints>(hints =>
            {
                hints.Width = side;
                hints.MinWidth = side;
                hints.Height = side;
                hints.MinHeight = side;
            });
            text = view.PutLabel("Text", "", 20, 700);
            text.Object.Add<SizeHints>(hints => hints.FlexibleWidth = 1);
            return circle;
        }

        static Button PutAction(SceneObject view, string name, string term)
        {
            var button = view.PutTextButton(name, term);
            if (Device.IsTablet) return button;
            (button.Label().Size, button.Face!.Corners) = (18, 16);
            return button;
        }
    }
}
