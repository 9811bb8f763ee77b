/*
 * Shows a web page in a window in one of two ways. If GetScript returns a view, the script engine
 * draws the page and gets the input first; if it returns null, m_page holds rich text, which this
 * code lays out, scrolls, selects and follows links in. A change of look runs from Restyle to
 * Arrange to ScrollTo, which limits the scroll position and has the window painted again. Printing
 * needs PrepareForPaper first: it fills either m_paper or m_sheets, which the other printing
 * methods read.
 */
#include "platform/web/WebViewHost.h"

#include "platform/core/Encoding.h"
#include "platform/core/ScopeExit.h"
#include "platform/drawing/internal/Surface.h"
#include "platform/system/Clipboard.h"
#include "platform/system/Launch.h"
#include "platform/web/internal/ScriptView.h"
#include "platform/web/internal/TextPage.h"
#include "platform/windows/MessageLoop.h"
#include "platform/windows/ScrollBarTrack.h"
#include "platform/windows/WindowPicture.h"

const MessageMap CWebViewHost::s_messages{&CControl::s_messages,
                                          {
                                              {WM_DESTROY, &CWebViewHost::OnDestroy},
                                              {WM_PAPER, &CWebViewHost::PrepareForPaper},
                                              {WM_SIZE, &CWebViewHost::Arrange},
                                              {WM_SETFONT, &CWebViewHost::OnLookChanged},
                                              {WM_SYSCOLORCHANGE, &CWebViewHost::OnLookChanged},
                                              {WM_GETDLGCODE, &CWebViewHost::OnGetDlgCode},
                                              {WM_KEYDOWN, &CWebViewHost::OnKeyDown},
                                              {WM_LBUTTONDOWN, &CWebViewHost::OnLButtonDown},
                                              {WM_MOUSEMOVE, &CWebViewHost::OnMouseMove},
                                              {WM_LBUTTONUP, &CWebViewHost::OnLButtonUp},
                                              {WM_SETCURSOR, &CWebViewHost::OnSetCursor},
                                              {WM_MOUSEWHEEL, &CWebViewHost::OnMouseWheel},
                                              {WM_HSCROLL, &CWebViewHost::OnScroll},
                                              {WM_VSCROLL, &CWebViewHost::OnScroll},
                                          }};

CWebViewHost::CWebViewHost()
    : m_page(std::make_unique<CTextPage>())
{
}

// Defined here and not in the header, because the unique_ptr members can only delete a CTextPage
// where its full definition is known.
CWebViewHost::~CWebViewHost() = default;

void CWebViewHost::SetStyleSheet(cstr css)
{
    if (std::exchange(m_styleSheet, css) != css)
        Restyle();
}

CString CWebViewHost::GetTitle() const
{
    constexpr int maxLength = 1000;  // a window that measures a title of any length can be blocked by it
    return CutToBig5Length(GetScript() ? FromQt(GetScript()->GetTitle()) : m_page->GetTitle(), maxLength);
}

CSize CWebViewHost::GetContentSize() const
{
    return m_page->GetSize();
}

// Both earlier results are dropped first, so a failed attempt leaves nothing old to print. Rich
// text is laid out a second time in a CTextPage of its own, so the page on the screen keeps its
// look and width.
bool CWebViewHost::PrepareForPaper()
{
    constexpr std::chrono::seconds patience{10};  // a page may never answer
    constexpr int widestPaper = 20'000;           // the letters of a wider page could not be read
    constexpr int highestPaper = 1'000'000;
    constexpr int mostLetters = 1'000'000;        // laying out more would hold up the program
    m_page->Select({}, QTextCursor::MoveAnchor);  // no text is marked on paper
    m_paper.reset();
    m_sheets.clear();
    if (GetScript()) {
        // The wait runs a message loop, in which this window can be destroyed. So the handle is
        // kept in a local variable, and IsWindow is tested before any member is read, both in the
        // condition and after the loop.
        const HWND self = GetSafeHwnd();
        m_awaitsPaper = true;
        GetScript()->Call(EngineCall::AskPaper);
        return RunLoopUntil([&] { return !IsWindow(self) || !m_awaitsPaper; }, patience) && IsWindow(self)
               && !m_sheets.empty();
    }
    auto paper = std::make_unique<CTextPage>(m_page->GetSource());
    Theme white = Theme::ForStyle(ThemeStyle::White);
    white.ground = RGB(255, 255, 255);
    paper->SetLook(*GetFont(), white, {});  // the program's own style sheet is for the screen
    // Must come before SetWidth, so that a text that is too long is refused before it is laid out
    // at the paper's width.
    if (paper->characterCount() > mostLetters)
        return false;
    paper->SetWidth(GetClientRect().Width());
    // Qt looks forever for the sheets of a page that is higher than 8 million pixels.
    if (const CSize size = paper->GetSize(); size.cx <= widestPaper && size.cy > 0 && size.cy <= highestPaper)
        m_paper = std::move(paper);
    return m_paper != nullptr;
}

// The name goes into a quoted string within the script, so only ASCII letters, digits and
// underscores are let through: a quote would end the string early. For "show_2" the script begins
// with window['show_2']?.( and does nothing if the page has no such function. True means that the
// call was handed to the view, not that the function exists or has run.
bool CWebViewHost::CallScript(cstr function, const std::vector<CString>& arguments)
{
    // The parameter is an unsigned char because std::isalnum is undefined for negative values,
    // which bytes of Chinese text can have as plain char.
    const auto isOfName = [](unsigned char letter) { return std::isalnum(letter) || letter == '_'; };
    if (!GetScript() || !GetScript()->IsTrusted() || function.empty() || !std::ranges::all_of(function, isOfName))
        return false;
    GetScript()->Call(EngineCall::Run, ToQt(fmt::format("window['{}']?.(...{})", function, JsonOf(arguments))));
    return true;
}

// The source text is put in as it stands, between parentheses that make it an expression to call,
// so it must be one whole function.
void CWebViewHost::RunScriptApart(cstr function, const std::vector<CString>& arguments)
{
    if (GetScript() && GetScript()->IsTrusted())
        GetScript()->Call(EngineCall::RunApart, ToQt(fmt::format("({})(...{})", function, JsonOf(arguments))));
}

bool CWebViewHost::IsEditing() const
{
    return GetScript() && GetScript()->TakesKeys();
}

// The sheets of a page with scripts are all taken to be as large as the first. Its picture is
// decoded again at each call. Without a prepared page the size is zero.
CSize CWebViewHost::GetPaperSize() const
{
    if (m_paper)
        return m_paper->GetSize();
    return m_sheets.empty() ? CSize() : FromQt(QImage::fromData(m_sheets[0], "JPG").size() / DOTS);
}

// The strips lie below each other without gaps: three strips of height 800 begin at 0, 800 and
// 1600. For a page with scripts `height` is ignored, since its sheets were already cut when they
// were made.
std::vector<CRect> CWebViewHost::CutIntoSheets(int height) const
{
    const CSize size(GetPaperSize().cx, m_paper ? std::max(height, 1) : GetPaperSize().cy);
    const int count = m_paper ? m_paper->CutIntoSheets(size.cy) : static_cast<int>(m_sheets.size());
    std::vector<CRect> sheets;
    for (int sheet = 0; sheet < count; ++sheet)
        sheets.emplace_back(CPoint(0, sheet * size.cy), size);
    return sheets;
}

void CWebViewHost::PrintPart(CDC& dc, const CRect& part, CPoint target) const
{
    if (m_paper)
        return m_paper->Draw(dc, CRect(target, part.Size()), part.TopLeft());
    const CSize size = GetPaperSize();
    // Turns the strip's top back into its number: with sheets 1000 high, a top of 2000 is sheet 2.
    // The lower limit of 1 avoids a division by zero when there are no sheets.
    const std::size_t sheet = part.top / std::max(size.cy, 1);
    if (sheet >= m_sheets.size())  // the page was prepared again after CutIntoSheets, and has become shorter
        return;
    const CBitmap picture(std::make_shared<CSurface>(QImage::fromData(m_sheets[sheet], "JPG")));
    dc.DrawBitmap(picture, {target - CSize(part.left, 0), size}, {CPoint(), picture.GetSize()});
}

void CWebViewHost::SetScroll(bool on)
{
    m_hasScrollBars = on;
    Arrange();
}

void CWebViewHost::ScrollTo(CPoint position)
{
    const CSize beyond = m_page->GetSize() - GetClientRect().Size();
    // A page 1000 high in a window 400 high can scroll from 0 to 600. If the page is smaller than
    // the window, the inner std::max makes the limit 0, as std::clamp needs an upper bound that
    // isn't below the lower one.
    m_scroll = {std::clamp(position.x, 0, std::max(beyond.cx, 0)), std::clamp(position.y, 0, std::max(beyond.cy, 0))};
    SetScrollPos(SB_HORZ, m_scroll.x);
    SetScrollPos(SB_VERT, m_scroll.y);
    Invalidate();
}

bool CWebViewHost::HasSelection() const
{
    return GetScript() ? GetScript()->HasSelection() : !GetSelectedText().empty();
}

void CWebViewHost::Copy()
{
    if (GetScript())
        GetScript()->Copy();
    else if (HasSelection())
        SetClipboardText(GetSelectedText());
}

void CWebViewHost::Paste()
{
    if (GetScript())
        GetScript()->Paste();
}

void CWebViewHost::SelectAll()
{
    m_page->SelectAll();
    Invalidate();
}

CString CWebViewHost::GetSelectedText() const
{
    return m_page->GetSelectedText();
}

// A link of the kind Event does nothing here; a derived class can override this method to handle
// it.
void CWebViewHost::OnLinkClicked(const WebLink& link)
{
    if (link.kind == WebLink::Kind::Address && IsWebUrl(link.target))
        Follow(link.target);
    else if (link.kind == WebLink::Kind::Address)
        OpenDefaultBrowser(link.target);
    else if (link.kind == WebLink::Kind::Place)
        ScrollTo({0, m_page->FindPlace(link.target)});
}

void CWebViewHost::Restyle()
{
    m_page->SetLook(*GetFont(), GetPageTheme(m_page->FollowsStyle()), m_styleSheet);
    Arrange();
}

std::optional<WebLink> CWebViewHost::LinkAt(CPoint point) const
{
    return m_page->LinkAt(point + m_scroll);
}

void CWebViewHost::Paint(CDC& dc)
{
    if (GetScript())
        GetScript()->Draw(dc);
    else
        m_page->Draw(dc, GetClientRect(), m_scroll);
    if ((IsPageLeaving() || (GetScript() && GetScript()->IsSilent())) && !IsOnPaper(dc))
        DrawWaiting(dc);
}

// While a loading text hides the script view, GetScript is null, so input goes to the handlers for
// rich text.
LRESULT CWebViewHost::WindowProc(UINT message, WPARAM wParam, LPARAM lParam)
{
    if (GetScript() && GetScript()->TakeInput({GetSafeHwnd(), message, wParam, lParam}))
        return TRUE;
    return CControl::WindowProc(message, wParam, lParam);
}

void CWebViewHost::OnDestroy()
{
    // Comes first because it still uses m_script, to close its message. It also stops the worker
    // thread and replaces the load token, so that steps already posted are dropped.
    StopLoading();
    m_script = nullptr;
    m_views = {};
    Default();
}

void CWebViewHost::OnLookChanged()
{
    Default();
    Restyle();
}

UINT CWebViewHost::OnGetDlgCode()
{
    // Arrow keys are wanted for scrolling. While the user types into a field, the page needs the
    // other keys too, or a dialog would take Tab, Enter and Escape for itself.
    return DLGC_WANTARROWS | (IsEditing() ? DLGC_HASSETSEL | DLGC_WANTALLKEYS | DLGC_WANTCHARS : 0);
}

void CWebViewHost::OnKeyDown(UINT key)
{
    if (key == 'C' && GetKeyState(VK_CONTROL) < 0)
        return Copy();
    if (const std::optional<UINT> code = ScrollCodeOf(key))
        SendMessage(WM_VSCROLL, *code);
    else if (key == VK_LEFT || key == VK_RIGHT)
        SendMessage(WM_HSCROLL, key == VK_LEFT ? SB_LINELEFT : SB_LINERIGHT);
    else
        Default();
}

void CWebViewHost::OnLButtonDown(UINT, CPoint point)
{
    // Remembers the link for OnLButtonUp and sets the start of a selection. The capture lets a
    // drag go on outside the window, and tells OnMouseMove that one is under way.
    m_pressedLink = LinkAt(point);
    m_page->Select(point + m_scroll, QTextCursor::MoveAnchor);
    Invalidate();
    SetCapture();
}

void CWebViewHost::OnMouseMove(UINT, CPoint point)
{
    if (!HasCapture())
        return;
    m_page->Select(point + m_scroll, QTextCursor::KeepAnchor);
    Invalidate();
}

void CWebViewHost::OnLButtonUp(UINT, CPoint point)
{
    ReleaseCapture();
    const std::optional<WebLink> link = std::exchange(m_pressedLink, {});
    // It counts as a click only if the button went down and up on an equal link and no text was
    // selected in between.
    if (link && link == LinkAt(point) && GetSelectedText().empty())
        // A page that could not be loaded shows a text with a single link, which tries again.
        m_succeeded ? OnLinkClicked(*link) : Reload();
}

BOOL CWebViewHost::OnSetCursor(CWnd*, UINT hitTest)
{
    CPoint point = GetCursorPos();
    ScreenToClient(&point);
    if (hitTest != HTCLIENT || (!GetScript() && !LinkAt(point)))
        return static_cast<BOOL>(Default());
    SetCursor(LoadCursor(IsPageLeaving() ? IDC_APPSTARTING : GetScript() ? GetScript()->GetCursorId() : IDC_HAND));
    return TRUE;
}

BOOL CWebViewHost::OnMouseWheel(UINT flags, short delta)
{
    constexpr int linesPerNotch = 3;
    // A notch forward, 120, gives -120 * 3 * 24 / 120 = -72 pixels, which is upwards. Multiplying
    // first keeps the small steps of fine wheels: 40 gives -24, where dividing first would give 0.
    const int pixels = -delta * linesPerNotch * LINE_PIXELS / WHEEL_DELTA;
    ScrollTo(m_scroll + (flags & MK_SHIFT ? CSize(pixels, 0) : CSize(0, pixels)));
    return TRUE;
}

void CWebViewHost::OnScroll(UINT code, UINT position)
{
    const bool isAcross = GetCurrentMessage()->message == WM_HSCROLL;
    const CSize room = GetClientRect().Size();
    // A page step leaves one line of the old view visible: 376 pixels in a window of 400. In a
    // tiny window it is still a whole line.
    const int page = std::max((isAcross ? room.cx : room.cy) - LINE_PIXELS, LINE_PIXELS);
    int& place = isAcross ? m_scroll.x : m_scroll.y;
    // The position may pass the end of the page here, as INT_MAX sets no real limit; ScrollTo
    // brings it back into range.
    place = ScrollPositionAfter(code, place, static_cast<int>(position), LINE_PIXELS, page, INT_MAX);
    ScrollTo(m_scroll);
}

// Arranges in several passes: a scroll bar that comes or goes changes the width, and so the need for the other bar.
void CWebViewHost::Arrange()
{
    constexpr int passes = 3;
    // Setting a scroll bar can send WM_SIZE, which would call this method again from within
    // itself. Before the window exists there is nothing to arrange.
    if (m_isArranging || !GetSafeHwnd())
        return;
    const ScopedValue arranging(m_isArranging, true);
    for (int pass = 0; pass < passes; ++pass) {
        const CSize room = GetClientRect().Size();
        m_page->SetWidth(room.cx);
        // A page with scripts has scroll bars of its own.
        const CSize content = m_hasScrollBars && !GetScript() ? m_page->GetSize() : CSize();
        // nMax is the last position, not the count: 1000 pixels run from 0 to 999. Windows hides a
        // bar whose page covers the whole range, so the empty size, with an nMax of -1, shows
        // none.
        const SCROLLINFO across{.fMask = SIF_RANGE | SIF_PAGE, .nMax = content.cx - 1, .nPage = room.cx};
        const SCROLLINFO down{.fMask = SIF_RANGE | SIF_PAGE, .nMax = content.cy - 1, .nPage = room.cy};
        SetScrollInfo(SB_HORZ, &across);
        SetScrollInfo(SB_VERT, &down);
        if (GetClientRect().Size() == room)
            break;
    }
    // The new layout may be shorter than the old one, so the scroll position is limited again.
    ScrollTo(m_scroll);
    for (const auto& view : {m_script, m_nextView}) {
        if (view)
            view->Arrange();
    }
}
