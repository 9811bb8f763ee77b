// Head and foot of every printed sheet.
#pragma once

#include "platform/core/Calendar.h"
#include "platform/drawing/Font.h"

class CDC;
struct CPrintInfo;

// Title and page number above, the time below.
class CSheetFrame {
public:
    CSheetFrame(const CRect& paper, int dotsPerInch, cstr title, CTime time);

    const CRect& GetRoom() const { return m_room; }  // for the content
    void Print(CDC& dc, const CPrintInfo& info) const;

private:
    CFont m_font;
    CRect m_frame;  // within the margins
    CRect m_room;
    CString m_title;
    CTime m_time;
};
