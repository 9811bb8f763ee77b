// CvelView on paper and in a picture file: the page, or its active pane, laid out as on the screen; a table in full.
#include "app/FrameMgrInterface.h"
#include "app/MainFrameInterface.h"
#include "app/commands/PageCommands.h"
#include "modules/common/Messages.h"
#include "modules/common/SingleDBChecker.h"
#include "pages/view/PageViewWnd.h"
#include "pages/view/VelDoc.h"
#include "pages/view/VelView.h"
#include "panekit/framework/PaneWnd.h"
#include "platform/dialogs/FileDialog.h"
#include "platform/drawing/PictureFile.h"
#include "platform/drawing/Scoped.h"
#include "platform/drawing/Theme.h"
#include "platform/printing/PrintedTable.h"
#include "platform/windows/WindowPicture.h"
#include "ui/style/ColorSet.h"

namespace {

constexpr UINT IDS_PAGE_OF_PAGES = 47021;     // 第%d頁,共%d頁
constexpr UINT IDS_PRINT_TO_PICTURE = 47253;  // 列印成圖檔
constexpr UINT IDS_PRINT_RANGE = 47254;       // 列印範圍
constexpr UINT IDS_WHOLE_PAGE = 47255;        // 全部
constexpr UINT IDS_ACTIVE_PANE = 47256;       // 作用欄框
constexpr UINT IDS_BITMAP_FILES = 47258;
constexpr UINT IDS_PICTURE_NOT_SAVED = 20215;  // 無法儲存圖檔。
constexpr int marginsPerPaperWidth = 30;
constexpr int headPoints = 9, pointsPerInch = 72;

// The row of file types chooses the range.
class CVELImageFileDialog : public CFileDialog {
public:
    CVELImageFileDialog(const std::vector<PrintRange>& ranges, CWnd* owner)
        : CFileDialog(FALSE, "bmp", "", OFN_OVERWRITEPROMPT, FilterOf(ranges), owner)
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

// While it lives the view paints in the white style. No frame is shown meanwhile, so the screen never sees that.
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

// The ground of the white style is a light grey, which would cover the sheet with toner.
CBitmap WithWhiteGround(const CBitmap& picture)
{
    CBitmapDC dc(picture.GetSize());
    dc.FillSolidRect({CPoint(), picture.GetSize()}, RGB(255, 255, 255));
    dc.DrawBitmap(picture.Masked(GetTheme().ground), CPoint());
    return dc.GetBitmap();
}

CRect WithinMargins(const CRect& paper)
{
    const int margin = paper.Width() / marginsPerPaperWidth;
    return paper.Deflated(margin, margin);
}

// The title and the page's number above, the time below. Answers the room between them.
CRect PrintHeadAndFoot(CDC& dc, const CRect& room, cstr title, const CPrintInfo& info)
{
    const ScopedFont font(dc, CFont(FACE_FIGURES, headPoints * dc.GetDeviceCaps(LOGPIXELSY) / pointsPerInch));
    const int height = dc.GetTextExtent("國").cy;
    const auto draw = [&](cstr text, int top, UINT side) {
        CRect line(room.left, top, room.right, top + height);
        dc.DrawText(text, &line, DT_SINGLELINE | DT_NOPREFIX | side);
    };
    dc.SetBkMode(TRANSPARENT);
    dc.SetTextColor(RGB(0, 0, 0));
    draw(title, room.top, DT_LEFT);
    draw(Format(LoadString(IDS_PAGE_OF_PAGES), info.m_nCurPage, info.pageCount), room.top, DT_RIGHT);
    draw(GetFrameMgr()->GetServerTime().Format("%Y/%m/%d %H:%M:%S"), room.bottom - height, DT_RIGHT);
    return room.Deflated(0, 2 * height);
}

// As large as fits, at the top and in the middle.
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
    return CView::OnPreparePrinting(info);
}

void CvelView::OnBeginPrinting(CDC* dc, CPrintInfo* info)
{
    m_printedRows.reset();
    if (CPaneWnd* pane = GetPrintedPane(info->range)) {
        const CPaperColors whitePaper(*this);
        if (const auto table = pane->PreparePrint())
            m_printedRows = std::make_unique<CTableSheets>(std::move(*table), WithinMargins(info->m_rectDraw),
                                                           dc->GetDeviceCaps(LOGPIXELSY));
    }
    info->pageCount = m_printedRows ? m_printedRows->GetSheetCount() : 1;
}

void CvelView::OnPrint(CDC* dc, CPrintInfo* info)
{
    if (m_printedRows)
        return m_printedRows->Print(*dc, info->m_nCurPage - 1);
    CRect room = WithinMargins(info->m_rectDraw);
    if (!dynamic_cast<const CPageViewWnd*>(m_root.get()))  // nothing on it says what it is
        room = PrintHeadAndFoot(*dc, room, GetDocument()->GetTitle(), *info);
    const CPaperColors whitePaper(*this);
    const CBitmap picture = WithWhiteGround(TakePicture(info->range));
    if (const CRect whole({}, picture.GetSize()); !whole.IsRectEmpty())
        dc->DrawBitmap(picture, PlaceOnPaper(whole.Size(), room), whole);
}

void CvelView::OnPrintCommand(UINT command)
{
    CSingleDBChecker guard;
    if (!m_root || !guard.Check(this) || m_root->PrintItself(command))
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
    CVELImageFileDialog dialog(ranges, this);
    if (dialog.DoModal() != IDOK)
        return;
    const CBitmap picture = TakePicture(ranges[dialog.GetFilterIndex()]);
    if (const Result<> saved = SavePictureFile(picture, dialog.GetPathName().c_str()); !saved)
        ShowError(this, {IDS_PICTURE_NOT_SAVED, saved.error().detail});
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

CBitmap CvelView::TakePicture(PrintRange range)
{
    CWnd* pane = GetPrintedPane(range);
    return TakeClientPicture(pane ? *pane : *this);
}
