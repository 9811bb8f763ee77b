/*
 * Shows one news item as a title bar with three buttons above a page of text. ShowNews hands the
 * item to the page, which then holds it, and painting, copying and the context menu ask the page
 * for it. The title bar's height follows from the font, so SetFonts lays out the children again
 * before it passes the new look to the page. The buttons send their commands to this window. Pin
 * and mail are dealt with here, while close is sent on to the parent, which decides what happens.
 */
#include "panes/news/NewsDetailWnd.h"

#include "app/MainFrameInterface.h"
#include "panekit/framework/PaneFrame.h"
#include "platform/resources/Resources.h"
#include "platform/system/Clipboard.h"
#include "platform/windows/WindowDC.h"
#include "ui/style/ColorSet.h"

namespace {

constexpr UINT IDS_PIN = 43691;    // 固定內文
constexpr UINT IDS_MAIL = 47351;   // 寄給朋友
constexpr UINT IDS_CLOSE = 47355;  // 關閉視窗
constexpr UINT IDB_BUTTONS = 9425;
constexpr UINT IDM_TEXT = 9560;
constexpr UINT ID_PIN = 9078, ID_PAGE = 9081, ID_MAIL = 9085, ID_COPY = 9561, ID_SELECT_ALL = 9562;
constexpr int PICTURE_WIDTH = 16;
constexpr int BUTTON_COUNT = 3;
constexpr int TEXT_MARGIN = 4;

}  // namespace

const MessageMap CNewsDetailWnd::s_messages{&CWnd::s_messages,
                                            {
                                                {WM_PAINT, &CNewsDetailWnd::OnPaint},
                                                {WM_SIZE, &CNewsDetailWnd::OnSize},
                                                {WM_CONTEXTMENU, &CNewsDetailWnd::OnContextMenu},
                                                {Command{ID_CLOSE}, &CNewsDetailWnd::OnClose},
                                                {Command{ID_PIN}, &CNewsDetailWnd::OnPin},
                                                {Command{ID_MAIL}, &CNewsDetailWnd::OnMail},
                                                {Command{ID_COPY}, &CNewsDetailWnd::OnCopy},
                                                {Command{ID_SELECT_ALL}, &CNewsDetailWnd::OnSelectAll},
                                                {WM_COLOR_SET_CHANGED, &CNewsDetailWnd::ApplyLook},
                                            }};

// The window is created without WS_VISIBLE, so its owner has to show it. The page and the tooltips
// must exist before the lines below use them; if one of them fails, so does the whole call.
BOOL CNewsDetailWnd::Create(CWnd* parent, UINT id)
{
    if (!CWnd::Create(nullptr, "", WS_CHILD | WS_CLIPCHILDREN, {}, parent, id) || !m_page.Create(this, ID_PAGE)
        || !m_tips.Create(this))
        return FALSE;
    m_page.SetNoFocus(true);
    const std::tuple<CVELIconButton*, UINT, UINT> buttons[BUTTON_COUNT] = {
        {&m_mail, ID_MAIL, IDS_MAIL}, {&m_pin, ID_PIN, IDS_PIN}, {&m_close, ID_CLOSE, IDS_CLOSE}};
    // The position in the array is also the picture's index in the bitmap: mail 0, pin 1, close 2.
    // OnSize places the buttons from left to right in the same order.
    for (int image = 0; const auto& [button, command, tipId] : buttons) {
        button->SetNoFocus();
        button->Create("", WS_CHILD | WS_VISIBLE, {}, this, command);
        button->InitBitmap(IDB_BUTTONS, PICTURE_WIDTH, image++);
        m_tips.AddWindowTool(button, LoadString(tipId));
    }
    // The tool for the window itself gets no text yet; ShowNews sets it to the title, which may be
    // cut off in the bar.
    m_tips.AddWindowTool(this);
    return TRUE;
}

void CNewsDetailWnd::SetFonts(const CFontSize& fonts)
{
    m_fonts = fonts;
    OnSize();
    ApplyLook();
}

void CNewsDetailWnd::SetFocusMark(bool hasFocus)
{
    m_hasFocusMark = hasFocus;
    Invalidate();
}

void CNewsDetailWnd::ShowNews(NewsItemPtr item)
{
    // The title has to be read first, because the next line moves the item away.
    m_tips.UpdateTipText(item ? item->title : CString(), this);
    m_page.ShowNews(std::move(item));
    Invalidate();
}

int CNewsDetailWnd::GetMinHeight() const
{
    // With a font 18 high this gives max(18, 16) + 4 = 22; a font below 16 still leaves room for
    // the pictures.
    return std::max(m_fonts.GetFont(FontKind::Text).GetHeight(), PICTURE_WIDTH) + TEXT_MARGIN;
}

// The clipboard keeps its content when nothing is selected. OnCopy relies on the false to copy the
// whole text instead.
bool CNewsDetailWnd::CopySelection()
{
    const CString text = m_page.GetSelectedText();
    if (!text.empty())
        SetClipboardText(text);
    return !text.empty();
}

void CNewsDetailWnd::OnPaint()
{
    CPaintDC dc(this);
    const CColorSet& colors = *GetFrameColorSet(this);
    const auto* frame = FindAncestor<CPaneFrame>();
    // An inactive frame outranks the focus mark, so the mark shows only while the pane's frame is
    // active, or when there is no frame at all.
    const int ground = frame && !frame->IsActiveFrame() ? Color::NewsNoFocus
                       : m_hasFocusMark                 ? Color::NewsFocus
                                                        : Color::NewsDetailTitle;
    dc.FillSolidRect(GetClientRect(), colors.GetColor(ground));
    if (!m_page.GetItem())
        return;
    dc.SetFont(m_fonts.GetFont(FontKind::Text).GetFont());
    dc.SetBkMode(TRANSPARENT);
    dc.SetTextColor(colors.GetColor(Color::Text));
    dc.DrawText(m_page.GetItem()->title, GetTitleRect(), DT_SINGLELINE | DT_VCENTER | DT_NOPREFIX | DT_END_ELLIPSIS);
}

void CNewsDetailWnd::OnSize()
{
    const int side = GetMinHeight();
    // Each button starts where the one before it ends. With a width of 300 and a side of 22 the
    // title ends at 234, the buttons start at 234, 256 and 278, and the last one ends at 300.
    for (int left = GetTitleRect().right; CVELIconButton * button : {&m_mail, &m_pin, &m_close})
        button->MoveWindow(std::exchange(left, left + side), 0, side, side);
    // The maximum keeps the page's height at zero, not below it, when the window is lower than its
    // title bar.
    m_page.MoveWindow({0, side, GetClientRect().right, std::max(GetClientRect().bottom, side)});
}

void CNewsDetailWnd::OnContextMenu(CWnd*, CPoint screenPoint)
{
    if (m_page.GetItem() && m_page.GetWindowRect().PtInRect(screenPoint))
        CMenu::LoadPopup(IDM_TEXT).TrackPopupMenu(TPM_RIGHTBUTTON, screenPoint.x, screenPoint.y, this);
    else
        Default();
}

// Copies the selected text, or the whole text when nothing is selected.
void CNewsDetailWnd::OnCopy()
{
    if (!CopySelection())
        SetClipboardText(PlainTextOf(m_page.GetText()));
}

void CNewsDetailWnd::ApplyLook()
{
    const CColorSet& colors = *GetFrameColorSet(this);
    cstr face = m_fonts.GetTextFace();
    m_page.SetLook({colors.GetColor(Color::NewsContentBG), colors.GetColor(Color::Text),
                    colors.GetColor(Color::SymbolIDText),
                    face.empty() ? CFontMgr2::GetDefaultFace(FontKind::Text) : face, m_fonts.GetSize()});
    Invalidate();
}

CRect CNewsDetailWnd::GetTitleRect() const
{
    return {TEXT_MARGIN, 0, GetClientRect().right - BUTTON_COUNT * GetMinHeight(), GetMinHeight()};
}
