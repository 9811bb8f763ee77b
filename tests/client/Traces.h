#pragma once

#include "platform/core/Files.h"
#include "platform/drawing/Bitmap.h"
#include "platform/windows/Wnd.h"

// CTraces: everything by which a user can notice that a command did something: what he sees, what he can paste, and
// what is stored. If none of this has changed, the command had no effect.
class CTraces {
public:
    // The constructor stores what the user sees now, including the whole top-level window around `subject`. HaveChanged
    // compares with that; it is also true once `subject` is destroyed.
    explicit CTraces(const CWnd& subject);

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
