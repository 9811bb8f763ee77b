#pragma once

#include "platform/core/Geometry.h"

#include <optional>

class CRegConfig;
class CWnd;

// Saves the position of a main frame on the desktop, and restores it at the next start.
class CFramePlace {
public:
    CFramePlace(CWnd& frame, const CRegConfig& reg)
        : m_frame(frame)
        , m_reg(reg)
    {
    }

    // Restores the frame's saved position. Without one, the frame is maximised: over the window that opened it, else on
    // a free screen, preferably the one with the frame's number.
    void Restore(const CWnd* opener, int frameNumber);
    void Save();  // saves the frame's position, unless the frame is minimised or hidden

private:
    CWnd& m_frame;
    const CRegConfig& m_reg;
    // The position that Restore has given to the frame. If the user has not moved the frame since, Save does not store
    // it: the stored position may be for a larger desktop.
    std::optional<CRect> m_atStart;
};
