namespace App.Data.UserCreations;

/// <param name="Bytes">The picture as a PNG file.</param>
public sealed record UserGeneratedPhoto(byte[] Bytes);
