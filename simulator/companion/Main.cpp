/*
 * Reads the launch data from standard input up to its end, then shows the companion's window and
 * runs the message loop. Bad arguments or unreadable launch data end it with 2, a second companion
 * or a missing window with EXIT_FAILURE.
 */
#include "platform/core/Files.h"
#include "platform/windows/WinApp.h"
#include "simulator/companion/CompanionDlg.h"

#include <iostream>
#include <iterator>

int main(int argc, char** argv)
{
    const std::string input(std::istreambuf_iterator<char>(std::cin), {});
    const std::optional<CompanionLaunch> launch = CompanionLaunch::Read(input);
    if (argc != 2 || !launch) {
        fmt::print(stderr, "Usage: {} DATA-FOLDER, with what the client tells on the standard input\n", argv[0]);
        return 2;
    }
    // Must come before the window is built, because OnInitDialog writes the login digest below
    // this folder.
    SetDataFolder(argv[1]);
    StartPlatform(DisplayKind::Desktop);
    CWinApp application;
    CCompanionDlg window(*launch);
    if (!window.IsFirst() || !window.m_hWnd)
        return EXIT_FAILURE;
    application.SetMainWnd(&window);
    window.ShowWindow(SW_SHOW);
    return application.Run();
}
