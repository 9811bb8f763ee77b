#pragma once

#include "platform/controls/DropDown.h"
#include "platform/controls/MonthCalCtrl.h"

constexpr DWORD DTS_SHORTDATEFORMAT = 0, DTS_TIMEFORMAT = 0x9;
constexpr int DTN_DATETIMECHANGE = -759, DTN_DROPDOWN = -754, DTN_CLOSEUP = -753;

// A date with a calendar that drops down, or a time of day with arrows. Each of its numbers can be typed or stepped.
class CDateTimeCtrl : public CControl {
public:
    CTime GetTime() const { return m_time; }
    void SetTime(CTime time);
    void SetFormat(cstr format);  // `format` is a text such as "yyyy/MM/dd" or "HH:mm:ss"
    CMonthCalCtrl* GetMonthCalCtrl() { return &m_calendar; }

    using CWnd::GetWindowText;
    CString GetWindowText() const override;
    BOOL PreTranslateMessage(MSG* message) override;

protected:
    void Paint(CDC& dc) override;
    BOOL PreCreateWindow(CREATESTRUCT& cs) override;
    const MessageMap& Messages() const override { return s_messages; }
    static const MessageMap s_messages;

    // Messages
    UINT OnGetDlgCode() { return DLGC_WANTARROWS | DLGC_WANTCHARS; }
    void OnLButtonDown(UINT flags, CPoint point);
    void OnKeyDown(UINT key, UINT repeat, UINT flags);
    void OnChar(UINT character, UINT repeat, UINT flags);
    void OnKillFocus(CWnd* next);
    void OnDaySelected(NMSELCHANGE* notice, LRESULT* result);

private:
    // Field: one of the numbers in the format, such as the month.
    struct Field {
        int unit;  // what the number stands for: 0 year, 1 month ... 5 second
        int begin;
        int length;
    };

    CString GetFormat() const;
    std::vector<Field> GetFields() const;
    CRect GetFieldRect(const Field& field) const;
    void ChooseField(int index);
    void StepField(int step);
    void SetField(int value);
    void ChangeByUser(CTime time);
    void OpenCalendar();
    void CloseCalendar();

    CTime m_time = CTime::GetCurrentTime();
    CString m_format;  // set by SetFormat; empty: a usual date or time, as the window's style says
    int m_field = 0;
    CString m_typed;  // digits that the user has typed so far into the number m_field
    CMonthCalCtrl m_calendar;
    CDropDown m_dropDown;
};
