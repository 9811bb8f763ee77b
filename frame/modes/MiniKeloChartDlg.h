#pragma once

#include "panes/tick/TickHostWnd.h"
#include "trade/minitrade/MiniFloatingDlg.h"

// Shows the day of one symbol beside the mini window: its name, the chart, and the main figures of the quote panel.
// Closing the window only hides it.
class CMiniKeloChartDlg : public CMiniFloatingDlg {
public:
    ~CMiniKeloChartDlg() override { DestroyWindow(); }

    // Shows the chart at `anchor`, a point of the screen, but never over `miniWindow`. A chart that the user has moved
    // stays where he put it. The focus does not change.
    void ShowSymbol(cstr id, CPoint anchor, const CRect& miniWindow);
    void ForgetPlace() { m_isMoved = false; }

    std::function<void(cstr id)> m_onAlertClicked;

    BOOL PreTranslateMessage(MSG* message) override;

protected:
    void OnLookChanged() override;
    const MessageMap& Messages() const override { return s_messages; }
    static const MessageMap s_messages;

private:
    // Messages
    void OnShowWindow(BOOL isShown);
    void OnMove();
    void OnPaint();
    void OnLButtonDown(UINT flags, CPoint point);

    bool CreateViews();
    void Subscribe(cstr id);
    void RecalcLayout();

    CString m_symbol;
    CTickHostWnd m_strip, m_chart, m_panel;
    CRect m_alertBox;
    CPoint m_placedAt;
    bool m_isMoved = false;
};

// Returns the position of the chart: with a corner at `anchor` if there is room on the monitor, else above or left of
// it, and never over the mini window.
CRect PlaceMiniChart(CSize size, CPoint anchor, const CRect& monitor, const CRect& miniWindow);
