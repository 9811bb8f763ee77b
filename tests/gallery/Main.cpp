/*
 * Starts the gallery either as an ordinary desktop program or, with --picture, offscreen, where it
 * saves one picture of the window and reports the result in its exit code.
 */
#include "platform/windows/WinApp.h"
#include "platform/windows/WindowPicture.h"
#include "tests/gallery/GalleryFrame.h"

int main(int argc, char** argv)
{
    CString picture;
    int style = 0;
    // Arguments are read in pairs, so a last option without a value is ignored.
    for (int index = 1; index + 1 < argc; index += 2) {
        if (CString(argv[index]) == "--picture")
            picture = argv[index + 1];
        else if (CString(argv[index]) == "--style")
            style = std::clamp(ToInt(argv[index + 1]), 0, static_cast<int>(ThemeStyle::WhiteProjector));
    }
    StartPlatform(picture.IsEmpty() ? DisplayKind::Desktop : DisplayKind::Offscreen);
    SetTheme(Theme::ForStyle(static_cast<ThemeStyle>(style)));

    CWinApp application;
    auto* frame = new CGalleryFrame;
    frame->Open();
    application.SetMainWnd(frame);
    if (picture.IsEmpty())
        return application.Run();

    // Handles the waiting messages first, as no message loop runs in this mode.
    PumpMessages();
    const bool saved = SaveWindowPicture(*frame, picture);
    frame->DestroyWindow();
    return saved ? EXIT_SUCCESS : EXIT_FAILURE;
}
