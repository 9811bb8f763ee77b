// The head and foot of every printed sheet.
#pragma once

#include "platform/core/Calendar.h"
#include "platform/drawing/Font.h"

class CDC;
struct CPrintInfo;

// Prints the title and the page number above the content of a sheet, and the time below.
class CSheetFrame {
public:
    CSheetFrame(const CRect& paper, int dotsPerInch, cstr title, CTime time);

    const CRect& GetRoom() const { return m_room; }  // the part of the sheet that is left for the content
    void Print(CDC& dc, const CPrintInfo& info) const;

private:
    CFont m_font;
    CRect m_frame;  // the sheet without its margins
    CRect m_room;
    CString m_title;
    CTime m_time;
};
