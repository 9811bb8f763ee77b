#pragma once

#include "platform/core/Geometry.h"

#include <optional>

class CRegConfig;
class CWnd;

// Keeps where a main frame stands on the desktop, from one run to the next.
class CFramePlace {
public:
    CFramePlace(CWnd& frame, const CRegConfig& reg)
        : m_frame(frame)
        , m_reg(reg)
    {
    }

    // The first time, the frame is maximised: over the window that opened it, else on a screen of its own, preferably
    // that of its number.
    void Restore(const CWnd* opener, int frameNumber);
    void Save();  // a minimised or hidden frame keeps the place that was saved before

private:
    CWnd& m_frame;
    const CRegConfig& m_reg;
    // m_atStart: a window that only a smaller desktop has moved keeps its saved place.
    std::optional<CRect> m_atStart;
};
