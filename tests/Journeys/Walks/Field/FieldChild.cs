using App;
using Engine.Controls;
using Engine.Devices;
using Engine.Objects;

namespace Journeys.Walks.Field;

/// <summary>
/// Does whatever the app offers away from the figures. Afterwards Back must lead home, and from there each part of the app be whole.
/// </summary>
internal sealed class FieldChild(FieldWalk walk) : WalkChild(walk)
{
    private static readonly string[] sets =
        ["81101", "81102", "81103", "81201", "81202", "81301", "81302", "81303", "80065", "80103", "81601"];

    private static readonly string[] children = ["Mika", "Noor"];

    private static readonly string[] languages = ["en-GB", "de-DE", "fr-FR", "ja-JP"];

    private static readonly string[] links =
        ["1/99999/build", "371/81301/update", "1/81301", "", "1/80065/build/12", "x/y/z", "371/8110/update"];

    /// <summary>What belongs to figures and to the building instructions, which are worlds of their own.</summary>
    private static readonly string[] avoided = ["/build", "ConnectionPrompt", "TovanBar", "/Exercises/", "Seat1", "Seat2", "HelpButton"];

    /// <summary>What children have in mind; they are often interrupted.</summary>
    private static readonly string[][] errands =
    [
        ["tap Card/Community", "tap ShowMyCreations", "tap AddNewCreation/Face", "tap Capture", "tap ShareToggle", "tap SaveCreation/Save"],
        ["tap Card/Community", "tap WeeklyChallenge", "tap AddNewCreation/Face", "tap Capture", "tap EditTitle", "type My 0123456",
            "tap ShareToggle", "tap SaveCreation/Save"],
        ["tap Card/Community", "tap ShowMyCreations", "tap OwnCreationTemplate(Clone)/Face", "wait 25", "tap Ellipsis"],
        ["tap Card/Community", "tap ShowMyCreations", "tap OwnCreationTemplate(Clone)/Face", "tap Share"],
        ["tap Card/Community", "tap SmallPostTemplate(Clone)/Face", "tap Card/Keep", "tap Card/Like", "tap Ellipsis"],
        ["tap Card/Community", "tap Posts/More", "drag left", "tap PostTemplate(Clone)/Face#3", "tap Card/Keep", "back", "back",
            "tap Posts/Favorites"],
        ["tap Card/Home", "tap Catalogue", "tap SkuSearchFieldTemplate(Clone)/Input", "type 812", "tap CatalogCardTemplate(Clone)",
            "tap Add"],
        ["tap Card/Home", "tap SkuConstructionSiteTemplate(Clone)", "drag up", "tap CatalogCardTemplate(Clone)#4", "tap Add"],
        ["tap Card/Community", "tap ShowMyCreations", "tap OwnCreationTemplate(Clone)/Face", "tap Ellipsis", "wait 1",
            "tap EllipsisMenuItem(Clone)", "tap DeleteConfirm"],
        ["gear", "tap PeltoAndSettings/ForGrownUps", "grown-up"],
        ["gear", "tap PeltoAndSettings/ForGrownUps", "grown-up", "tap BlockedAccounts"],
        ["gear", "tap PeltoAndSettings/ForGrownUps", "grown-up", "tap AccountCard/Account"],
        ["gear", "tap PeltoAndSettings/ForGrownUps", "grown-up", "tap ExperienceToggle"],
        ["gear", "tap PeltoAndSettings/ForGrownUps", "grown-up", "tap Reset"],
        ["gear", "tap PeltoAndSettings/Language"],
        ["gear", "tap LogOut"],
        ["gear", "tap LogIn"],
        ["gear", "tap PeltoAndSettings/ForGrownUps", "grown-up", "tap BlockedAccounts", "tap Unblock"],
        ["tap Card/Home", "tap Catalogue", "tap SkuSearchFieldTemplate(Clone)/Input", "type 8160", "tap CatalogCardTemplate(Clone)",
            "tap Add", "wait 12", "tap 81601"],
        ["tap Card/Home", "tap Content/Grass/81201", "tap Manage", "tap Set/Action", "tap Remove"],
        ["tap Card/Play", "drag left"],
    ];

    private readonly Queue<string> plan = [];
    private int waysBack;

    private static List<string> Names => Pressable.All().ConvertAll(static button => button.Name);

    public static IEnumerable<string> MakeSetting(Random random)
    {
        yield return random.Next(2) == 0 ? "tablet" : "phone";
        foreach (var child in children)
            if (random.Next(3) > 0) yield return "allow " + child;
        for (var count = random.Next(4); count > 0; count--) yield return $"{(random.Next(3) == 0 ? "built" : "own")} {Any(random, sets)}";
        if (random.Next(3) > 0) yield return "signed-in " + Any(random, children);
        if (random.Next(12) == 0) yield return "start " + Walk.LinkStart + Link(random);
    }

    public override string Choose(Random random)
    {
        // An errand begins on a page with the bar.
        waysBack = Names.Exists(static name => name.Contains("NavigationBar", StringComparison.Ordinal)) ? 0 : waysBack - 1;
        if (waysBack > 0) return "back";
        if (random.Next(9) > 0 && plan.TryDequeue(out var planned)) return planned;
        if (plan.Count == 0 && random.Next(8) == 0)
        {
            waysBack = 6;
            foreach (var step in Any(random, errands)) plan.Enqueue(step);
        }
        switch (random.Next(104))
        {
            case < 62:
                var buttons = Names.FindAll(static name => !avoided.Any(part => name.Contains(part, StringComparison.Ordinal)));
                // The bar leads away from the page, so that its other buttons would seldom be tapped.
                var inside = buttons.FindAll(static name => !name.Contains("NavigationBar", StringComparison.Ordinal)
                    && !name.EndsWith("/Back", StringComparison.Ordinal));
                return TapAny(random, inside.Count > 0 && random.Next(4) > 0 ? inside : buttons);
            case < 67: return "back";
            case < 70: return "link " + Link(random);
            case < 71: return "open " + Any(random, ["81201", "81302", "81303"]);
            case < 79: return WaitAWhile(random);
            case < 84: return "drag " + Any(random, ["left", "left", "right", "up", "down"]);
            case < 87: return "type " + Any(random, [.. sets, "mill", "zzz", "My photo", "0123456789"]);
            case < 88: return $"network {(Device.HasNetwork ? "off" : "on")}";
            case < 89: return $"services {Any(random, ["on", "on", "off", "mute"])}";
            case < 90: return "leave";
            case < 92: return "return";
            case < 95: return "grown-up";
            case < 96: return "camera " + Any(random, [.. sets, "toys", "toys", "other"]);
            case < 97: return "browser " + Any(random, [.. children, .. children, "away", "stop", "delete"]);
            case < 98: return $"{Any(random, ["allow", "allow", "forbid"])} {Any(random, children)}";
            case < 99: return $"earn {random.Next(1, 20)}";
            case < 100: return $"weeks {random.Next(1, 6)}";
            case < 102: return "language " + Any(random, languages);
            case < 103: return "in " + Any(random, children);
            default: return "kill";
        }
    }

    /// <summary>Makes everything well again, goes home, and looks at each part of the app.</summary>
    public override void DoTheObvious()
    {
        foreach (var step in (string[])["return", "network on", "services on", "browser Mika"]) walk.Take(step);
        walk.Truth.CheckPhotos();
        if (!GoBack()) return;
        walk.Wait(45); // until the network's return is noticed, and the field has shown what is new
        Visit("MainNavigationBar/Card/Community", UiScreenType.Community);
        foreach (var (button, screen) in ((string, UiScreenType)[])[("Posts/Favorites", UiScreenType.FavoritedUserCreationContent),
            ("OwnCreations/ShowMyCreations", UiScreenType.LocalUserCreationOverview)])
        {
            if (!Visit(button, screen)) continue;
            walk.Take("back");
            walk.Until(static () => Screen == UiScreenType.Community && !Journey.IsChangingScreen, 10);
        }
        Visit("MainNavigationBar/Card/Play", UiScreenType.PlayCenter);
        Visit("MainNavigationBar/Card/Home", UiScreenType.FieldUi);
        walk.Truth.CheckPhotos();
        walk.Truth.CheckReports();
    }

    private static string Link(Random random) => random.Next(4) switch
    {
        0 => Any(random, links),
        1 => $"371/8110{random.Next(1, 4)}/update",
        _ => $"1/{Any(random, sets)}/build",
    };

    private bool Visit(string button, UiScreenType screen)
    {
        walk.Note($"[{button}]");
        for (var tries = 0; tries < 3; tries++) // a tap soon after a change may count as one on the page before
        {
            walk.Tap(button);
            if (!walk.Until(() => Screen == screen && !Journey.IsChangingScreen, 5)) continue;
            walk.Wait(35);
            return true;
        }
        walk.Truth.Find($"Not reached: {screen}, but {Screen}", string.Join(", ", Names));
        return false;
    }

    /// <summary>Only with the key for Back, as long as that is possible.</summary>
    private bool GoBack()
    {
        List<UiScreenType> way = [Screen];
        for (var tries = 0; tries < 25; tries++)
        {
            if (IsHome) return true;
            // The first ones are no pages to go back from, and a photo that is not saved raises a question.
            if (Screen is UiScreenType.Intro or UiScreenType.PlayCenter or UiScreenType.Community or UiScreenType.SaveCreation
                || Dialog.IsOpen || Scenes.FindObject("AgeGate") is { ActiveInScene: true })
                return GoHome();
            walk.Take("back");
            walk.Wait(3);
            if (way[^1] != Screen) way.Add(Screen);
        }
        walk.Truth.Find($"Back does not lead home, but to {Screen}", string.Join(" → ", way));
        return GoHome();
    }
}
