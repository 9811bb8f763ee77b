#pragma once

#include "panes/tick/board/TickButton.h"

// Two picture buttons at the top left of a view, which switch what the view shows below them.
class CModeButtons {
public:
    static constexpr UINT ID_FIRST = 1101;
    static constexpr UINT ID_SECOND = 1102;
    static constexpr int BAND_HEIGHT = 22;

    static constexpr int PICTURE_WIDTH = 32;

    void Create(CWnd* view, UINT firstStripId, UINT secondStripId, int secondWidth = PICTURE_WIDTH);
    void Show(bool shown, UINT checkedId);

private:
    std::array<CTickButton, 2> m_buttons;
};
