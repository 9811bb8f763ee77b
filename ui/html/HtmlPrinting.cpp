// Printing of CVELHtmlCtrl.
#include "app/FrameMgrInterface.h"
#include "platform/core/Calendar.h"
#include "platform/dialogs/MessageBox.h"
#include "platform/drawing/Scoped.h"
#include "platform/printing/Printing.h"
#include "platform/resources/Resources.h"
#include "platform/windows/UserElsewhere.h"
#include "ui/html/VELHtmlCtrl.h"

namespace {

constexpr UINT IDS_PRINT_HEADER = 47022;      // %s &b 第&p頁,共&P頁
constexpr UINT IDS_PRINT_FOOTER = 47023;      // &b &d &t
constexpr UINT IDS_PAGE_NOT_PRINTED = 46825;  // 這個網頁太寬、太長或沒有回應，無法列印。

// Lengths in pixels of the web page.
constexpr int MARGIN = 32;  // the top and bottom margins hold header and footer
constexpr int LEAST_WIDTH = 720;

// Prints the page as wide as the paper, on as many sheets as it needs.
class CHtmlPrintout final : public IPrintable {
public:
    CHtmlPrintout(const CWebViewHost& page, cstr title)
        : m_hwndPage(page.GetSafeHwnd())
        , m_pageTitle(page.GetTitle())
        , m_title(title.empty() ? m_pageTitle : title)
    {
    }

    BOOL OnPreparePrinting(CPrintInfo* info) override
    {
        info->title = m_pageTitle;
        const auto* page = CWnd::FromHandleAs<CWebViewHost>(m_hwndPage);
        if (page && page->RunsScripts() && info->isFirst)
            info->settings.landscape = page->GetPaperSize().cx > page->GetPaperSize().cy;
        return TRUE;
    }

    void OnBeginPrinting(CDC*, CPrintInfo* info) override
    {
        const auto* page = CWnd::FromHandleAs<CWebViewHost>(m_hwndPage);
        if (!page)
            return;
        m_paper.cx = std::max(page->GetPaperSize().cx, LEAST_WIDTH) + 2 * MARGIN;
        m_paper.cy = static_cast<int>(std::int64_t{m_paper.cx} * info->m_rectDraw.Height()
                                      / std::max(info->m_rectDraw.Width(), 1));
        m_sheets = page->CutIntoSheets(m_paper.cy - 2 * MARGIN);
        // The sheets of a page with scripts may be too high, such as for paper on its side, and are then made smaller.
        if (const int height = m_sheets.empty() ? 0 : m_sheets[0].Height() + 2 * MARGIN; height > m_paper.cy)
            m_paper = {m_paper.cx * height / m_paper.cy, height};
        info->pageCount = std::max(static_cast<int>(m_sheets.size()), 1);
    }

    void OnPrint(CDC* dc, CPrintInfo* info) override
    {
        const auto* page = CWnd::FromHandleAs<CWebViewHost>(m_hwndPage);
        if (!page || info->m_nCurPage > std::ssize(m_sheets))
            return;
        const ScopedState state(*dc);
        dc->SetMapMode(MM_ANISOTROPIC);
        dc->SetWindowExt({m_paper.cx, m_paper.cx});
        dc->SetViewportExt({info->m_rectDraw.Width(), info->m_rectDraw.Width()});
        const CRect& sheet = m_sheets[info->m_nCurPage - 1];
        page->PrintPart(*dc, sheet, {(m_paper.cx - sheet.Width()) / 2, MARGIN});
        DrawCaption(*dc, LoadString(IDS_PRINT_HEADER), 0, info->m_nCurPage);
        DrawCaption(*dc, LoadString(IDS_PRINT_FOOTER), m_paper.cy - MARGIN, info->m_nCurPage);
    }

private:
    void DrawCaption(CDC& dc, CString text, int top, int sheet) const
    {
        text.Replace("&b", text.Contains("&p") ? "  " : fmt::format(" {} ", sheet));
        text.Replace("&p", std::to_string(sheet));
        text.Replace("&P", std::to_string(m_sheets.size()));
        text.Replace("&d", m_time.Format("%Y/%m/%d"));
        text.Replace("&t", m_time.Format("%H:%M:%S"));
        text.Replace("%s", m_title);  // comes last, because the title could contain "&d" or "&t"
        dc.SetBkMode(TRANSPARENT);
        dc.SetTextColor(RGB(0, 0, 0));
        CRect line(MARGIN, top, m_paper.cx - MARGIN, top + MARGIN);
        dc.DrawText(text, &line, DT_CENTER | DT_VCENTER | DT_SINGLELINE | DT_NOPREFIX);
    }

    HWND m_hwndPage;
    const CString m_pageTitle, m_title;
    CTime m_time = GetFrameMgr() ? GetFrameMgr()->GetServerTime() : CTime::GetCurrentTime();
    CSize m_paper;
    std::vector<CRect> m_sheets;
};

// Prints the page, or tells the user that it can't be printed.
void PrintPrepared(void (&print)(IPrintable&, CWnd&), CVELHtmlCtrl& page, cstr title, bool isPrepared)
{
    if (!isPrepared)
        return void(MessageBox(&page, LoadString(IDS_PAGE_NOT_PRINTED), "", MB_ICONEXCLAMATION));
    CHtmlPrintout printout(page, title);
    print(printout, page);
}

// Prepares the page first, which can take seconds. Meanwhile the user may close it, or go on to an order: a dialog
// would take the keys of that.
void PrintBy(void (&print)(IPrintable&, CWnd&), CVELHtmlCtrl& page, cstr title)
{
    const HWND window = page.GetSafeHwnd();
    const CWnd* const focus = CWnd::GetFocus();
    const bool isPrepared = page.PrepareForPaper();
    if (IsWindow(window) && (CWnd::GetFocus() == focus || !IsUserElsewhere(page)))
        PrintPrepared(print, page, title, isPrepared);
}

}  // namespace

void CVELHtmlCtrl::OnPrintAsked()
{
    if (!IsUserElsewhere(*this))
        PrintPrepared(PrintWithDialog, *this, "", GetPaperSize().cx > 0);
}

void CVELHtmlCtrl::IEDefaultPrint(cstr title)
{
    PrintBy(PrintWithDialog, *this, title);
}

void CVELHtmlCtrl::IEDefaultPrintPreview(cstr title)
{
    PrintBy(ShowPrintPreview, *this, title);
}

std::shared_ptr<IPrintable> CVELHtmlCtrl::MakePrintout() const
{
    return GetPaperSize().cx > 0 && IsWindowVisible() ? std::make_shared<CHtmlPrintout>(*this, "") : nullptr;
}
