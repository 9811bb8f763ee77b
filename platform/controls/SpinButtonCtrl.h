#pragma once

#include "platform/controls/Control.h"
#include "platform/windows/MessageLoop.h"

// UDS_AUTOBUDDY: the arrows belong to the control that was created just before them. UDS_SETBUDDYINT: that control
// shows the number.
constexpr DWORD UDS_WRAP = 0x1, UDS_SETBUDDYINT = 0x2, UDS_AUTOBUDDY = 0x10, UDS_ARROWKEYS = 0x20;

constexpr int UDN_DELTAPOS = -722;  // notification before each step; the owner refuses the step by a non-zero result

struct NMUPDOWN {
    NMHDR hdr;
    int iPos = 0;
    int iDelta = 0;  // size of the step, positive for up; the owner may change it
};

// Two arrows that count a number up and down, on and on while one is held. With UDS_ARROWKEYS an arrow key in the buddy
// is a step, too; HasCapture() tells a click from a key.
class CSpinButtonCtrl : public CControl {
public:
    void SetBuddy(CWnd* buddy);
    CWnd* GetBuddy() const { return FromHandle(m_hwndBuddy); }
    void SetRange(int lowest, int highest);
    void GetRange(int& lowest, int& highest) const;
    int SetPos(int position);  // returns the old position
    int GetPos() const;

protected:
    // TextOfPos makes the buddy's text from a position, PosOfText the reverse; nullopt for a text that is no position.
    virtual CString TextOfPos(int position) const { return std::to_string(position); }
    virtual std::optional<int> PosOfText(cstr text) const { return ParseNumber<int>(Trimmed(text)); }

    void Paint(CDC& dc) override;
    void PreSubclassWindow() override;
    const MessageMap& Messages() const override { return s_messages; }
    static const MessageMap s_messages;

    // Messages
    UINT OnGetDlgCode();
    void OnLButtonDown(UINT flags, CPoint point);
    void OnLButtonUp(UINT, CPoint) { ReleaseCapture(); }
    void OnMouseMove(UINT flags, CPoint point);
    void OnCaptureChanged(CWnd* next);
    void OnTimer(UINT_PTR id);

private:
    int StepAt(CPoint point) const { return point.y < GetClientRect().CenterPoint().y ? 1 : -1; }
    void Step(int delta);

    HWND m_hwndBuddy;
    std::unique_ptr<CMessageObserver> m_buddyKeys;
    int m_lowest = 0;
    int m_highest = 100;
    int m_position = 0;
    int m_hotStep = 1;  // step of the arrow that the pointer was over last
    std::chrono::steady_clock::time_point m_tickedAt;
};
