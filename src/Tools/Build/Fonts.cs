namespace Tools.Build;

/// <summary>The game's two typefaces, with the licences that have to travel with them.</summary>
public sealed class Fonts(ContentFolder content)
{
    static readonly (string Source, string Target)[] Files =
    [
        ("lilita-one/400Regular/LilitaOne_400Regular.ttf", "fonts/LilitaOne.ttf"),
        ("lilita-one/LICENSE_FONT", "fonts/LilitaOne-license.txt"),
        ("noto-sans-sc/500Medium/NotoSansSC_500Medium.ttf", "fonts/NotoSansSC-Medium.ttf"),
        ("noto-sans-sc/700Bold/NotoSansSC_700Bold.ttf", "fonts/NotoSansSC-Bold.ttf"),
        ("noto-sans-sc/900Black/NotoSansSC_900Black.ttf", "fonts/NotoSansSC-Black.ttf"),
        ("noto-sans-sc/LICENSE_FONT", "fonts/NotoSansSC-license.txt"),
    ];

    public IEnumerable<Product> Products() => Files.Select(file =>
    {
        var source = content.Full($"node_modules/@expo-google-fonts/{file.Source}");
        return new Product(file.Target, [source], package => package.Write(file.Target, File.ReadAllBytes(source)));
    });
}
