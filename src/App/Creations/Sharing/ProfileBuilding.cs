using App.Utility;
using Engine.Content;
using Engine.Controls;
using Engine.Layout;
using Engine.Maths;
using Engine.Objects;
using Engine.Pictures;

namespace App.Creations.Sharing;

public static class ProfileBuilding
{
    /// <summary>The user's round avatar in a white ring, or a grey symbol if no user is signed in.</summary>
    public static AvatarView PutAvatar(this SceneObject parent, string name, float size) => Lifecycle.Build(() =>
    {
        var view = new SceneObject(name, parent);
        view.Rect.ExtraSize = new(size);
        view.Add<SizeHints>(hints => (hints.MinWidth, hints.Width, hints.Height) = (size, size, size)); // whatever stands beside it
        var loggedOut = Circle("Logged out", ColorLibrary.Silver);
        loggedOut.Object.Put<Picture>("People", picture =>
        {
            picture.Sprite = Packaged.Load<Sprite>("icons/people");
            picture.Tint = ColorLibrary.Grey;
        })
            .Rect.Fill(size / 4, size / 4, size / 4, size / 4);
        var loggedIn = Circle("Logged in", ColorLibrary.PaleBlue);
        var hole = loggedIn.Object.Put<Shape>("Hole", shape => (shape.Corners, shape.Tint) = (Corners.Pill, loggedIn.Tint));
        hole.Rect.Fill();
        hole.Object.Add<Mask>();
        var image = hole.Object.Put<Picture>("Avatar", picture => picture.KeepsAspect = true);
        image.Rect.Fill();
        (loggedIn.Object.Active, loggedOut.Object.Active) = (false, false);
        return view.Add<AvatarView>(avatar =>
        {
            avatar.LoggedInView = loggedIn.Object;
            avatar.LoggedOutView = loggedOut.Object;
            avatar.AvatarImage = image;
        });

        Shape Circle(string name, Color ground)
        {
            var circle = view.Put<Shape>(name, shape => (shape.Corners, shape.Tint, shape.Ring) = (Corners.Pill, ground, 4));
            circle.Rect.Fill();
            return circle;
        }
    });
}
