/*
 * Checks the settings panel, the attention panel and the rules by which a theme is completed from
 * the default theme. The panel tests tap real switches and compare the diary, where saving, sounds
 * and messages appear in order. The theme tests collect the changes that FranchiseManager
 * announces, since both the number of changes and their content matter. The picture test puts its
 * files into the disk cache itself and needs no network.
 */
using Engine.Input;
using Engine.Maths;
using Engine.Pictures;
using InstructionsPlatform.Chrome.Attention;
using InstructionsPlatform.Chrome.Settings;
using InstructionsPlatform.Settings;
using InstructionsPlatform.Themes;
using ModelToolkit.Storage;

namespace InstructionsPlatform.Tests.Chrome;

public sealed class SettingsAndThemeTests : ChromeTest
{
    [Fact]
    public void A_switch_is_kept_heard_and_announced_and_the_owner_closes_the_panel()
    {
        // Stores nothing on disk. The defaults turn only the music off, so the first tap on the
        // effects switch turns them off too.
        var choices = new PlatformAppSettingsController(PersistenceFactory.CreateNoPersistence(), static () => new() { music = false });
        choices.SettingsSaved += kept => Diary.Add($"keep {kept.sfx} {kept.music}");
        var panel = Children.Create<ISettingsPanelControl, CreateSettingsPanelOptions>(new(new(), choices), new(), Canvas.Rect);
        var switches = Canvas.Object.FindBelow<SettingsPanelPresentation>()!.Switches;
        // The panel starts hidden and announces this when it is created.
        Assert.Equal("SettingsPanelHideEventArgument", Heard());
        panel.Show();
        Wait();
        Assert.Equal((true, "SettingsPanelShowEventArgument"), (panel.IsShowing(), Heard()));
        // The music switch stays inactive until SetFeaturePanelActive is called, so it cannot be
        // tapped yet.
        Assert.False(switches.Child("Music")!.Active);
        Hand.Tap(switches.Child("Sfx")!.Rect);
        // The choice is saved first, then the sound is heard, and the messages come last. A
        // listener can therefore already read the new value.
        Assert.Equal("keep False False toggleOffSoundClip effects False SettingsFeatureToggleEventArgument TrackingSettingsChangedEvent",
            Heard());

        panel.SetFeaturePanelActive(Feature.Music, true);
        Wait();
        Hand.Tap(switches.Child("Music")!.Rect);
        Assert.Equal("keep False True toggleOnSoundClip music True SettingsFeatureToggleEventArgument TrackingSettingsChangedEvent",
            Heard());
        Assert.Equal((false, true), (panel.IsFeatureOn(Feature.Sfx), panel.IsFeatureOn(Feature.Music)));

        for (var i = 0; i < 4; i++) Hand.Strike((int)Key.Tab); // the focus goes once around and back to the close button
        // The close button only asks with a message. The panel stays open until its owner hides
        // it.
        Hand.Strike((int)Key.Enter);
        Assert.Equal("HideSettingsPanelEventArgument buttonSound", Heard());
        Assert.True(panel.IsShowing());
        Hand.Strike((int)Key.Escape);
        // Escape asks once more, then the owner hides the panel. The last Escape must not be
        // heard, or a hidden panel would still take the key.
        panel.HideImmediate();
        Hand.Strike((int)Key.Escape);
        Assert.Equal("HideSettingsPanelEventArgument SettingsPanelHideEventArgument", Heard());
    }

    [Fact]
    public void Of_two_fades_only_the_last_calls_back()
    {
        var panel = Children.Create<IAttentionPanelControl>(new(), Canvas.Rect);
        panel.SetAttentionIcons(AttentionIcon.DontShootInEye | AttentionIcon.Click);
        panel.Show(() => Diary.Add("shown"));
        // No time passes between the two calls, so hiding replaces the fade that has just begun.
        // The callback of Show is dropped.
        panel.Hide(() => Diary.Add("hidden"));
        Wait();
        Assert.Equal(("hidden", true), (Heard(), panel.IsHidden()));
        var icons = Canvas.Object.FindBelow<AttentionPanelPresentation>()!.Icons.Object;
        // The panel also holds icons that were not asked for. They are merely inactive, so the
        // check filters by that.
        Assert.Equal(["DontShootInEye", "Click"], icons.Children.ToArray().Where(icon => icon.Active).Select(icon => icon.Name));
        Assert.False(Rates.GetAllHighRefreshRatePresentations().Any());
    }

    [Fact]
    public void A_theme_that_says_little_leaves_the_rest_to_the_default()
    {
        var manager = new FranchiseManager(new() { ThemeName = "Plain", PrimaryColor = Color.White, SliderHandleSizeMultiplier = 2 });
        var heard = new List<FranchiseData>();
        manager.FranchiseChanged += heard.Add;
        // The default is already in force, so this call must announce nothing. The Single below
        // would fail otherwise.
        manager.RevertToDefaultFranchise();
        manager.ApplyFranchiseData(FranchiseData.FromJson("""{ "PrimaryColor": "FF0000", "ThemeName": "", "SecondaryColor": "" }"""));
        var now = Assert.Single(heard);
        // The colour comes from the JSON text, where FF0000 is read as (1, 0, 0). The size 2 is
        // not mentioned there and is taken from the default.
        Assert.Equal((new Color(1, 0, 0), "Plain", 2), (now.PrimaryColor, now.ThemeName, now.SliderHandleSizeMultiplier));
        manager.RevertToDefaultFranchise();
        // The default itself must not have been changed by the theme applied in between, so its
        // white comes back.
        Assert.Equal(Color.White, heard[1].PrimaryColor);
    }

    [Fact]
    public void Each_hosted_picture_of_a_theme_is_shown_once_it_is_downloaded()
    {
        var theme = new FranchiseData
        {
            BackgroundTexture = At(1),
            ProgressBarTexture = At(2),
            SliderHandleTexture = At(3),
            CypBackgroundTexture = At(4),
            HoymBackgroundTexture = At(5),
        };
        // Nothing is in the cache yet, so these pictures are null instead of being waited for.
        Assert.Equal((null, null, null), (theme.LoadProgressBarTexture(), theme.LoadSliderHandleTexture(), theme.LoadCYPBackgroundImage()));
        Assert.NotNull(theme.LoadHoymBackgroundImage()); // the packaged one behind the model
        // Saves each picture under its address, as a finished download would. The widths 1 to 5
        // tell the pictures apart, so a mix-up of two of them is noticed.
        for (var width = 1; width <= 5; width++) DataDiskCache.Instance.SaveTexture(At(width).ImageUrl!, new Texture(width, 9).ToPng());
        var shown = new[] { theme.LoadBackgroundImage(), theme.LoadProgressBarTexture(), theme.LoadSliderHandleTexture(),
            theme.LoadCYPBackgroundImage(), theme.LoadHoymBackgroundImage() };
        Assert.Equal([1, 2, 3, 4, 5], shown.Select(static picture => picture!.Texture!.Width));
        // "RepeatU" repeats the picture sideways only, so the vertical direction must be clamped.
        Assert.Equal((Wrap.Repeat, Wrap.Clamp), (shown[3]!.Texture!.WrapX, shown[3]!.Texture!.WrapY));

        static HostedTexture At(int width) => new() { ImageUrl = $"https://pictures.example/{width}.png", WrapMode = "RepeatU" };
    }

    [Fact]
    public void Steps_of_one_theme_change_the_colours_once_and_keep_the_background_of_its_name()
    {
        var manager = new FranchiseManager(new() { ThemeName = "Plain", BackgroundTextureName = "Sky", EopBackgroundColor = Color.White });
        var heard = new List<FranchiseData>();
        manager.FranchiseChanged += heard.Add;
        // Night has a name but no background, dots has a colour but no name. They show the two
        // ways in which the default fills gaps.
        var (night, dots) = (new FranchiseData { ThemeName = "Night" }, new FranchiseData { PrimaryColor = Color.Black });
        // Applying the same theme twice must announce it only once, so four calls give two
        // changes.
        foreach (var theme in (FranchiseData[])[night, night, dots, dots]) manager.ApplyFranchiseData(theme);
        // The default's background belongs to its name. Night keeps an empty background name
        // instead of taking "Sky", while dots has no name and takes both "Plain" and "Sky".
        Assert.Equal([("Night", null), ("Plain", "Sky")], heard.Select(static one => (one.ThemeName, one.BackgroundTextureName)));
        // Other gaps are filled whatever the name is: both themes get the default's white here.
        Assert.All(heard, static one => Assert.Equal(Color.White, one.EopBackgroundColor));
    }
}
