#include "tests/client/Traces.h"

#include "platform/system/Clipboard.h"
#include "platform/system/Launch.h"
#include "platform/testing/WindowTesting.h"
#include "platform/windows/WindowPicture.h"

namespace {

// the text on the clipboard before each command: if it is still there afterwards, the command has copied nothing
constexpr const char* untouched = "untouched";

std::vector<HWND> ListShownWindows()
{
    std::vector<HWND> windows = CWnd::GetTopLevelWindows();
    std::erase_if(windows, [](HWND handle) { return !CWnd::FromHandle(handle)->IsWindowVisible(); });
    std::ranges::sort(windows);
    return windows;
}

}  // namespace

CTraces::CTraces(const CWnd& subject)
    : m_window(subject.GetTopLevelWindow()->m_hWnd)
    , m_subject(subject.m_hWnd)
    , m_look(TakeClientPicture(*CWnd::FromHandle(m_window)))
    , m_shownWindows(ListShownWindows())
    , m_focus(HandleOf(CWnd::GetFocus()))
    , m_files(ListFiles())
    , m_handedToDesktop(CountHandedToDesktop())
{
    // replaces the text on the clipboard, so that copying the same text again is noticed, too
    SetClipboardText(untouched);
}

bool CTraces::HaveChanged() const
{
    CWnd* const window = CWnd::FromHandle(m_window);
    return !window || !CWnd::FromHandle(m_subject) || GetClipboardText() != untouched
           || ListShownWindows() != m_shownWindows || HandleOf(CWnd::GetFocus()) != m_focus
           || !LookAlike(TakeClientPicture(*window), m_look) || ListFiles() != m_files
           || CountHandedToDesktop() != m_handedToDesktop;
}

// Lists the files below the data folder. Logs and the embedded services are left out: a user does not notice them.
CTraces::Files CTraces::ListFiles()
{
    Files files;
    std::error_code error;
    for (std::filesystem::recursive_directory_iterator at(DataFolder(), error), end; at != end; at.increment(error)) {
        const Path name = at->path().filename();
        if (at->is_directory(error) && (name == "Log" || name == "embedded"))
            at.disable_recursion_pending();
        else if (at->is_regular_file(error))
            files[at->path()] = {at->file_size(error), at->last_write_time(error)};
    }
    return files;
}
