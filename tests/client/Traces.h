#pragma once

#include "platform/core/Files.h"
#include "platform/drawing/Bitmap.h"
#include "platform/windows/Wnd.h"

// All by which a user can tell, now or tomorrow, that a command did something: what he sees, what can be pasted, what
// is stored. When nothing has changed, nothing happened.
class CTraces {
public:
    explicit CTraces(const CWnd& subject);  // looks at the whole top-level window that holds `subject`

    bool HaveChanged() const;

private:
    using Files = std::map<Path, std::pair<std::uintmax_t, std::filesystem::file_time_type>>;

    static Files ListFiles();

    HWND m_window;
    HWND m_subject;
    CBitmap m_look;
    std::vector<HWND> m_shownWindows;
    HWND m_focus;
    Files m_files;
    int m_handedToDesktop;
};
