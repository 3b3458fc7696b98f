using System.Text;

namespace AssetPacks;

public static class AssetPipelineConfig
{
    public static readonly Encoding Encoding = Encoding.UTF8;
}
