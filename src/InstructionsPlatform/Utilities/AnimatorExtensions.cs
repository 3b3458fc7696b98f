/*
 * Adds two helpers to StateAnimator: one sets a trigger and starts a coroutine to clear it, the
 * other tests whether a state has played through.
 */
using System.Collections;
using Engine.Motion;
using Engine.Time;

namespace InstructionsPlatform.Utilities;

public static class AnimatorExtensions
{
    /// <summary>Sets a trigger that is reset at the end of the frame.</summary>
    public static void PulseTrigger(this StateAnimator animator, string name)
    {
        animator.SetTrigger(name);
        animator.Run(Reset());

        IEnumerator Reset()
        {
            yield return Wait.EndOfFrame;
            animator.ResetTrigger(name);
        }
    }

    /// <summary>
    /// False while another state is current, even if that one has finished.
    /// </summary>
    public static bool IsCurrentAnimationStateAndFinished(this StateAnimator animator, string state) =>
        animator.State == state && animator.NormalisedTime >= 1;
}
