/*
 * Draws text pages itself on a grid of character cells, with a box above for typing a page number.
 * LoadGroups collects the pages that may be opened and the lines of the index; GoToTypedPage
 * checks the input against them and subscribes through the base class. Redisplay then copies the
 * page, or the index if there is none, into m_shown. Arrange works out the scroll ranges and
 * m_grid from it, and OnPaint draws from these two.
 */
#include "app/StockMgrUtil.h"
#include "app/symbols/SymbolText.h"
#include "modules/common/Messages.h"
#include "modules/lists/SymbolListMgr.h"
#include "modules/quotes/Connection.h"
#include "modules/quotes/Directory.h"
#include "modules/utility/TextUtil.h"
#include "panes/textpages/TextViewWnd.h"
#include "platform/controls/Edit.h"
#include "platform/core/Encoding.h"
#include "platform/drawing/Scoped.h"
#include "platform/drawing/Theme.h"
#include "platform/resources/Resources.h"
#include "platform/windows/ScrollBarTrack.h"
#include "platform/windows/WindowDC.h"
#include "ui/style/ColorSet.h"
#include "ui/style/FontMgr.h"

namespace {

constexpr UINT IDS_TELE_PAGES = 37001;       // 港股資訊頁
constexpr UINT IDS_BAD_PAGE_NUMBER = 37005;  // 商品代碼錯誤
constexpr UINT IDC_PAGE_NUMBER = 6503;

// Smaller pages are laid out as if they had this size, so the grid does not shrink with a short
// text.
constexpr int leastRows = 23, leastColumns = 80;
// The input limit leaves room for four digits with their suffix, 7 characters.
constexpr int gap = 6, scrollStep = 6, editWidth = 120, longestInput = 8;
constexpr int frameColor = 70;
constexpr std::size_t pageDigits = 4;
const CString exchangeSuffix = ".HK";
const CString indexPage = "9999" + exchangeSuffix;

// Returns the symbol of a page: "0123.HK" for the typed text "123" or "123.hk". Empty if `text` is no page number.
CString NormalizePage(CString text)
{
    // The suffix is removed in any case of letters and added again below in capitals.
    if (EndsWithNoCase(text, exchangeSuffix))
        text.resize(text.size() - exchangeSuffix.size());
    // Nothing but one to four digits passes: "12345", "12a" and a lone ".HK" all give an empty
    // result.
    const bool isNumber =
        !text.empty() && text.size() <= pageDigits && text.find_first_not_of("0123456789") == CString::npos;
    return isNumber ? CString(CString(pageDigits - text.size(), '0') + text + exchangeSuffix) : CString();
}

// The text pages of Hong Kong, by the number that the user types. If there is no such page, the window lists those
// that exist.
class CTeleViewWnd : public CTextViewWnd {
public:
    BOOL CanPrint(UINT) const override { return FALSE; }
    BOOL PreTranslateMessage(MSG* message) override;

private:
    void CreateContent() override;
    void Redisplay() override;
    const MessageMap& Messages() const override { return s_messages; }
    static const MessageMap s_messages;

    void OnPaint();
    void OnSetFocus() { m_edit.SetFocus(); }
    void OnScroll(UINT code, UINT position);
    void OnQuoteEvent(int event, const NyDNotify* notice);

    void LoadGroups();
    void GoToTypedPage();
    void Arrange();
    static const CFontRef& Font() { return GetFontMgr().GetFontBySize(0); }

    // The pages that GoToTypedPage accepts. It always includes indexPage, even if no group lists
    // it.
    std::set<CString> m_listedPages;
    // The lines to show while there is no page: headings of groups, each followed by its pages.
    std::vector<CString> m_index;
    FixPage m_shown;
    // In client coordinates with the scroll positions already taken off, so OnPaint needs no
    // offset of its own.
    CRect m_grid;
    CEdit m_edit;
};

const MessageMap CTeleViewWnd::s_messages{&CTextViewWnd::s_messages,
                                          {
                                              {WM_PAINT, &CTeleViewWnd::OnPaint},
                                              {WM_SIZE, &CTeleViewWnd::Arrange},
                                              {WM_SETFOCUS, &CTeleViewWnd::OnSetFocus},
                                              {WM_HSCROLL, &CTeleViewWnd::OnScroll},
                                              {WM_VSCROLL, &CTeleViewWnd::OnScroll},
                                              {WM_QUOTE_EVENT, &CTeleViewWnd::OnQuoteEvent},
                                          }};

const ModuleView<CTeleViewWnd> teleView{3, IDS_TELE_PAGES};

// The focus is in the edit box, so Enter and the function keys are caught here before they reach
// it. Enter is always reported as handled; other keys go on to the box.
BOOL CTeleViewWnd::PreTranslateMessage(MSG* message)
{
    if (message->message != WM_KEYDOWN)
        return CWnd::PreTranslateMessage(message);
    const auto key = static_cast<UINT>(message->wParam);
    if (key == VK_RETURN)
        GoToTypedPage();
    return key == VK_RETURN || (key >= VK_F1 && key <= VK_F12 && TranslateFunctionKey(key));
}

void CTeleViewWnd::CreateContent()
{
    m_edit.Create(WS_CHILD | WS_VISIBLE | WS_BORDER, {}, this, IDC_PAGE_NUMBER);
    m_edit.SetLimitText(longestInput);
    // Must be done before InitialUpdate subscribes, because the first Redisplay may already need
    // the index.
    LoadGroups();
}

void CTeleViewWnd::Redisplay()
{
    // Without a page the index is shown, and without an index a single line with a notice.
    m_shown = GetPage().value_or(
        FixPage{leastColumns, m_index.empty() ? std::vector{LoadString(IDS_NO_TEXT_PAGE)} : m_index});
    Arrange();
}

// Draws each character into a cell of its own, so that columns line up in any font. A Chinese character takes two
// cells.
void CTeleViewWnd::OnPaint()
{
    CPaintDC dc(this);
    const CColorSet& colors = *GetFrameColorSet(this);
    dc.FillSolidRect(GetClientRect(), colors.GetColor(Color::BG));
    // A negative deflation enlarges the rectangle, so both frames lie outside the text, within the
    // gap around it.
    for (const int distance : {1, 2})
        dc.Draw3dRect(m_grid.Deflated(-distance, -distance), colors.GetColor(frameColor), colors.GetColor(frameColor));

    const ScopedFont font(dc, Font().GetFont());
    dc.SetBkMode(TRANSPARENT);
    dc.SetTextColor(colors.GetColor(Color::Text));
    const CRect edit = m_edit.GetRectInParent();
    CRect label(m_grid.left, edit.top, edit.left - gap, edit.bottom);
    dc.DrawText(LoadString(IDS_TELE_PAGES), &label, DT_RIGHT | DT_SINGLELINE | DT_VCENTER);
    for (int y = m_grid.top; cstr line : m_shown.lines) {
        for (int x = m_grid.left; const char32_t character : ToUtf32(line)) {
            // A space is not drawn but still takes its cell.
            if (character != ' ')
                dc.TextOut(x, y, ToUtf8(character));
            // Characters beyond ASCII count as two cells. After "A" in cell 0, a Chinese character
            // fills cells 1 and 2, and the next one starts at 3.
            x += (character < 0x80 ? 1 : 2) * Font().GetDigitWidth();
        }
        y += Font().GetHeight();
    }
}

void CTeleViewWnd::OnScroll(UINT code, UINT position)
{
    // One handler serves both bars, and only the current message tells which of them was moved.
    const int bar = GetCurrentMessage()->message == WM_HSCROLL ? SB_HORZ : SB_VERT, last = GetScrollLimit(bar);
    SetScrollPos(bar, ScrollPositionAfter(code, GetScrollPos(bar), static_cast<int>(position), scrollStep, last, last));
    // Scrolling moves the edit box too, so everything is placed again instead of shifting the
    // picture.
    Arrange();
}

void CTeleViewWnd::OnQuoteEvent(int event, const NyDNotify* notice)
{
    // The base class goes first with news about the page itself; a change of groups is handled in
    // addition.
    CTextViewWnd::OnQuoteEvent(event, notice);
    if (event == NyDEvent::GroupChange || event == NyDEvent::GroupTypeChange) {
        LoadGroups();
        Redisplay();
    }
}

void CTeleViewWnd::LoadGroups()
{
    // Both collections are built from scratch, so pages that have left the groups can no longer be
    // opened. A page in two groups appears twice in the index but once in the set.
    m_listedPages = {indexPage};
    m_index.clear();
    for (const SymbolGroup& category : GetStockMgr()->GetSymbolListMgr().GetGroups(GroupClass::TextPages)) {
        for (const SymbolGroup& group : category.groups) {
            m_index.push_back(category.name + " - " + group.name);
            for (cstr id : group.symbols) {
                m_listedPages.insert(id);
                m_index.push_back("  " + GetSubstringBefore(id, ".") + "  " + GetSymbolDisplayText(id));
            }
        }
    }
}

void CTeleViewWnd::GoToTypedPage()
{
    const CString typed = Trimmed(m_edit.GetWindowText()), page = NormalizePage(typed);
    // Selects the whole input, so that the next number typed replaces it.
    m_edit.SetSel(0, -1);
    // A well-formed number is refused as well if no group lists it. Empty input does nothing.
    if (m_listedPages.contains(page))
        Subscribe(page);
    else if (!typed.empty())
        ShowMessageBoxById(this, IDS_BAD_PAGE_NUMBER);
}

// Centres the page in the window. A page that does not fit can be scrolled.
void CTeleViewWnd::Arrange()
{
    const CSize grid(std::max(m_shown.columns, leastColumns) * Font().GetDigitWidth(),
                     std::max(static_cast<int>(m_shown.lines.size()), leastRows) * Font().GetHeight());
    // The three vertical gaps lie above the edit box, between it and the grid, and below the grid.
    const CSize content = grid + CSize(2 * gap, Measure::control + 3 * gap);
    const auto place = [&](int bar, int extent, int room) {
        // The range includes its last value, hence extent - 1. An extent of 700 in a room of 500
        // can then be scrolled to 200 at most.
        const SCROLLINFO info{.fMask = SIF_RANGE | SIF_PAGE, .nMax = extent - 1, .nPage = std::max(room, 1)};
        SetScrollInfo(bar, &info);
        // Read after SetScrollInfo, which pulls the position back into the new range when the
        // window grows. At position 200 the content starts at -200; with a room of 900 for 700 it
        // starts at 100.
        return std::max((room - extent) / 2, 0) - GetScrollPos(bar);
    };
    const int left = place(SB_HORZ, content.cx, GetClientRect().Width());
    // The height is taken only now because a horizontal bar that has just appeared reduces it.
    const int top = place(SB_VERT, content.cy, GetClientRect().Height());
    m_grid = {CPoint(left + gap, top + Measure::control + 2 * gap), grid};
    m_edit.MoveWindow(m_grid.right - editWidth, top + gap, editWidth, Measure::control);
    Invalidate();
}

}  // namespace
