namespace App.Figures;

/// <summary>A tag that a figure has scanned. Only the portals have names; the others are numbers.</summary>
public enum TagId
{
    NOT_A_TAG = -1,
    SpecialPortalDash30 = 130,
    SpecialPortalSpeedRun = 147,
    SpecialPortalCannon = 151,
    StartPortalVarno = 175,
    StartPortalPelto = 184,
    StartPortalDuskhall = 266,
    StartPortalLirra = 333,
    SpecialPortalLirraFort = 334,
}
