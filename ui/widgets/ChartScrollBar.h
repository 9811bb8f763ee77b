#pragma once

#include "platform/controls/ScrollBar.h"

// A scroll bar with the background colour of a pane.
class CChartScrollBar : public CScrollBar {
public:
    void SetScrollState(int count, int visible, int first);

protected:
    void Paint(CDC& dc) override;

private:
    COLORREF GetGroundColor(CDC& dc) override;
};
