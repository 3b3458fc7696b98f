using System.Numerics;
using App.Figures.Pictures;
using App.Utility;
using Engine.Input;
using Engine.Maths;
using Engine.Objects;
using Engine.Time;

namespace App.Settings.ChangeIcon;

/// <summary>
/// A strip of symbols that can be dragged. It always comes to rest with one symbol in the middle, which is the selected one.
/// </summary>
public sealed class NameSymbolSelector : Component, ITakesDrags, IGlides
{
    private const int None = -1;

    private int _targetIndex = None;
    private List<string> _buttonKeys = [];
    private bool _isActive, _isDragged;
    private Vector2 _lastPointerPosition, _onBeginPointerPosition, _onBeginTransformPosition;
    private float _velocity;
    private Action<string>? _onKeySet;

    [Designed] public UiRect _viewport = null!;
    [Designed] public SceneObject _contentContainer = null!;
    [Designed] public float _iconSpacing = 240;

    /// <summary>Speed of following the finger and of snapping, per second.</summary>
    [Designed] public float _snapSpeed = 10;

    /// <summary>By how much the symbol in the middle is enlarged.</summary>
    [Designed] public float growth = 0.45f;

    /// <summary>The colour of the symbol in the middle.</summary>
    public Color SelectedTint { get; set; } = ColorLibrary.White;

    private float Length => _iconSpacing * (_buttonKeys.Count - 1);
    private float TargetX => -Math.Clamp(_iconSpacing * _targetIndex, 0, Length);

    public void Activate(string currentKey, IReadOnlyList<KeyIconPair> symbols, Action<string> onKeySet)
    {
        if (_isActive) return;
        (_buttonKeys, _targetIndex, _velocity) = ([], None, 0);
        foreach (var symbol in symbols)
        {
            var button = Templates.Copy<NameSymbolButton>(_contentContainer);
            button.Object.Name = symbol.Key;
            button.Rect.Position2 = new(_iconSpacing * _buttonKeys.Count, 0);
            button.Init(OnNameSymbolClicked, symbol.Key, symbol.Icon);
            _buttonKeys.Add(symbol.Key);
        }
        _onKeySet = onKeySet;
        OnNameSymbolClicked(currentKey);
        Rect.SetAnchoredXPosition(TargetX);
        _isActive = true;
        Emphasize();
    }

    public void Deactivate()
    {
        if (!_isActive) return;
        _contentContainer.DeleteChildren();
        (_onKeySet, _isDragged, _isActive) = (null, false, false);
    }

    public void OnNameSymbolClicked(string key)
    {
        if (!_isDragged) SetTargetIndex(Math.Max(0, _buttonKeys.IndexOf(key)));
    }

    public void SetTargetIndex(int index)
    {
        if (index == _targetIndex) return;
        _targetIndex = index;
        _onKeySet?.Invoke(_buttonKeys[index]);
    }

    public void DragBegan(Pointer pointer)
    {
        if (!TryFind(pointer, out var at)) return;
        (_isDragged, _targetIndex, _velocity) = (true, None, 0);
        (_onBeginTransformPosition, _onBeginPointerPosition, _lastPointerPosition) = (Rect.Position2, at, at);
    }

    public void Dragged(Pointer pointer)
    {
        if (_isDragged && TryFind(pointer, out var at)) _lastPointerPosition = at;
    }

    public void DragEnded(Pointer pointer)
    {
        if (TryFind(pointer, out var at)) _lastPointerPosition = at;
        _isDragged = false;
    }

    float IGlides.GlideSpeed => _isActive && _targetIndex >= 0 ? MathF.Abs(TargetX - Rect.Position2.X) * _snapSpeed : 0;

    /// <summary>The finger holds the strip, which then comes to rest at the nearest symbol.</summary>
    void IGlides.StopGliding()
    {
        if (MathF.Abs(TargetX - Rect.Position2.X) > 1) (_targetIndex, _velocity) = (None, 0);
    }

    protected override void Late()
    {
        if (!_isActive || _buttonKeys.Count == 0) return;
        var (x, part) = (Rect.Position2.X, Math.Clamp(Clock.RealDelta * _snapSpeed, 0, 1));
        if (_isDragged)
        {
            var wished = _onBeginTransformPosition.X + _lastPointerPosition.X - _onBeginPointerPosition.X;
            _velocity += (wished - x - _velocity) * part;
            Move(x, wished);
            return;
        }
        if (_targetIndex < 0)
        {
            if (Pointers.Hold(Object)) return;
            // The position at which the strip would come to rest.
            var projected = -(_velocity * Clock.Delta * _iconSpacing + x) / _iconSpacing;
            SetTargetIndex(Math.Clamp((int)MathF.Round(projected), 0, _buttonKeys.Count - 1));
        }
        Move(x, x + (TargetX - x) * part);
    }

    protected override void Disabled() => _isDragged = false;

    private bool TryFind(Pointer pointer, out Vector2 at)
    {
        var local = _viewport.PointToLocal(new(pointer.Position, 0));
        at = new(local.X, local.Y);
        return float.IsFinite(local.X + local.Y);
    }

    private void Move(float from, float to)
    {
        // The remaining movement is invisible, so the strip stops and the screen need not be drawn again.
        if (MathF.Abs(to - from) < 0.01f) return;
        Rect.SetAnchoredXPosition(to);
        Emphasize();
    }

    /// <summary>Enlarges and tints each symbol according to its distance from the middle.</summary>
    public void Emphasize()
    {
        foreach (var child in _contentContainer.Children)
        {
            var near = 1 - Math.Min(1, MathF.Abs(child.Rect.Position2.X + Rect.Position2.X) / (_iconSpacing / 2));
            child.Get<NameSymbolButton>()!.Emphasize(1 + growth * near, Color.Blend(ColorLibrary.DarkBlue, SelectedTint, near));
        }
    }
}
