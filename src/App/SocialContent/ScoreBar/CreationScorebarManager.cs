using Engine.Objects;

namespace App.SocialContent.ScoreBar;

/// <summary>Stands on the strip that sums a played level up.</summary>
public sealed class CreationScorebarManager : Component;
