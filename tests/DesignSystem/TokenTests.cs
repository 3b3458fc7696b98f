using DesignSystem.Resources;
using DesignSystem.Tokens;
using Engine;
using Engine.Devices;
using Engine.Maths;
using static DesignSystem.Tokens.Typography;

namespace DesignSystem.Tests;

public sealed class TokenTests
{
    [Theory]
    [InlineData(TextType.Body, TextSize.xxs, "Body SM")]
    [InlineData(TextType.Body, TextSize.xxl, "Body LG")]
    [InlineData(TextType.Label, TextSize.xxxl, "Label XL")]
    [InlineData(TextType.Header, TextSize.xxxl, "Heading 3XL")]
    [InlineData((TextType)5, TextSize.md, "Body MD")]
    public void A_text_size_that_a_type_lacks_becomes_the_nearest(TextType type, TextSize size, string style) =>
        Assert.Equal(style, GetTextStyle(type, size).ReadableName);

    [Fact]
    public void Margins_follow_the_device_and_how_it_is_held()
    {
        using var run = EngineRun.StartByHand();
        Assert.Equal(Margin.TabletPortrait, Margin.GetDisplayMargins(Orientation.Portrait));
        Device.Choose(DeviceModel.Phone);
        Assert.Equal(Margin.PhonePortrait, Margin.GetDisplayMargins(Orientation.Portrait));
        Assert.Equal(Margin.PhoneLandscape, Margin.GetDisplayMargins(Orientation.PortraitUpsideDown));
    }

    [Fact]
    public void Raised_buttons_keep_their_colour_when_pressed_except_on_white()
    {
        Assert.Equal(Colors.Yellow200, Pressed(Types.Appearance.Elevated, Types.ColorStyle.Primary));
        Assert.Equal(Colors.Yellow400, Pressed(Types.Appearance.Filled, Types.ColorStyle.Primary));
        Assert.Equal(Colors.Gray100, Pressed(Types.Appearance.Elevated, Types.ColorStyle.SecondaryOnWhite));

        static Color Pressed(Types.Appearance appearance, Types.ColorStyle style) =>
            Button.GetColorConfiguration(appearance, style).Pressed.Background;
    }

    [Fact]
    public void A_button_without_a_colour_for_its_fill_takes_its_own_with_less_hue()
    {
        var fill = Button.GetColorConfiguration(Types.Appearance.Filled, Types.ColorStyle.Negative).Enabled.BackgroundProgress;
        Assert.True(Near.Equal(fill, new(0x9B / 255f, 0x9B / 255f * 0.4f, 0x9B / 255f * 0.4f)), $"{fill}");
        Assert.Equal(Color.White, Button.GetColorConfiguration(Types.Appearance.Filled,
            Types.ColorStyle.Secondary).Enabled.BackgroundProgress);
        Assert.Equal(Colors.Yellow500,
            Button.GetColorConfiguration(Types.Appearance.Filled, Types.ColorStyle.Primary).Enabled.BackgroundProgress);
    }

    [Fact]
    public void Every_style_has_colours_and_every_icon_a_picture()
    {
        using var run = EngineRun.StartByHand();
        foreach (var style in Enum.GetValues<Types.ColorStyle>())
            if (style != Types.ColorStyle.VandrelPrimary) Background.GetColorConfiguration(style);
        foreach (var icon in Enum.GetValues<Types.Icon>())
            Assert.Equal(icon != Types.Icon.None, TessaroResources.Instance.GetIcon(icon) is not null);
        foreach (var knob in Enum.GetValues<Types.Knob>())
            Assert.Equal(knob != Types.Knob.None, TessaroResources.Instance.GetKnob(knob) is not null);
    }

    [Theory]
    [InlineData(0, 100, 50)]
    [InlineData(90, 50, 100)]
    [InlineData(180, 100, 50)]
    [InlineData(45, 106.066f, 106.066f)]
    public void A_turned_picture_takes_the_box_around_it(float degrees, float width, float height)
    {
        var size = SpriteData.GetRotatedSpriteSize(new(100, 50), degrees);
        Assert.Equal(width, size.X, 2);
        Assert.Equal(height, size.Y, 2);
    }
}
