using App.AccountService;
using Engine;
using Engine.Controls;
using Engine.Objects;
using Engine.Time;

namespace App.Creations.SocialContent;

/// <summary>Shows the picture and the name of a user.</summary>
public sealed class UserInfoPanel : Component
{
    private IImageService imageService = null!;
    private string? shown;

    [field: Designed] public Picture AvatarImage { get; set; } = null!;
    [field: Designed] public Label UsernameLabel { get; set; } = null!;

    public void InjectDependencies(IImageService imageService) => this.imageService = imageService;

    public void SetUserInfo(User user)
    {
        SetAvatarImage(user.UserAvatar).Unawaited();
        SetUserName(user.UserName);
    }

    public async Task SetAvatarImage(InspirationAvatar avatar)
    {
        if (avatar.UserId is not { Length: > 0 } id) return;
        shown = id;
        var sprite = await imageService.FetchAvatar(id);
        if (this.Exists() && shown == id) AvatarImage.Sprite = sprite; // the panel may show another user by now
    }

    public void SetUserName(string name)
    {
        if (name.Length > 0) UsernameLabel.Text = name;
    }
}
