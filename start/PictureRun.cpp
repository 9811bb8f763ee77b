/*
 * Runs the program without its usual message loop: RunForPicture calls CvelApp's InitInstance and
 * ExitInstance itself, and in between LogInAndSave lets messages through just until the frame is
 * ready for its picture.
 */
#include "start/PictureRun.h"

#include "frame/manager/FrameMgr.h"
#include "platform/core/ScopeExit.h"
#include "platform/dialogs/DialogIds.h"
#include "platform/windows/MessageLoop.h"
#include "platform/windows/WindowPicture.h"
#include "services/Session.h"
#include "simulator/host/EmbeddedServices.h"
#include "start/VelApp.h"

using namespace std::chrono_literals;

namespace {

constexpr CSize FRAME_SIZE(1920, 1000);
constexpr auto PATIENCE = 60s;
// after this time all panes show their data, and no changed cell flashes any more
constexpr auto TIME_TO_SETTLE = 1500ms;

// InitInstance must have succeeded before, since the frame manager and its first frame are used
// unchecked.
Result<> LogInAndSave(const Path& pictureFile, CEmbeddedServices& market)
{
    CFrameMgr& manager = *CFrameMgr::Get();
    CWnd& frame = manager.GetFrameAt(0)->GetFrameWindow();
    frame.ShowWindow(SW_RESTORE);
    frame.MoveWindow({CPoint(), FRAME_SIZE});

    // This observer presses the login dialog's button, since the dialog's own message loop keeps this function waiting.
    // The demo user is filled in already.
    bool hasPressed = false;
    // The first idle message with the dialog open spends `hasPressed` and sends IDOK. If a later
    // one still finds the dialog without a login, it sends IDCANCEL.
    const CMessageObserver pressLogin(WM_KICKIDLE, [&](const MSG& message) {
        if (manager.IsLoginDialogShown() && !std::exchange(hasPressed, true))
            PostMessage(message.hwnd, WM_COMMAND, IDOK);
        else if (manager.IsLoginDialogShown() && !IsLoggedIn())
            PostMessage(message.hwnd, WM_COMMAND, IDCANCEL);
    });
    if (!RunLoopUntil(
            [&] { return IsQuoteDataFlowing() && !CWnd::GetInnermostModal() && manager.GetFrameAt(0)->ShowsPage(); },
            PATIENCE))
        return Error{0, "the first page did not appear"};

    market.Do("step 60");
    // The condition is never true, so this handles messages for the full 1500 ms; a plain sleep
    // would leave the panes unpainted.
    RunLoopUntil([] { return false; }, TIME_TO_SETTLE);
    return SaveWindowPicture(frame, pictureFile.string()) ? Result<>()
                                                          : Error{0, "cannot write " + pictureFile.string()};
}

}  // namespace

int RunForPicture(const Path& pictureFile, cstr link)
{
    const auto folder = MakeTemporaryFolder();
    if (!folder) {
        fmt::print(stderr, "{}\n", folder.error().detail);
        return EXIT_FAILURE;
    }
    // Declared before `market` and `app`, and so run after both are destroyed, when they no longer
    // need the folder.
    const ScopeExit removeFolder([&] { std::filesystem::remove_all(*folder); });
    SetDataFolder(*folder);
    const auto market = CEmbeddedServices::Start({*folder / "embedded", "Seed = 1\nSpeed = 0"});

    CvelApp app(link);
    const Result<> saved = app.InitInstance() ? LogInAndSave(pictureFile, *market) : Error{0, "the start failed"};
    if (!saved)
        fmt::print(stderr, "No picture: {}\n", saved.error().detail);
    // Also runs after a failed start. A saved picture does not hide a failure here, such as
    // settings that could not be written.
    const int exitCode = app.ExitInstance();
    return saved ? exitCode : EXIT_FAILURE;
}
