namespace ServiceSdk.Settings;

/// <summary>
/// Small values of the account service, each kind with keys of its own. Every change is on disk before the call returns.
/// </summary>
public interface ISettingsStorage
{
    void Initialize();
    void DeleteAll();

    float GetFloat(string key, float defaultValue);
    int GetInt(string key, int defaultValue);
    string GetString(string key, string defaultValue);
    bool GetBool(string key, bool defaultValue);

    void SetFloat(string key, float value);
    void SetInt(string key, int value);
    void SetString(string key, string value);
    void SetBool(string key, bool value);

    void DeleteFloat(string key);
    void DeleteInt(string key);
    void DeleteString(string key);
    void DeleteBool(string key);

    bool HasFloat(string key);
    bool HasInt(string key);
    bool HasString(string key);
    bool HasBool(string key);
}
