/*
 * Divides a sheet into margins, a head, a foot and the room between them, and draws the head and
 * foot. The constructor fixes the layout for one paper size and resolution; Print can then be
 * called for each page.
 */
#include "platform/printing/SheetFrame.h"

#include "platform/drawing/DC.h"
#include "platform/drawing/Scoped.h"
#include "platform/printing/Printing.h"
#include "platform/resources/Resources.h"

namespace {

constexpr UINT IDS_PAGE_OF_PAGES = 47021;  // 第%d頁,共%d頁

constexpr int MARGINS_PER_PAPER_WIDTH = 30;
constexpr int POINTS = 8, POINTS_PER_INCH = 72;
constexpr COLORREF INK = RGB(0, 0, 0);

}  // namespace

// Multiplying comes first, as 8 / 72 would be 0 in integers: at 600 dots per inch the font gets
// 4800 / 72 = 66 dots.
CSheetFrame::CSheetFrame(const CRect& paper, int dotsPerInch, cstr title, CTime time)
    : m_font(FACE_INTERFACE, POINTS * dotsPerInch / POINTS_PER_INCH)
    , m_title(title)
    , m_time(time)
{
    const int margin = paper.Width() / MARGINS_PER_PAPER_WIDTH;
    const int line = 2 * m_font.GetHeight();
    m_frame = paper.Deflated(margin, margin);
    m_room = m_frame.Deflated(0, line);
}

void CSheetFrame::Print(CDC& dc, const CPrintInfo& info) const
{
    constexpr UINT format = DT_SINGLELINE | DT_NOPREFIX;
    const ScopedState state(dc);
    dc.SetFont(m_font);
    dc.SetBkMode(TRANSPARENT);
    dc.SetTextColor(INK);
    const CString number = Format(LoadString(IDS_PAGE_OF_PAGES), info.m_nCurPage, info.pageCount);
    CRect title = m_frame;
    // A long title ends in an ellipsis one text height before the page number, which shares its
    // line.
    title.right -= m_font.GetTextWidth(number) + m_font.GetHeight();
    dc.DrawText(m_title, title, format | DT_LEFT | DT_TOP | DT_END_ELLIPSIS);
    dc.DrawText(number, m_frame, format | DT_RIGHT | DT_TOP);
    dc.DrawText(m_time.Format("%Y/%m/%d %H:%M:%S"), m_frame, format | DT_RIGHT | DT_BOTTOM);
}
