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

    // A new frame is maximised: over the window that opened it, else on a free screen, preferably the one with its
    // number.
    void Restore(const CWnd* opener, int frameNumber);
    void Save();  // a minimised or hidden frame keeps the place that was saved before

private:
    CWnd& m_frame;
    const CRegConfig& m_reg;
    // The frame's position after the start. Save keeps the stored position if only a smaller desktop has moved the
    // frame.
    std::optional<CRect> m_atStart;
};
