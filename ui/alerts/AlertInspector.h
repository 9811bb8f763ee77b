#pragma once

#include "platform/windows/Wnd.h"
#include "ui/alerts/AlertMarks.h"

// The floating list of one symbol's alerts today, newest first. It never takes the focus, and closing only hides it.
class CAlertInspector : public CWnd, public IKeloSymbolAlertInspector {
public:
    ~CAlertInspector() override { Detach(); }

    BOOL Create(CWnd* frame);

    void RefreshAndRedraw() override { ScrollTo(0); }
    void MoveTo(CPoint screenPoint) override;
    void Show(bool show) override;
    void SetSymbol(cstr id) override { m_symbol = id; }
    CString GetSymbol() const override { return m_symbol; }

protected:
    const MessageMap& Messages() const override { return s_messages; }
    static const MessageMap s_messages;

private:
    // Messages
    void OnPaint();
    void OnSize() { ScrollTo(m_first); }
    void OnClose() { Show(false); }
    int OnMouseActivate() { return MA_NOACTIVATE; }
    void OnVScroll(UINT code, UINT position, CScrollBar* bar);
    BOOL OnMouseWheel(UINT flags, short delta, CPoint screenPoint);

    int GetPageRows() const;
    void ScrollTo(int first);
    void Detach();

    CString m_symbol;
    int m_first = 0;                  // index of the first alert shown; 0: the newest
    std::vector<SharedAlert> m_page;  // the alerts in view, beginning with number m_first
};
