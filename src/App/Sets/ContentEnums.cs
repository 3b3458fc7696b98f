namespace App.Sets;

public enum ContentType { Expansion = 0, CollectibleBundle = 1, Collectible = 2, StarterCourse = 3, Costume = 4, Tutorial = 5 }

public enum ExerciseType { Video = 0, BuildingInstruction = 1, Blueprint = 2, Play = 3, DeviceRosterShortcut = 4, PlayRace = 5 }

public enum BiomeType { Grass = 0, Ice = 1, Underwater = 2, Jungle = 3, Lava = 4, Sky = 5, Haunted = 6 }

public enum GamePlayType { Default = 0, Race = 1 }
