/*
 * Fixes the strings that contexts in this namespace send: schema URIs, and the property keys used
 * in the data those schemas describe. ExperienceContext shows the pattern: its Schema property
 * returns a SCHEMA_ constant, and its E_ keys serve both to add a value and to validate it, so a
 * rule and its value meet under the same key. Nothing here runs or holds state; the compiler
 * copies each constant into the code that uses it.
 */
namespace Analytics.Contexts.ZEKO;

/// <summary>Schemas and keys of the maker's own contexts.</summary>
public static class Constants
{
    /// <summary>
    /// A schema URI reads vendor, name, format, version, and the collecting side looks the schema
    /// up by the whole string.
    /// </summary>
    public const string SCHEMA_EXPERIENCE = "iglu:orvant/experience/jsonschema/1-0-0";
    public const string E_ENVIRONMENT = "environment";
    public const string E_LANGUAGE = "language";
    public const string E_VERSION = "version";
    public const string SCHEMA_ACCOUNT = "iglu:orvant/account/jsonschema/1-0-0";
    public const string SCHEMA_UI_ELEMENT = "iglu:orvant/ui_element/jsonschema/1-0-0";
    public const string SCHEMA_HUB = "iglu:orvant/hub/jsonschema/1-0-0";
    public const string SCHEMA_AVATAR = "iglu:orvant/avatar/jsonschema/1-0-0";
    public const string SCHEMA_CONTENT = "iglu:orvant/content/jsonschema/1-0-0";
    public const string SCHEMA_MOBILE_APP_CONTEXT = "iglu:orvant/mobile_app_context/jsonschema/1-0-0";
    public const string SCHEMA_USER_CONTENT = "iglu:orvant/user_content/jsonschema/1-0-0";
    /// <summary>
    /// Vendor and version differ from the other schemas here, orvant.mobile and 1-0-1, so a shared
    /// prefix or suffix would not fit this one.
    /// </summary>
    public const string SCHEMA_MEDIA_PLAYER_ADDITIONS = "iglu:orvant.mobile/media_player_additions/jsonschema/1-0-1";
    public const string A_LOGGED_IN = "loggedIn";
    public const string A_ACCOUNT_TYPE = "accountType";
    public const string UE_TYPE = "type";
    public const string UE_LABEL = "label";
    public const string UE_STYLE = "style";
    public const string H_NAME = "name";
    public const string H_FWVERSION = "fwVersion";
    public const string H_HWVERSION = "hwVersion";
    public const string AV_AVATAR_TYPE = "avatarType";
    public const string AV_USER_CREATED = "userCreated";
    public const string AV_NAME = "name";
    public const string AV_SKIN_MATERIAL = "skinMaterial";
    public const string AV_SLOT = "slot";
    public const string AV_ID = "id";
    /// <summary>
    /// The key has a small s in the middle, unlike the constant's name; JSON keys are
    /// case-sensitive.
    /// </summary>
    public const string AV_SUB_SLOT_ID = "subslotId";
    public const string AV_ITEMS = "items";
    public const string C_CONTENT_ID = "contentId";
    public const string C_CONTENT_TYPE = "contentType";
    public const string C_CONTENT_THEME = "contentTheme";
    /// <summary>
    /// Written with an underscore, while the other keys of more than one word here are in camel
    /// case.
    /// </summary>
    public const string MAC_APP_VERSION = "app_version";
    public const string UC_HAS_DESCRIPTION = "hasDescription";
    public const string UC_ALLOW_FOR_REACTIONS = "allowForReactions";
    public const string UC_CONTENT_TYPE = "contentType";
    public const string UC_NUMBER_OF_MENTIONS = "numberOfMentions";
    public const string UC_TAGS = "tags";
    public const string UC_TYPE = "type";
    public const string UC_ID = "id";
    public const string MPA_SOURCE = "source";
    public const string MPA_TEXT_TRACKS = "textTracks";
    public const string MPA_LABEL = "label";
    public const string MPA_LANGUAGE = "language";
    public const string MPA_ENABLED = "enabled";
}
