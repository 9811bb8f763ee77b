/*
 * Holds the global pointers to the frame manager and the companion, which are not owned and stay
 * null until set, and finds the main frame or order entry for a window.
 */
#include "app/CompanionInterface.h"
#include "app/FrameMgrInterface.h"
#include "app/MainFrameInterface.h"
#include "app/OrderEntryInterface.h"
#include "platform/windows/Wnd.h"

namespace {
IFrameMgr* s_frameMgr = nullptr;
ICompanion* s_companion = nullptr;
}  // namespace

IFrameMgr* GetFrameMgr()
{
    return s_frameMgr;
}

void SetFrameMgr(IFrameMgr* manager)
{
    s_frameMgr = manager;
}

IServerTimeNotify::~IServerTimeNotify()
{
    // An object may be destroyed while no frame manager is set; there is then no list to leave.
    if (s_frameMgr)
        s_frameMgr->RemoveServerTimeNotify(this);
}

IMainFrame* GetMainFrame(CWnd* window)
{
    if (window) {
        auto* const frame = dynamic_cast<IMainFrame*>(window);
        return frame ? frame : window->FindAncestor<IMainFrame>();
    }
    // Without a window the first main frame among the top-level windows is taken, and none while
    // no frame manager is set.
    for (const HWND topLevel : s_frameMgr ? CWnd::GetTopLevelWindows() : std::vector<HWND>()) {
        if (auto* const frame = CWnd::FromHandleAs<IMainFrame>(topLevel))
            return frame;
    }
    return nullptr;
}

IOrderEntry* GetOrderEntry(CWnd* window)
{
    auto* const host = dynamic_cast<IOrderEntryHost*>(GetMainFrame(window));
    return host ? host->GetOrderEntry() : nullptr;
}

ICompanion* GetCompanion()
{
    return s_companion;
}

void SetCompanion(ICompanion* companion)
{
    s_companion = companion;
}
