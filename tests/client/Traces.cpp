#include "tests/client/Traces.h"

#include "platform/system/Clipboard.h"
#include "platform/system/Launch.h"
#include "platform/testing/WindowTesting.h"
#include "platform/windows/WindowPicture.h"

namespace {

// put on the clipboard before a command, to see whether the command copies something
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
    SetClipboardText(untouched);  // copying the text that is there already must count as a change, too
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
