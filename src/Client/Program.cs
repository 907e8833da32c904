using Client.Gallery;

var package = Environment.GetEnvironmentVariable("HALYARD_PACKAGE") ?? Path.Combine("out", "package");
switch (args)
{
    case ["gallery"]:
        GalleryProgram.Run(package, null);
        break;
    case ["gallery", var pictures]:
        GalleryProgram.Run(package, pictures);
        break;
}
