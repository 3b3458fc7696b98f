using App.Creations.SocialContent;
using App.UI.Texts;
using App.Utility;
using Engine.Controls;
using Engine.Devices;
using Engine.Layout;
using Engine.Objects;

namespace App.Settings.Account;

/// <summary>A user whom the current user has blocked, with a button to unblock them.</summary>
[Template]
public sealed class BlockedAccountListItem : Component
{
    [field: Designed] public UserInfoPanel UserInfoPanel { get; set; } = null!;
    [field: Designed] public Button UnblockButton { get; set; } = null!;

    public event Action<BlockedAccountListItem, User>? OnAccountUnblocked;

    public void Initialize(User user)
    {
        UserInfoPanel.SetUserInfo(user);
        UnblockButton.SetClick(() => OnAccountUnblocked?.Invoke(this, user));
    }

    private static BlockedAccountListItem Make()
    {
        var made = SceneObject.NewUi(nameof(BlockedAccountListItem));
        var (height, inset, side) = Device.IsTablet ? (88, 20, 56) : (68, 12, 44);
        made.Add<Shape>(shape => (shape.Corners, shape.Shadow) = (Device.IsTablet ? 24 : 16, 4));
        made.Add<SizeHints>(hints => (hints.Height, hints.MinHeight) = (height, height));
        var circle = made.Put<Shape>("Circle", shape =>
        {
            shape.Corners = Corners.Pill;
            shape.Tint = ColorLibrary.PaleBlue;
            shape.CatchesTouches = false;
        });
        circle.Rect.Pin(new(0, 0.5f), new(inset, 0), new(side));
        circle.Object.Add<Mask>();
        var avatar = circle.Object.Put<Picture>("Avatar", picture => (picture.KeepsAspect, picture.CatchesTouches) = (true, false));
        avatar.Rect.Fill();
        var unblock = made.PutTextButton("Unblock", "MOSK_UI/Unblock");
        unblock.Rect.Pin(new(1, 0.5f), new(-inset, 3), unblock.Rect.ExtraSize with { X = 200 });
        var name = made.PutLabel("UserName", "", Device.IsTablet ? 22 : 18, 700);
        (name.Wraps, name.EndsInDots, name.SmallestSize, name.Stand) = (false, true, 12, TextStand.Capitals);
        name.Rect.Fill(2 * inset + side, 0, 2 * inset + unblock.Rect.ExtraSize.X);
        return made.Add<BlockedAccountListItem>(item => (item.UserInfoPanel, item.UnblockButton) =
            (made.Add<UserInfoPanel>(panel => (panel.AvatarImage, panel.UsernameLabel) = (avatar, name)), unblock));
    }
}
