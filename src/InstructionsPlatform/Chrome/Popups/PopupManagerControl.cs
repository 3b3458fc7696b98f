/*
 * Keeps the requested pop-ups in a queue ordered by priority and has the presentation show the
 * first one. ShowPopup inserts a request and calls ShowNext, which shows the head, replaces a less
 * urgent pop-up or hides the veil when the queue is empty. Answers arrive in Press, from the
 * presentation or from PrimaryAction and SecondaryAction, and Close then runs the callbacks,
 * removes the request and calls ShowNext again. Callbacks can call back into this class at any of
 * these points, which is why shown, closing and isOver are checked throughout.
 */
using Engine.Content;
using Engine.Time;
using Foundation.Logging;
using InstructionsPlatform.Agents;
using InstructionsPlatform.Services;
using static InstructionsPlatform.Chrome.Popups.PopupArguments;

namespace InstructionsPlatform.Chrome.Popups;

public sealed class PopupManagerControl : Control<PopupManagerPresentation, Abstraction>, IPopupManagerControl
{
    private const string DebugName = "DebugPopup";
    private const int LongestTitle = 199;

    /// <summary>
    /// Highest priority first, and in order of arrival within one priority. The pop-up on the
    /// screen stays in here until it is closed, so one that is replaced comes back later.
    /// </summary>
    private readonly List<Request> queue = [];
    private readonly IAudioManager audioManager;
    private readonly CreatePopupManagerOptions options;

    /// <summary>The pop-up that can be answered; null while one is being replaced by a more urgent one.</summary>
    private Request? shown;

    /// <summary>The pop-up whose close callbacks are running. It is still in the queue but ignored.</summary>
    private Request? closing;
    /// <summary>
    /// clearsQueue mirrors the switch on the shown pop-up; isOver is set on disposal and stops
    /// further pop-ups.
    /// </summary>
    private bool clearsQueue, isOver;

    public PopupManagerControl(PopupManagerPresentation presentation, Abstraction abstraction, IMediator parent, IAudioManager audioManager,
        CreatePopupManagerOptions options)
        : base(presentation, abstraction, parent)
    {
        (this.audioManager, this.options) = (audioManager, options);
        presentation.Answered += Press;
        presentation.ClearQueueToggled += value => clearsQueue = value;
    }

    public event Action? OnPopupShown;
    public event Action? OnPopupClosed;

    public void ShowPopup(PopupArguments arguments)
    {
        if (isOver || Packaged.Load<PopupData>(PopupData.Folder + arguments.PopupName) is not { } data)
        {
            // The callback is called even so, because the caller may wait for an answer.
            if (!isOver) ZEKOLogger.LogError(ZORVPlatformLogCategories.Generic, $"There is no pop-up of the name {arguments.PopupName}.");
            TellClosed(arguments, ButtonType.Close);
            return;
        }
        GetSortingManager()?.MoveToFront(Presentation);
        OnPopupShown?.Invoke();
        // Developer messages share one name and are exempt, so several can wait. The request being
        // closed does not count either, so its callbacks can ask for the same pop-up again.
        if (arguments.PopupName != DebugName
            && queue.Exists(waiting => waiting != closing && waiting.Arguments.PopupName == arguments.PopupName)) return;

        // Works on a copy, so the texts of this request do not end up in the loaded data.
        data = data with
        {
            BackgroundColorStyle = data.BackgroundColorStyle ?? options.DefaultBackgroundColorStyle,
            CustomTexts = arguments.CustomPopupData ?? data.CustomTexts,
        };
        // Goes before the first request of lower priority, behind those of equal priority. With
        // 10, 5, 5, 0 waiting, a new 5 gets index 3; with none lower it goes to the end.
        var at = queue.FindIndex(waiting => waiting != closing && waiting.Data.Priority < data.Priority);
        queue.Insert(at < 0 ? queue.Count : at, new(arguments, data));
        ShowNext();
    }

    public void ShowDebugPopup(string message)
    {
        var lines = message.Split(Environment.NewLine);
        // A message of one line, or with a first line above 199 characters, goes into the
        // description as a whole and the title is left out.
        var hasTitle = lines.Length > 1 && lines[0].Length <= LongestTitle;
        ShowPopup(new()
        {
            PopupName = DebugName,
            CustomPopupData = new()
            {
                Title = hasTitle ? lines[0] : "", PrimaryText = "OK",
                Description = hasTitle ? string.Join(Environment.NewLine, lines[1..^1]) : message,
            },
        });
    }

    public bool HasActivePopup() => queue.Count > 0;

    /// <summary>
    /// Without a custom description this returns the text's key as it is, not the translated text.
    /// </summary>
    public string GetActivePopupDescription() => queue is not [var head, ..] ? ""
        : head.Data.CustomTexts.Description is { Length: > 0 } custom ? custom : head.Data.Terms.Description;

    public void PrimaryAction() => Press(ButtonType.Primary);
    public void SecondaryAction() => Press(ButtonType.Secondary);

    public void ClosePopup()
    {
        if (shown is { } popup) Close(ButtonType.Close, popup);
    }

    protected override void OnDispose()
    {
        // Set before the callbacks run: a pop-up they request is then answered with Close at once
        // instead of joining the queue. A request already in closing is skipped, as its callbacks
        // are running.
        isOver = true;
        Clear(queue.FindAll(waiting => waiting != closing));
    }

    private void Press(ButtonType button)
    {
        // Nothing can be answered while one pop-up fades out for another or while close callbacks
        // run.
        if (shown is not { } pressed) return;
        var (asked, data) = (pressed.Arguments, pressed.Data);
        var (sound, action, closes) = button switch
        {
            ButtonType.Primary => (data.PrimaryButtonClick, asked.OnPrimaryButtonClicked, asked.CloseOnPrimaryButtonClicked),
            ButtonType.Secondary => (data.SecondaryButtonClick, asked.OnSecondaryButtonClicked, asked.CloseOnSecondaryButtonClicked),
            _ => (data.CloseButtonClick, asked.OnCloseButtonClicked, asked.CloseOnCloseButtonClicked),
        };
        audioManager.PlaySfx(sound);
        if (action is not null) Guard.Run(action, this);
        // The action may have closed the pop-up itself, or requested a more urgent one.
        if (closes && queue.Contains(pressed) && pressed != closing) Close(button, pressed);
    }

    private void Close(ButtonType button, Request request)
    {
        if (closing is not null) return;
        // While this is set, ShowNext does nothing, so pop-ups requested by the callbacks just
        // queue up until the callbacks are done.
        closing = request;
        // The request may have lost its place on the screen if its button's action asked for a
        // more urgent pop-up; the presentation is then left to finish that change.
        if (shown == request)
        {
            shown = null;
            Presentation.CloseCurrentPopup();
        }
        TellClosed(request.Arguments, button);
        closing = null;
        if (isOver) return;
        // An ExitApp request keeps its place in the queue, so ShowNext opens it again.
        if (!request.Arguments.ExitApp)
        {
            queue.Remove(request);
            if (clearsQueue) Clear(queue.FindAll(static waiting => waiting.Arguments.PopupName == DebugName));
        }
        ShowNext();
    }

    /// <summary>Shows the most urgent pop-up. One that is on the screen is hidden first.</summary>
    private void ShowNext()
    {
        // When a pop-up is leaving, the end of its fade calls this method again.
        if (isOver || closing is not null || Presentation.IsLeaving) return;
        if (queue is not [var head, ..]) Presentation.Hide(() => OnPopupClosed?.Invoke());
        else if (shown is null)
        {
            shown = head;
            // Also resets the choice made on the pop-up before, if this one has no switch.
            clearsQueue = head.Data.ClearQueueToggle;
            Presentation.Show();
            Presentation.ShowPopup(head.Data);
        }
        else if (shown != head)
        {
            // Cleared before the fade, so that presses during it have no effect.
            shown = null;
            Presentation.HideCurrentPopup(ShowNext);
        }
    }

    private void Clear(List<Request> requests)
    {
        // Removes the requests before the first callback runs, so callbacks find a queue without
        // them. The list passed in must not be the queue itself, which changes during the loop.
        foreach (var request in requests) queue.Remove(request);
        foreach (var request in requests) TellClosed(request.Arguments, ButtonType.Close);
    }

    private void TellClosed(PopupArguments arguments, ButtonType button)
    {
        if (arguments.OnCloseWithButtonType is { } withButton) Guard.Run(withButton, button, this);
        if (arguments.OnClose is { } onClose) Guard.Run(onClose, this);
    }

    /// <summary>
    /// A class and not a record, so requests are compared by reference and two with equal contents
    /// stay distinct in the queue.
    /// </summary>
    private sealed class Request(PopupArguments arguments, PopupData data)
    {
        public PopupArguments Arguments => arguments;
        public PopupData Data => data;
    }
}
