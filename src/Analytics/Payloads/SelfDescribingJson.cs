namespace Analytics.Payloads;

/// <summary>Data with the address of the schema that it follows. The data is kept by reference.</summary>
public sealed class SelfDescribingJson : AbstractPayload
{
    public SelfDescribingJson(string schema, object? data)
    {
        SetSchema(schema);
        SetData(data);
    }

    public SelfDescribingJson SetSchema(string schema)
    {
        Utils.CheckArgument(!string.IsNullOrEmpty(schema), "Schema cannot be null or empty.");
        payload[Constants.SCHEMA] = schema;
        return this;
    }

    public SelfDescribingJson SetData(object? data)
    {
        if (data is not null) payload[Constants.DATA] = data;
        return this;
    }
}
