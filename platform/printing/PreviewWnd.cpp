/*
 * Shows one rendered page at a time in a modal window and tells whether the user wants to print.
 * ShowPage picks the page, DrawPage renders it into m_page, and OnPaint stretches that picture to
 * the shown size. Zoom step, scroll offset and the picture's resolution together give the sheet's
 * rectangle, which painting, clicks and the cursor take from GetSheetRect. Page number and
 * settings live in the caller's CPrintInfo, so they outlast the window.
 */
#include "platform/printing/PreviewWnd.h"

#include "platform/bars/ControlComboBox.h"
#include "platform/drawing/Theme.h"
#include "platform/printing/PrintDialog.h"
#include "platform/resources/Resources.h"
#include "platform/windows/WindowDC.h"

namespace {

constexpr UINT IDS_ZOOM_BASE = 47001;      // 25% ...
constexpr UINT IDS_PRINT = 47050;          // 列印
constexpr UINT IDS_CLOSE = 47051;          // 關閉(&C)
constexpr UINT IDS_SETTINGS = 47052;       // 設定
constexpr UINT IDS_PREVIEW = 20212;        // 預覽列印
constexpr UINT IDS_PREVIOUS_PAGE = 20213;  // 上一頁
constexpr UINT IDS_NEXT_PAGE = 20214;      // 下一頁
enum : UINT { ID_ZOOM = 8434, ID_SETTINGS, ID_CLOSE = 58112, ID_PREVIOUS_PAGE, ID_NEXT_PAGE, ID_PRINT = 58116 };

constexpr UINT IDCUR_MAGNIFIER = 1513;  // the magnifier for a white background

// The zoom step is an index into this list. The strings from IDS_ZOOM_BASE on must have the same
// order, and no entry may be 0, because SetZoom divides by it.
constexpr int zoomPercents[] = {25, 50, 75, 100, 125, 150, 200, 300, 400, 500};
// Sheets are drawn with at most mostDotsPerInch. A larger zoom only stretches the picture.
constexpr int screenDotsPerInch = 96, mostDotsPerInch = 300;
constexpr int sheetMargin = 16, scrollLine = 60;

}  // namespace

// Windows reports the second press of a quick pair as a double click. Sending both to the same
// handler lets fast clicking zoom at every press.
const MessageMap CPreviewWnd::s_messages{
    &CWnd::s_messages,
    {
        {WM_PAINT, &CPreviewWnd::OnPaint},
        {WM_SIZE, &CPreviewWnd::OnSize},
        {WM_SETCURSOR, &CPreviewWnd::OnSetCursor},
        {WM_CLOSE, &CPreviewWnd::OnClose},
        {Command{ID_CLOSE}, &CPreviewWnd::OnClose},
        {Command{ID_PRINT}, &CPreviewWnd::OnPrint},
        {Command{ID_SETTINGS}, &CPreviewWnd::OnSettings},
        {Command{ID_ZOOM}, &CPreviewWnd::OnZoomChosen},
        {Command{ID_PREVIOUS_PAGE, ID_NEXT_PAGE}, &CPreviewWnd::OnTurnPage},
        {UpdateCommand{ID_PREVIOUS_PAGE, ID_NEXT_PAGE}, &CPreviewWnd::OnUpdateTurnPage},
        {WM_LBUTTONDOWN, &CPreviewWnd::OnLButtonDown},
        {WM_LBUTTONDBLCLK, &CPreviewWnd::OnLButtonDown},
        {WM_RBUTTONDOWN, &CPreviewWnd::OnRButtonDown},
        {WM_RBUTTONDBLCLK, &CPreviewWnd::OnRButtonDown},
        {WM_MOUSEWHEEL, &CPreviewWnd::OnMouseWheel},
        {WM_HSCROLL, &CPreviewWnd::OnHScroll},
        {WM_VSCROLL, &CPreviewWnd::OnVScroll},
    }};

CPreviewWnd::CPreviewWnd(IPrintable& printable, CPrintInfo& info, CWnd& owner)
    : m_printable(printable)
    , m_info(info)
    , m_owner(owner)
{
}

bool CPreviewWnd::Run()
{
    CWnd* frame = m_owner.GetTopLevelWindow();
    const DWORD style = WS_POPUP | WS_CAPTION | WS_SYSMENU | WS_THICKFRAME | WS_HSCROLL | WS_VSCROLL;
    if (!CreateEx(0, "PrintPreview", LoadString(IDS_PREVIEW), style, frame->GetWindowRect(), frame))
        return false;
    // The bar comes first, because ShowPage updates its buttons and SetZoom needs the zoom box.
    // The page comes before the loop, which measures it.
    CreateBar();
    ShowPage(1);
    // Only the height counts here. At 50% a page 11 inches tall takes 11 * 48 = 528 pixels, with
    // margins 560. If the view is lower than that, 25% is taken.
    while (m_zoomStep > 0 && GetSheetSize().cy + 2 * sheetMargin > GetViewRect().Height())
        --m_zoomStep;
    // The loop changed only the number. This call selects it in the box and renders the page again
    // if the resolution differs.
    SetZoom(m_zoomStep, {});
    OnSize();
    return RunModalLoop() == IDOK;
}

BOOL CPreviewWnd::PreTranslateMessage(MSG* message)
{
    // Any other message gives key 0, which matches none of the tests, and so goes on its usual
    // way.
    const WPARAM key = message->message == WM_KEYDOWN ? message->wParam : 0;
    if (key == VK_ESCAPE)
        OnClose();
    else if (key == VK_PRIOR || key == VK_NEXT)
        OnTurnPage(key == VK_PRIOR ? ID_PREVIOUS_PAGE : ID_NEXT_PAGE);
    else
        return FALSE;
    return TRUE;
}

void CPreviewWnd::OnPaint()
{
    CPaintDC dc(this);
    const CRect sheet = GetSheetRect();
    // ScrollTo invalidates without erasing, so the background has to be filled here. The frame is
    // one pixel larger than the sheet and covers none of it.
    dc.FillSolidRect(GetClientRect(), GetTheme().raised);
    dc.DrawBitmap(m_page, sheet, {{}, m_page.GetSize()});
    dc.FrameSolidRect(sheet.Inflated(1, 1), GetTheme().line);
}

void CPreviewWnd::OnSize()
{
    m_bar.MoveWindow(0, 0, GetClientRect().Width(), Measure::toolBar);
    // The offset is the old one, but a larger window may leave less to scroll, so limits and bars
    // are worked out again.
    ScrollTo(m_scrolled);
}

// Shows a magnifier over the sheet, because a click there zooms in.
BOOL CPreviewWnd::OnSetCursor(CWnd* under, UINT hitTest, UINT message)
{
    CPoint point = GetCursorPos();
    ScreenToClient(&point);
    // At the last step a click could not enlarge the sheet, so the magnifier is not shown there.
    if (under != this || !GetSheetRect().PtInRect(point) || m_zoomStep + 1 == std::ssize(zoomPercents))
        return CWnd::OnSetCursor(under, hitTest, message);
    SetCursor(LoadCursor(IDCUR_MAGNIFIER));
    return TRUE;
}

void CPreviewWnd::OnClose()
{
    EndModalLoop(IDCANCEL);
}

void CPreviewWnd::OnPrint()
{
    EndModalLoop(IDOK);
}

void CPreviewWnd::OnSettings()
{
    // The dialog writes into the same m_info. Another printer or orientation can divide the pages
    // differently, so the preview starts again at page 1.
    if (CPrintDialog(m_info, this).DoModal() == IDOK)
        ShowPage(1);
}

void CPreviewWnd::OnZoomChosen()
{
    SetZoom(m_zoomBox->GetCurSel(), GetViewRect().TopLeft());
}

void CPreviewWnd::OnTurnPage(UINT command)
{
    // The limits are tested here too, because keys come straight from PreTranslateMessage,
    // whatever state the buttons have.
    if (const int page = m_info.m_nCurPage + (command == ID_NEXT_PAGE ? 1 : -1); page >= 1 && page <= m_info.pageCount)
        ShowPage(page);
}

void CPreviewWnd::OnUpdateTurnPage(CCmdUI* item)
{
    item->Enable(item->m_nID == ID_NEXT_PAGE ? m_info.m_nCurPage < m_info.pageCount : m_info.m_nCurPage > 1);
}

void CPreviewWnd::OnLButtonDown(UINT, CPoint point)
{
    if (GetSheetRect().PtInRect(point))
        SetZoom(m_zoomStep + 1, point);
}

void CPreviewWnd::OnRButtonDown(UINT, CPoint point)
{
    if (GetSheetRect().PtInRect(point))
        SetZoom(m_zoomStep - 1, point);
}

BOOL CPreviewWnd::OnMouseWheel(UINT, short delta)
{
    // A positive delta means the wheel was turned forward, towards the top. One notch of 120 moves
    // 60 pixels, a finer step of 30 moves 15.
    ScrollTo(m_scrolled - CSize(0, delta * scrollLine / WHEEL_DELTA));
    return TRUE;
}

void CPreviewWnd::OnHScroll(UINT code, UINT position)
{
    Scroll(SB_HORZ, code, static_cast<int>(position));
}

void CPreviewWnd::OnVScroll(UINT code, UINT position)
{
    Scroll(SB_VERT, code, static_cast<int>(position));
}

void CPreviewWnd::CreateBar()
{
    m_bar.CreateToolBar(WS_VISIBLE, this);
    const auto addButton = [&](UINT id, UINT textId) {
        CXTPControl* button = m_bar.GetControls()->AddButton(id);
        button->SetStyle(xtpButtonCaption);
        button->SetCaption(LoadString(textId));
        button->SetTooltip("");
        return button;
    };
    addButton(ID_PRINT, IDS_PRINT);
    addButton(ID_SETTINGS, IDS_SETTINGS);
    addButton(ID_PREVIOUS_PAGE, IDS_PREVIOUS_PAGE)->SetBeginGroup(TRUE);
    addButton(ID_NEXT_PAGE, IDS_NEXT_PAGE);
    // The bar's controls own the box, and m_zoomBox only points to it. The strings are added in
    // the order of the steps, so a list position is a zoom step.
    m_zoomBox = m_bar.GetControls()->Add(std::make_unique<CXTPControlComboBox>(), ID_ZOOM);
    m_zoomBox->SetBeginGroup(TRUE);
    for (UINT step = 0; step < std::size(zoomPercents); ++step)
        m_zoomBox->AddString(LoadString(IDS_ZOOM_BASE + step));
    addButton(ID_CLOSE, IDS_CLOSE)->SetBeginGroup(TRUE);
}

void CPreviewWnd::ShowPage(int page)
{
    // RenderPage reads this number and may bring it back into the range of pages, so the buttons
    // are updated only after drawing.
    m_info.m_nCurPage = page;
    DrawPage();
    m_bar.OnUpdateCmdUI();
    ScrollTo({});
}

void CPreviewWnd::DrawPage()
{
    const CWaitCursor waiting;
    // Picture and resolution must change together, since GetSheetSize divides one by the other.
    // 300% gives 288 dots per inch, while 400% would give 384 and is held at 300.
    m_pageDotsPerInch = std::min(GetShownDotsPerInch(), mostDotsPerInch);
    m_page = RenderPage(m_printable, m_info, m_pageDotsPerInch);
}

// Zooms so that the part of the sheet under `fixedPoint` stays there.
void CPreviewWnd::SetZoom(int step, CPoint fixedPoint)
{
    // Has to be measured before the step changes, because GetSheetRect depends on it.
    const CSize onSheet = fixedPoint - GetSheetRect().TopLeft();
    const int before = zoomPercents[m_zoomStep];
    m_zoomStep = std::clamp<int>(step, 0, std::size(zoomPercents) - 1);
    m_zoomBox->SetCurSel(m_zoomStep);
    // Between 400% and 500% the resolution stays at 300, so the old picture is kept and only
    // stretched.
    if (std::min(GetShownDotsPerInch(), mostDotsPerInch) != m_pageDotsPerInch)
        DrawPage();
    // From 50% to 75%, a point 200 pixels into the sheet moves to 300. Scrolling by 200 * 25 / 50
    // = 100 brings it back. ScrollTo limits the result, so near an edge the point can still shift.
    const int growth = zoomPercents[m_zoomStep] - before;
    ScrollTo(m_scrolled + CSize(onSheet.cx * growth / before, onSheet.cy * growth / before));
}

void CPreviewWnd::Scroll(int bar, UINT code, int position)
{
    CPoint offset = m_scrolled;
    // Refers into `offset`, so the other direction keeps its value.
    int& along = bar == SB_HORZ ? offset.x : offset.y;
    const int page = bar == SB_HORZ ? GetViewRect().Width() : GetViewRect().Height();
    if (code == SB_THUMBTRACK || code == SB_THUMBPOSITION)
        along = position;
    else if (code == SB_PAGEUP || code == SB_PAGEDOWN)
        along += code == SB_PAGEUP ? -page : page;
    ScrollTo(offset);
}

void CPreviewWnd::ScrollTo(CPoint offset)
{
    const CSize whole = GetSheetSize() + CSize(2 * sheetMargin, 2 * sheetMargin), view = GetViewRect().Size();
    // The maximum is taken last, so a sheet smaller than the view gets 0 and not a negative
    // offset. With 1088 pixels in a view of 700 the offset ends at 388.
    m_scrolled = {std::max(std::min(offset.x, whole.cx - view.cx), 0),
                  std::max(std::min(offset.y, whole.cy - view.cy), 0)};
    // Windows lets a thumb go up to max - page + 1, here 1087 - 700 + 1 = 388, the same limit as
    // above.
    const SCROLLINFO across{SIF_ALL, 0, whole.cx - 1, view.cx, m_scrolled.x, 0},
        down{SIF_ALL, 0, whole.cy - 1, view.cy, m_scrolled.y, 0};
    SetScrollInfo(SB_HORZ, &across);
    SetScrollInfo(SB_VERT, &down);
    Invalidate(FALSE);
}

CRect CPreviewWnd::GetViewRect() const
{
    // In client coordinates, so the view starts below the bar and not at 0.
    CRect view = GetClientRect();
    view.top = Measure::toolBar;
    return view;
}

int CPreviewWnd::GetShownDotsPerInch() const
{
    return screenDotsPerInch * zoomPercents[m_zoomStep] / 100;
}

CSize CPreviewWnd::GetSheetSize() const
{
    // 3300 dots drawn at 300 per inch and shown at 384 take 4224 pixels. The resolution starts at
    // 1, so this divides by no zero before the first page is drawn.
    const auto onScreen = [&](int dots) { return dots * GetShownDotsPerInch() / m_pageDotsPerInch; };
    return {onScreen(m_page.GetSize().cx), onScreen(m_page.GetSize().cy)};
}

// Returns the sheet's rectangle, in the middle of the view when the sheet fits.
CRect CPreviewWnd::GetSheetRect() const
{
    // Centring a sheet larger than the view would put its corner outside. The margin then sets the
    // corner, and the scroll offset counts from there.
    const CRect view = GetViewRect(), centred = view.Centered(GetSheetSize());
    return {CPoint(std::max(centred.left, view.left + sheetMargin) - m_scrolled.x,
                   std::max(centred.top, view.top + sheetMargin) - m_scrolled.y),
            centred.Size()};
}
