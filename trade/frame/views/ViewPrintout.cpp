/*
 * Turns the visible, filled report tables of a window into printed pages. The constructor builds
 * the tables and one common title, and printing then works from these copies. OnBeginPrinting lays
 * out the sheets for the current paper, and OnPrint draws one of them inside the frame, so it
 * needs OnBeginPrinting to have run.
 */
#include "trade/frame/views/ViewPrintout.h"

#include "app/FrameMgrInterface.h"
#include "platform/controls/ComboBox.h"
#include "platform/core/Calendar.h"
#include "platform/report/ReportControl.h"
#include "ui/report/ReportPrinting.h"

namespace {

// Searches depth first and stops at a match, so controls nested inside a found control are not
// reported. A hidden child is skipped with everything in it, but the window passed in is not
// itself tested for visibility.
template <class Control>
std::vector<Control*> FindShown(CWnd& window)
{
    if (auto* control = dynamic_cast<Control*>(&window))
        return {control};
    std::vector<Control*> found;
    for (const HWND handle : window.GetChildren()) {
        if (CWnd* child = CWnd::FromHandle(handle); child && child->IsWindowVisible())
            std::ranges::copy(FindShown<Control>(*child), std::back_inserter(found));
    }
    return found;
}

// Finds the tables to print. Empty ones are left out: the query may have failed, but on paper an empty table would mean
// "no orders".
std::vector<CXTPReportControl*> FindFilledReports(CWnd& view)
{
    std::vector<CXTPReportControl*> reports = FindShown<CXTPReportControl>(view);
    std::erase_if(reports, [](const CXTPReportControl* report) { return report->GetRowCount() == 0; });
    return reports;
}

CString TitleOf(CWnd& view, CString title)
{
    for (const CComboBox* choice : FindShown<CComboBox>(view)) {
        if (const CString text = Trimmed(choice->GetWindowText()); !text.empty())
            title += "  " + text;
    }
    return title + GetFrameMgr()->GetServerTime().Format("  %Y/%m/%d %H:%M:%S");
}

}  // namespace

bool CViewPrintout::HasRows(CWnd& view)
{
    return !FindFilledReports(view).empty();
}

CViewPrintout::CViewPrintout(CWnd& view, cstr caption)
    : m_caption(caption)
{
    const CString title = TitleOf(view, caption);
    for (CXTPReportControl* report : FindFilledReports(view))
        m_tables.emplace_back(PrintedTableOf(*report)).title = title;
}

BOOL CViewPrintout::OnPreparePrinting(CPrintInfo* info)
{
    info->title = m_caption;
    return !m_tables.empty();
}

void CViewPrintout::OnBeginPrinting(CDC* dc, CPrintInfo* info)
{
    const int dotsPerInch = dc->GetDeviceCaps(LOGPIXELSY);
    m_frame.emplace(info->m_rectDraw, dotsPerInch, m_caption, GetFrameMgr()->GetServerTime());
    // Sheets of an earlier run are dropped, since they were cut for another frame. The frame must
    // exist before the loop because its room limits each sheet.
    m_sheets.clear();
    for (const PrintedTable& table : m_tables)
        m_sheets.emplace_back(table, m_frame->GetRoom(), dotsPerInch);
    info->pageCount = CountSheets(m_sheets);
}

void CViewPrintout::OnPrint(CDC* dc, CPrintInfo* info)
{
    m_frame->Print(*dc, *info);
    // Pages count from 1 and sheets from 0, so page 1 prints sheet 0.
    PrintSheet(*dc, m_sheets, info->m_nCurPage - 1);
}
