namespace Engine.Time;

/// <summary>The steps of a frame, in this order.</summary>
public enum Phase
{
    Input,
    EachFrame,
    Routines,
    Motion,
    Late,
    Layout,
    BeforeDraw,
    Draw,
    EndOfFrame,
    Cleanup,
}
