/*
 * Fixes the schema URIs and property keys for events such as account flow, sharing, hub,
 * achievement and avatar actions. It has no logic or state; a key's prefix shows its group, and
 * the same text may occur in several. Code in this namespace that writes plain Constants gets this
 * class before one of an outer namespace, whose members then need a qualified name.
 */
namespace Analytics.Events.ZEKO;

/// <summary>Schemas and keys of the maker's own events.</summary>
public static class Constants
{
    public const string SCHEMA_ACCOUNT_FLOW_ENTRY = "iglu:orvant/account_flow_entry/jsonschema/1-0-0";
    public const string SCHEMA_CONTENT_SHARE = "iglu:orvant/content_share/jsonschema/1-0-0";
    /// <summary>
    /// The schema's name is user_content_save, longer than the constant suggests.
    /// </summary>
    public const string SCHEMA_CONTENT_SAVE = "iglu:orvant/user_content_save/jsonschema/1-0-0";
    public const string SCHEMA_HUB_CONNECTION = "iglu:orvant/hub_connection/jsonschema/1-0-0";
    public const string AFE_ADULT_EXPERIENCE = "adultExperience";
    public const string AFE_FLOW = "flow";
    public const string AFE_SIGN_UP_FLOW = "signUpFlow";
    /// <summary>
    /// Same text as HU_STATUS, but a separate constant for another group, so changing one leaves
    /// the other alone.
    /// </summary>
    public const string HC_STATUS = "status";
    public const string SCHEMA_AB_TEST = "iglu:orvant/ab_test/jsonschema/1-0-0";
    public const string SCHEMA_ACHIEVEMENT_OBTAINED = "iglu:orvant/achievement_obtained/jsonschema/1-0-0";
    public const string SCHEMA_UI_ELEMENT_EVENT = "iglu:orvant/ui_element_event/jsonschema/1-0-0";
    public const string SCHEMA_HUB_UPDATE = "iglu:orvant/hub_update/jsonschema/1-0-0";
    public const string SCHEMA_ADD_COMMENT = "iglu:orvant/add_comment/jsonschema/1-0-0";
    public const string SCHEMA_ADD_REACTION = "iglu:orvant/add_reaction/jsonschema/1-0-0";
    /// <summary>
    /// At version 1-0-1, while the other schemas in this class are at 1-0-0.
    /// </summary>
    public const string SCHEMA_DOWNLOAD = "iglu:orvant/download/jsonschema/1-0-1";
    public const string SCHEMA_GAME = "iglu:orvant/game/jsonschema/1-0-0";
    public const string SCHEMA_AVATAR_INTERACTION = "iglu:orvant/avatar_interaction/jsonschema/1-0-0";
    public const string SCHEMA_AVATAR_WARDROBE_SELECT_ITEM = "iglu:orvant/avatar_wardrobe_select_item/jsonschema/1-0-0";
    public const string SCHEMA_AVATAR_WARDROBE_SHOW_ITEM_GROUP = "iglu:orvant/avatar_wardrobe_show_item_group/jsonschema/1-0-0";
    public const string SCHEMA_ADD_FAVORITE = "iglu:orvant/add_favorite/jsonschema/1-0-0";
    public const string ABT_SEGMENT = "segment";
    public const string ABT_TYPE = "type";
    public const string ABT_NAME = "name";
    public const string ABT_VARIANT = "variant";
    /// <summary>
    /// The AO_ keys of more than one word use underscores, the other groups camel case. Bringing
    /// them into line would change the property names that are sent.
    /// </summary>
    public const string AO_ACHIEVEMENT_ID = "achievement_id";
    public const string AO_ACHIEVEMENT_GROUP_ID = "achievement_group_id";
    public const string AO_COMPLETION_TIME = "completion_time";
    public const string AO_SCORE = "score";
    public const string AO_REWARD = "reward";
    public const string AO_ACHIEVEMENTS_OBTAINED = "achievements_obtained";
    public const string AO_ACHIEVEMENTS_AVAILABLE = "achievements_available";
    public const string AC_COMMENT_TYPE = "commentType";
    public const string AR_REACTION_TYPE = "reactionType";
    public const string UEE_EVENT = "event";
    public const string HU_TYPE = "type";
    public const string HU_STATUS = "status";
    public const string D_FILE_FORMAT = "fileFormat";
    public const string D_FILE_NAME = "fileName";
    public const string G_GAME_STATE = "gameState";
    public const string AI_ACTION = "action";
    public const string AWSI_ITEMID = "itemId";
    public const string AWSI_ITEMGROUP = "itemGroup";
    /// <summary>
    /// Equal in text to AWSI_ITEMGROUP; the prefixes differ by one letter, so a mix-up would show
    /// neither in the compiler nor in the data.
    /// </summary>
    public const string AWSIG_ITEMGROUP = "itemGroup";
}
