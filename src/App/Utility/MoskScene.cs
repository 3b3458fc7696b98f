/*
 * Identifies the scenes that SceneUtility loads; count equals the number of real ones, 0 to 6.
 */
namespace App.Utility;

public enum MoskScene
{
    UNDEFINED = -1, SPLASH = 0, ENTRY = 1, UI = 2, COMMUNITY = 3, PLAYCENTER = 4, DEVICEUPDATE = 5,
    ZORV = 6, count = 7
}
