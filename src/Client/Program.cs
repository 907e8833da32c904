using Client.Gallery;

var package = Environment.GetEnvironmentVariable("HALYARD_PACKAGE") ?? Path.Combine("out", "package");
var edited = Path.Combine("content", "ui");
var gallery = new GalleryProgram(package, Directory.Exists(edited) ? Path.GetFullPath(edited) : null);
switch (args)
{
    case ["gallery"]:
        gallery.Show(null);
        break;
    case ["gallery", var layout]:
        gallery.Show(layout);
        break;
    case ["draw", "--large", var folder, .. var layouts]:
        gallery.Draw(folder, layouts, 1920, 1080);
        break;
    case ["draw", var folder, .. var layouts]:
        gallery.Draw(folder, layouts);
        break;
}
