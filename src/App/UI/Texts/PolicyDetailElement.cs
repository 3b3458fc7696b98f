using App.Utility;
using App.ZEKORootFacades;
using Engine.Controls;
using Engine.Layout;
using Engine.Maths;
using Engine.Objects;

namespace App.UI.Texts;

/// <summary>A text of many pages. It is shown in blocks, so that only those in sight have to be drawn; its links can be tapped.</summary>
public sealed class PolicyDetailElement : Component
{
    private const char ContentSeparator = '\n';

    /// <summary>A paragraph that is longer stays whole.</summary>
    [field: Designed] public int MaxCharacterLimit { get; set; } = 600;

    /// <summary>A column.</summary>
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

    /// <summary>In the given language, whatever the app speaks.</summary>
    public void SetContent(string localizationKey, string localeName) =>
        SetContent(LocalizationManagerFacade.GetLocaleTerms(localeName).GetValueOrDefault(localizationKey, ""));

    public void CleanUp()
    {
        foreach (var block in ContentHolder.Children) block.Destroy();
    }

    /// <summary>Cut before the last separator with which a block stays within the limit. Before a paragraph that is longer comes an empty one.</summary>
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

    /// <summary>Fills a view that scrolls and shows that it does: a page may end just where the view does.</summary>
    internal static PolicyDetailElement Put(ScrollView view, float textSize, Color ground)
    {
        ScrollHint.Put(view, ground);
        view.Content!.Get<Column>()!.Spacing = 1.25f * textSize; // an empty line
        return view.Object.Add<PolicyDetailElement>(policy => (policy.ContentHolder, policy.TextSize) = (view.Content, textSize));
    }
}
