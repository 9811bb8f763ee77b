// CvelView: prints the page or its active pane, or saves a picture of it. A pane that is a table or a web page is
// printed with all rows, and so is a page of tables alone that a picture would cut off.
#include "app/FrameMgrInterface.h"
#include "app/MainFrameInterface.h"
#include "app/commands/PageCommands.h"
#include "app/settings/VersionInfo.h"
#include "modules/common/Messages.h"
#include "modules/common/SingleDBChecker.h"
#include "pages/view/PageViewWnd.h"
#include "pages/view/VelDoc.h"
#include "pages/view/VelView.h"
#include "panekit/framework/PaneFrame.h"
#include "panekit/framework/PaneWnd.h"
#include "platform/dialogs/FileDialog.h"
#include "platform/drawing/PictureFile.h"
#include "platform/drawing/Theme.h"
#include "platform/printing/PrintedTable.h"
#include "platform/printing/SheetFrame.h"
#include "platform/web/WebViewHost.h"
#include "platform/windows/UserElsewhere.h"
#include "platform/windows/WindowPicture.h"
#include "ui/style/ColorSet.h"

namespace {

constexpr UINT IDS_PRINT_TO_PICTURE = 47253;  // 列印成圖檔
constexpr UINT IDS_PRINT_RANGE = 47254;       // 列印範圍
constexpr UINT IDS_WHOLE_PAGE = 47255;        // 全部
constexpr UINT IDS_ACTIVE_PANE = 47256;       // 作用欄框
constexpr UINT IDS_BITMAP_FILES = 47258;
constexpr UINT IDS_PICTURE_NOT_SAVED = 20215;  // 無法儲存圖檔。

// A dialog for saving a picture, in which the list of file types offers what to print.
class CVELImageFileDialog : public CFileDialog {
public:
    CVELImageFileDialog(cstr title, const std::vector<PrintRange>& ranges, CWnd* owner)
        : CFileDialog(FALSE, "bmp", ProposeFileName(title, "bmp"), OFN_OVERWRITEPROMPT, FilterOf(ranges), owner)
    {
        SetTitle(LoadString(IDS_PRINT_TO_PICTURE));
        SetFilterLabel(LoadString(IDS_PRINT_RANGE));
    }

private:
    static CString FilterOf(const std::vector<PrintRange>& ranges)
    {
        const CString patterns = Split(LoadString(IDS_BITMAP_FILES), '|').at(1);
        CString filter;
        for (const PrintRange range : ranges)
            filter += LoadString(range == PrintRange::All ? IDS_WHOLE_PAGE : IDS_ACTIVE_PANE) + "|" + patterns + "|";
        return filter;
    }
};

// CPaperColors makes the view paint in the white style as long as the object exists. Nothing is painted on the screen
// in that time.
class CPaperColors {
public:
    explicit CPaperColors(CWnd& view)
        : m_view(view)
    {
        CColorSet paper = m_screenColors;
        paper.SetStyleOverride(CColorSet::STYLE_WHITE);
        Use(paper, Theme::ForStyle(ThemeStyle::White));
    }
    CPaperColors(const CPaperColors&) = delete;
    ~CPaperColors() { Use(m_screenColors, m_screenTheme); }

private:
    void Use(const CColorSet& colors, const Theme& theme)
    {
        *GetFrameColorSet(&m_view) = colors;
        SetTheme(theme);
        m_view.SendMessageToDescendants(WM_COLOR_SET_CHANGED);
        m_view.SendMessageToDescendants(WM_SYSCOLORCHANGE);
        m_view.RedrawWindow(nullptr, nullptr, RDW_INVALIDATE | RDW_ERASE | RDW_FRAME | RDW_ALLCHILDREN);
    }

    CWnd& m_view;
    const CColorSet m_screenColors = *GetFrameColorSet(&m_view);
    const Theme m_screenTheme = GetTheme();
};

bool HasRowsOutOfView(const CWnd& window)
{
    return window.GetScrollLimit(SB_VERT) > 0 || std::ranges::any_of(window.GetChildren(), [](HWND handle) {
               const CWnd* child = CWnd::FromHandle(handle);
               return child && child->IsWindowVisible() && HasRowsOutOfView(*child);
           });
}

// The height of what is scrolled out of view in the web pages that the window shows.
int GetHiddenHeight(const CWnd& window)
{
    if (const auto* page = dynamic_cast<const CWebViewHost*>(&window))
        return std::max(page->GetContentSize().cy - page->GetClientRect().Height(), 0);
    int hidden = 0;
    for (const HWND handle : window.GetChildren()) {
        if (const CWnd* child = CWnd::FromHandle(handle); child && child->IsWindowVisible())
            hidden = std::max(hidden, GetHiddenHeight(*child));
    }
    return hidden;
}

// While a pane is printed, it is made as high as the web page in it: no row may be left out.
int GetHeightOnPaper(const CWnd& pane)
{
    constexpr int highestReadable = 1500;  // on one sheet the letters of a higher picture are too small
    const int shown = pane.GetWindowRect().Height();
    return std::max(shown, std::min(shown + GetHiddenHeight(pane), highestReadable));
}

// Returns where to print the picture: as large as fits, at the top and centred.
CRect PlaceOnPaper(CSize picture, const CRect& room)
{
    const double scale = std::min(double(room.Width()) / picture.cx, double(room.Height()) / picture.cy);
    const CSize size(static_cast<int>(picture.cx * scale), static_cast<int>(picture.cy * scale));
    return CRect(CPoint(room.left + (room.Width() - size.cx) / 2, room.top), size);
}

}  // namespace

BOOL CvelView::OnPreparePrinting(CPrintInfo* info)
{
    info->offeredRanges = GetPrintRanges();
    info->range = info->offeredRanges.front();
    if (info->isFirst)
        info->settings.landscape = GetClientRect().Width() > GetClientRect().Height();
    return CView::OnPreparePrinting(info);
}

void CvelView::OnBeginPrinting(CDC* dc, CPrintInfo* info)
{
    const std::vector<CPaneWnd*> panes = GetPrintedPanes(info->range);
    m_printout = panes.size() == 1 && panes.front() ? panes.front()->MakePrintout() : nullptr;
    if (m_printout)
        return m_printout->OnBeginPrinting(dc, info);
    m_sheetFrame =
        std::make_unique<CSheetFrame>(info->m_rectDraw, dc->GetDeviceCaps(LOGPIXELSY),
                                      GetDocument()->GetTitle() + "  " + GetAppTitle(), GetFrameMgr()->GetServerTime());
    m_printedTables.clear();
    for (PrintedTable& table : PrepareTables(info->range))
        m_printedTables.emplace_back(std::move(table), m_sheetFrame->GetRoom(), dc->GetDeviceCaps(LOGPIXELSY));
    info->pageCount = std::max(CountSheets(m_printedTables), 1);
}

void CvelView::OnPrint(CDC* dc, CPrintInfo* info)
{
    if (m_printout)
        return m_printout->OnPrint(dc, info);
    m_sheetFrame->Print(*dc, *info);
    if (!m_printedTables.empty())
        return PrintSheet(*dc, m_printedTables, info->m_nCurPage - 1);
    const CPaperColors whitePaper(*this);
    CWnd& window = GetPrintedWindow(info->range);
    const CRect shown = window.GetRectInParent();
    if (&window != this)
        window.MoveWindow(CRect(shown.TopLeft(), CSize(shown.Width(), GetHeightOnPaper(window))));
    if (const CRect client = window.GetClientRect(); !client.IsRectEmpty())
        PrintClient(window, *dc, PlaceOnPaper(client.Size(), m_sheetFrame->GetRoom()));
    if (&window != this)
        window.MoveWindow(shown);
}

void CvelView::OnPrintCommand(UINT command)
{
    CSingleDBChecker guard;
    if (!m_root || !guard.Check(this) || m_root->PrintItself(command))
        return;
    const CWnd* const focus = GetFocus();
    SendMessageToDescendants(CWebViewHost::WM_PAPER);
    // A web page can take seconds. If the user has gone on to an order by then, the dialog would take its keys.
    if (GetFocus() != focus && IsUserElsewhere(*this))
        return;
    if (command == PageCommand::Print)
        OnFilePrint();
    else if (command == PageCommand::PrintPreview)
        OnFilePrintPreview();
    else
        SavePicture();
}

void CvelView::OnUpdatePrintCommand(CCmdUI* item)
{
    item->Enable(m_root && m_root->CanPrint(item->m_nID));
}

void CvelView::SavePicture()
{
    const std::vector<PrintRange> ranges = GetPrintRanges();
    CVELImageFileDialog dialog(GetDocument()->GetTitle(), ranges, this);
    if (dialog.DoModal() != IDOK)
        return;
    const CBitmap picture = TakePictureToKeep(GetPrintedWindow(ranges[dialog.GetFilterIndex()]));
    if (const Result<> saved = SavePictureFile(picture, dialog.GetPathName().c_str()); !saved)
        ShowError(this, {IDS_PICTURE_NOT_SAVED, ReasonOf(saved.error())});
}

std::vector<PrintRange> CvelView::GetPrintRanges() const
{
    const auto* page = dynamic_cast<const CPageViewWnd*>(m_root.get());
    if (!page || !page->GetActivePaneWnd())
        return {PrintRange::All};
    if (page->IsPaneZoomed())
        return {PrintRange::Selection};
    return {PrintRange::All, PrintRange::Selection};
}

CPaneWnd* CvelView::GetPrintedPane(PrintRange range) const
{
    const auto* page = dynamic_cast<const CPageViewWnd*>(m_root.get());
    return page && range == PrintRange::Selection ? page->GetActivePaneWnd() : nullptr;
}

std::vector<CPaneWnd*> CvelView::GetPrintedPanes(PrintRange range) const
{
    if (CPaneWnd* pane = GetPrintedPane(range))
        return {pane};
    const auto* page = dynamic_cast<const CPageViewWnd*>(m_root.get());
    std::vector<CPaneWnd*> panes;
    for (int place = 0; page && place < page->GetPaneFrameCount(); ++place)
        panes.push_back(page->GetPaneFrameAt(place)->GetActivePaneWnd());
    return panes;
}

// Returns the tables of the panes to print, with the rows out of view. Empty: a picture is printed, because one of the
// panes has no such table, or because the page shows all there is.
std::vector<PrintedTable> CvelView::PrepareTables(PrintRange range)
{
    if (range == PrintRange::All && !HasRowsOutOfView(*this))
        return {};
    const CPaperColors whitePaper(*this);
    std::vector<PrintedTable> tables;
    if (const std::unique_ptr<PrintedTable> table = m_root->PreparePrint())
        tables.push_back(std::move(*table));
    for (CPaneWnd* pane : GetPrintedPanes(range)) {
        const std::unique_ptr<PrintedTable> table = pane ? pane->PreparePrint() : nullptr;
        if (!table || (range == PrintRange::All && !table->isWhole))
            return {};
        if (!table->rows.empty())
            tables.push_back(std::move(*table));
    }
    return tables;
}

CWnd& CvelView::GetPrintedWindow(PrintRange range)
{
    CWnd* const pane = GetPrintedPane(range);
    return pane ? *pane : *this;
}
