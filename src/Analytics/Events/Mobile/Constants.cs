/*
 * Fixes the schema URIs and property keys for screen views, installs, deep links and message
 * notifications. It has no logic or state, and a key's prefix ties it to its group. Key texts are
 * unique within a prefix but not across the class: SV_TYPE and MNA_TYPE are both "type", DLR_URL
 * and MNA_URL both "url".
 */
namespace Analytics.Events.Mobile;

/// <summary>Schemas and keys of the protocol's events for mobile apps.</summary>
public static class Constants
{
    public const string SCHEMA_SCREEN_VIEW = "iglu:com.snowplowanalytics.mobile/screen_view/jsonschema/1-0-0";
    public const string SV_NAME = "name";
    public const string SV_TYPE = "type";
    public const string SV_ID = "id";
    /// <summary>
    /// The three previous keys mirror name, id and type, so a change to one of those sets usually
    /// concerns the other.
    /// </summary>
    public const string SV_PREVIOUS_NAME = "previousName";
    public const string SV_PREVIOUS_ID = "previousId";
    public const string SV_PREVIOUS_TYPE = "previousType";
    public const string SV_TRANSITION_TYPE = "transitionType";
    /// <summary>
    /// Has no keys of its own in this class.
    /// </summary>
    public const string SCHEMA_APPLICATION_INSTALL = "iglu:com.snowplowanalytics.mobile/application_install/jsonschema/1-0-0";
    /// <summary>
    /// The schema is called deep_link, without the "received" of the constant's name; the string is
    /// what has to match.
    /// </summary>
    public const string SCHEMA_DEEP_LINK_RECEIVED = "iglu:com.snowplowanalytics.mobile/deep_link/jsonschema/1-0-0";
    public const string SCHEMA_MESSAGE_NOTIFICATION = "iglu:com.snowplowanalytics.mobile/message_notification/jsonschema/1-0-0";
    public const string DLR_URL = "url";
    public const string DLR_REFERRER = "referrer";
    public const string MN_TITLE = "title";
    public const string MN_BODY = "body";
    public const string MN_TRIGGER = "trigger";
    public const string MN_NOTIFICATION_TIMESTAMP = "notificationTimestamp";
    public const string MN_SOUND = "sound";
    public const string MN_ACTION = "action";
    public const string MN_BODY_LOC_KEY = "bodyLocKey";
    public const string MN_BODY_LOC_ARGS = "bodyLocArgs";
    public const string MN_TITLE_LOC_KEY = "titleLocKey";
    public const string MN_TITLE_LOC_ARGS = "titleLocArgs";
    public const string MN_GROUP = "group";
    public const string MN_CATEGORY = "category";
    public const string MN_NOTIFICATION_COUNT = "notificationCount";
    public const string MN_SUBTITLE = "subtitle";
    public const string MN_CONTENT_AVAILABLE = "contentAvailable";
    public const string MN_THREAD_IDENTIFIER = "threadIdentifier";
    public const string MN_ICON = "icon";
    public const string MN_TAG = "tag";
    public const string MN_ATTACHMENTS = "attachments";
    /// <summary>
    /// A prefix of its own, apart from MN_, although the two start alike.
    /// </summary>
    public const string MNA_IDENTIFIER = "identifier";
    public const string MNA_URL = "url";
    public const string MNA_TYPE = "type";
}
