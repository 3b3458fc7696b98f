namespace App.UI.Navigation.Screens;

/// <summary>A menu or panel that can lie open over the page to which it belongs. Back closes it before it leads away.</summary>
public interface IOpenOverPage
{
    bool IsOpen { get; }

    void Close();
}
