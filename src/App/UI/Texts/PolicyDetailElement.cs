using App.Utility.Texts;
using Engine.Controls;
using Engine.Layout;
using Engine.Maths;
using Engine.Objects;

namespace App.UI.Texts;

/// <summary>Shows a long text. It is split into blocks, so that only visible ones are drawn; its links can be tapped.</summary>
public sealed class PolicyDetailElement : Component
{
    private const char ContentSeparator = '\n';

    /// <summary>The maximum length of a block. A longer paragraph is not split.</summary>
    [field: Designed] public int MaxCharacterLimit { get; set; } = 600;

    /// <summary>The column of the blocks.</summary>
    [field: Designed] public SceneObject ContentHolder { get; set; } = null!;
    [field: Designed] public float TextSize { get; set; } = 18;

    public void SetContent(string text)
    {
        CleanUp();
        foreach (var block in BatchText(text, ContentSeparator, MaxCharacterLimit).Select(static block => block.Trim(ContentSeparator)))
        {
            if (block.Length == 0) continue;
            var label = ContentHolder.PutLabel("Block", "", TextSize);
            label.Markup = block;
            label.Object.Add<ClickableLinks>();
        }
    }

    /// <summary>Shows the text in the given language instead of the app's.</summary>
    public void SetContent(string localizationKey, string localeName) =>
        SetContent(LocalizationManagerFacade.GetLocaleTerms(localeName).GetValueOrDefault(localizationKey, ""));

    public void CleanUp()
    {
        foreach (var block in ContentHolder.Children) block.Destroy();
    }

    /// <summary>
    /// Cuts before the last separator with which a block stays within the limit. An empty block is returned before a paragraph that exceeds
    /// it.
    /// </summary>
    internal static IEnumerable<string> BatchText(string text, char separator, int limit)
    {
        var (start, previous) = (0, 0);
        for (var at = text.IndexOf(separator); at >= 0; at = text.IndexOf(separator, at + 1))
        {
            if (at - start > limit)
            {
                yield return text[start..previous];
                start = previous;
            }
            previous = at;
        }
        yield return text[start..];
    }

    /// <summary>Fills a scroll view, and adds a hint that it can be scrolled: the visible part may end exactly between two lines.</summary>
    internal static PolicyDetailElement Put(ScrollView view, float textSize, Color ground)
    {
        ScrollHint.Put(view, ground);
        view.Content!.Get<Column>()!.Spacing = 1.25f * textSize; // an empty line
        return view.Object.Add<PolicyDetailElement>(policy => (policy.ContentHolder, policy.TextSize) = (view.Content, textSize));
    }
}
