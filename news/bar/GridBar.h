#pragma once

#include "platform/frames/ControlBar.h"

class CGrid;

// CGridBar: the common base of the news bar and the match-report bar. It shows a few rows at the foot of a main frame.
class CGridBar : public CControlBar {
protected:
    BOOL CreateBar(CWnd& frame, UINT id, UINT menuId);
    void FitToRows(int rows);

    virtual CGrid& GetGrid() = 0;

    const MessageMap& Messages() const override { return s_messages; }
    static const MessageMap s_messages;

    void OnDestroy();

private:
    // Messages
    void OnSize();
    void OnContextMenu(CWnd* clicked, CPoint screenPoint);

    UINT m_menuId = 0;
};
