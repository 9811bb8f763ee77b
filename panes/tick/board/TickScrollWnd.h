#pragma once

#include "panes/tick/board/TickBoardWnd.h"
#include "panes/tick/board/TickButton.h"
#include "panes/tick/board/TickScrollBar.h"
#include "platform/controls/ToolTipCtrl.h"

#include <list>

// A view with a narrow column at its right for a scroll bar and buttons. It scrolls by rows, also with the wheel and
// the keys, and shows the tips that OnToolHitTest returns.
class CTickScrollWnd : public CTickBoardWnd {
protected:
    virtual void CreateButtons() = 0;
    virtual bool AreButtonsWanted() const { return true; }
    // called when the user scrolls; `position` is within the range. Compose is called afterwards
    virtual void ScrollTo(int /*position*/) {}
    virtual int GetPageStep() const { return m_rowsInView - 1; }

    void AddButton(UINT id, UINT stripId, int picture, UINT tipId);  // places the button below the earlier ones
    void SetButtonLook(UINT id, int picture, UINT tipId);
    void CheckButton(UINT id, bool checked);

    CRect GetContentRect() const;
    // Updates the scroll bar, and returns `position` kept within the range. Call it from Compose.
    int SetScrollState(int rowCount, int rowsInView, int position);

    void OnContentShown(bool shown) override;
    const MessageMap& Messages() const override { return s_messages; }
    static const MessageMap s_messages;

    // Messages
    int OnCreate(CREATESTRUCT* cs);
    void OnSize(UINT type, int cx, int cy);
    void OnVScroll(UINT code, UINT position, CScrollBar* bar);
    BOOL OnMouseWheel(UINT flags, short delta, CPoint screen);
    void OnKeyDown(UINT key, UINT repeat, UINT flags);

private:
    CTickButton& GetButton(UINT id);
    void Scroll(UINT code) { OnVScroll(code, 0, nullptr); }

    CTickScrollBar m_scrollBar;
    std::list<CTickButton> m_buttons;
    CToolTipCtrl m_tips;
    int m_rowsInView = 0;
};
