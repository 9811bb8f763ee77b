/*
 * Joins an edit field to a symbol search and a drop-down list. An edit starts a search, and a
 * closed list is filled with the recent symbols at once. The result comes later as a message to
 * m_receiver, which rebuilds the rows through ShowRows. Meanwhile m_isSettled tells OnKillFocus
 * whether the text still has to be executed, and m_notEntered holds the typed text until it is
 * entered.
 */
#include "market/symbolbox/SymbolEditComboBox.h"

#include "app/MainFrameInterface.h"
#include "app/RecentSymbols.h"
#include "app/StockMgrUtil.h"
#include "app/settings/SysParam.h"
#include "market/symbolbox/Suggestions.h"
#include "modules/lists/SymbolTableMgr.h"
#include "platform/bars/PaintManager.h"
#include "platform/bars/ToolBar.h"
#include "platform/core/Encoding.h"
#include "platform/drawing/Scoped.h"
#include "platform/resources/Resources.h"

namespace {

constexpr UINT IDS_SHOW_MORE = 60560;  // 顯示更多...
constexpr int mostRows = 20;
constexpr int nameColumnCharacters = 16;
// Measured both for the list's width and for the left edge of the names, so that the two agree.
// The blanks at its end keep a gap before the name.
constexpr std::string_view widestId = "TXO00000M0.TF   ";
constexpr UINT textFormat = DT_SINGLELINE | DT_VCENTER | DT_NOPREFIX | DT_END_ELLIPSIS;

// Returns an empty name without a stock manager or for an unknown symbol. A recent symbol can then
// match by its code alone.
CString NameOf(cstr id)
{
    const SharedAttr symbol = GetStockMgr() ? GetStockMgr()->GetSymbolTableMgr().LookUpSymbol(id) : nullptr;
    return symbol ? symbol->name : CString();
}

}  // namespace

class CVELSymbolEditComboBox::CResultReceiver : public CWnd {
public:
    explicit CResultReceiver(CVELSymbolEditComboBox& box)
        : m_box(box)
    {
        CreateMessageWindow();
    }

protected:
    const MessageMap& Messages() const override { return s_messages; }
    static const MessageMap s_messages;

private:
    void OnSymbolsFound(std::unique_ptr<CSearchResultParam> result)
    {
        // Drops the result of an outdated search: when "23" has become "233", the rows for "23"
        // must not replace those for the new text.
        if (result->text == m_box.m_search.text)
            m_box.ShowRows(result->ids);
    }

    CVELSymbolEditComboBox& m_box;
};

const MessageMap CVELSymbolEditComboBox::CResultReceiver::s_messages{
    &CWnd::s_messages,
    {
        {CSymbolSearchTask::WM_SYMBOLS_FOUND, &CResultReceiver::OnSymbolsFound},
    }};

CVELSymbolEditComboBox::CVELSymbolEditComboBox()
    : CXTPControlComboBox(Kind::Editable)
    , m_receiver(std::make_unique<CResultReceiver>(*this))
{
    SetDropDownItemCount(mostRows);
}

CVELSymbolEditComboBox::~CVELSymbolEditComboBox() = default;

CXTPControlEdit::KeyResult CVELSymbolEditComboBox::OnHookKeyDown(UINT key)
{
    if (key == VK_INSERT || key == VK_F7 || key == VK_F8 || key == VK_F9)
        ShowDropDown(FALSE);
    // Escape gives the text up. Without this flag, leaving the field later would still execute it.
    if (key == VK_ESCAPE)
        m_isSettled = true;
    if (key != VK_DELETE || !m_handsOnDelete)
        return CXTPControlComboBox::OnHookKeyDown(key);
    ShowDropDown(FALSE);
    // The focus has to move first, because the next line sends the key to the window that has the
    // focus by then. Taken keeps the key from the edit field.
    GiveFocusBack();
    PostMessage(HandleOf(CWnd::GetFocus()), WM_KEYDOWN, key);
    return KeyResult::Taken;
}

void CVELSymbolEditComboBox::OnExecute()
{
    // Set before the base class runs: if the focus moves during the call, OnKillFocus must find
    // the text settled, or it would execute a second time.
    m_isSettled = true;
    m_notEntered.clear();  // after Enter the code no longer counts as being typed, even if no symbol has it
    CXTPControlComboBox::OnExecute();
}

void CVELSymbolEditComboBox::OnAdded()
{
    CXTPControlComboBox::OnAdded();
    AllowResizing(GetRecentSymbolMgr().GetSymbolWindowHeight());
}

void CVELSymbolEditComboBox::OnEditChanged()
{
    CXTPControlComboBox::OnEditChanged();
    m_isSettled = false;
    m_wasTypedIn = true;
    // Keeps the text itself, not a flag, because IsBeingTypedIn compares it with what the field
    // shows now.
    m_notEntered = GetEditText();
    // Comes before ShowDropDown, so that a closed list already has its recent symbols when it
    // opens.
    StartSearch();
    if (GetSysParam().RemRecentSymbol && HasFocus())
        ShowDropDown(TRUE, OpenedBy::Typing);
}

void CVELSymbolEditComboBox::OnSetFocus(CWnd* old)
{
    CXTPControlComboBox::OnSetFocus(old);
    m_wasTypedIn = false;
    m_isSettled = false;
    // Selects the text only after the click that brought the focus: the click places the caret, which would undo the
    // selection.
    PostCall(GetEditCtrl()->GetSafeHwnd(), [this] {
        // By the time this call runs, the user may have left the field or begun to type. Selecting
        // everything then would let his next key overwrite what he typed.
        if (HasFocus() && !m_wasTypedIn)
            GetEditCtrl()->SetSel(0, -1);
    });
}

void CVELSymbolEditComboBox::OnKillFocus(CWnd* next)
{
    CXTPControlComboBox::OnKillFocus(next);
    // The user has gone on to another field of this window, so he no longer needs the code that he was typing.
    if (next && next->GetTopLevelWindow() == GetParent()->GetTopLevelWindow())
        m_notEntered.clear();
    // Executes even when nothing was typed, since OnSetFocus clears m_isSettled. Enter and Escape
    // set it and so prevent this.
    if (m_executeOnKillFocus && !m_isSettled)
        OnExecute();
}

void CVELSymbolEditComboBox::OnDropDown()
{
    StartSearch();
}

void CVELSymbolEditComboBox::OnListResized()
{
    GetRecentSymbolMgr().SetSymbolWindowHeight(GetDropDownHeight());
}

bool CVELSymbolEditComboBox::IsRowSelectable(int index) const
{
    return GetListBoxText(index) != Suggestions::SEPARATOR_ROW;
}

void CVELSymbolEditComboBox::DrawRow(CDC& dc, int index, const CRect& rect)
{
    const Theme& theme = GetTheme();
    const CString row = GetListBoxText(index);
    if (row == Suggestions::SEPARATOR_ROW)
        return dc.FillSolidRect(rect.Centered({rect.Width(), 1}), theme.line);
    if (row == Suggestions::MORE_ROW) {
        dc.SetFont(dc.GetFont().WithUnderline());
        dc.SetTextColor(theme.accent);
        dc.DrawText(LoadString(IDS_SHOW_MORE), rect, textFormat | DT_RIGHT);
        return;
    }
    const int nameLeft = rect.left + dc.GetFont().GetTextWidth(widestId);
    // Marks the typed part in one column only: in the code if it occurs there, otherwise in the
    // name. For "台積" the code "2330.TW" has no match, so the name shows it in bold.
    const bool foundInId = DrawWithTypedPart(dc, row, {rect.left, rect.top, nameLeft, rect.bottom}, true);
    dc.SetTextColor(theme.name);
    DrawWithTypedPart(dc, NameOf(row), {nameLeft, rect.top, rect.right, rect.bottom}, !foundInId);
}

void CVELSymbolEditComboBox::OnRowChosen(int index)
{
    if (GetListBoxText(index) != Suggestions::MORE_ROW)
        return CXTPControlComboBox::OnRowChosen(index);
    if (m_onShowMore)
        m_onShowMore();
    else if (IMainFrame* frame = GetMainFrame(GetParent()))
        frame->RequestSymbolSearch();
    OnExecute();
}

void CVELSymbolEditComboBox::StartSearch()
{
    const CFont& font = GetPaintManager().GetRegularFont();
    SetDropDownWidth(font.GetTextWidth(widestId) + nameColumnCharacters * font.GetTextWidth("國"));
    // Must be set before ShowRows and Start: the matching of recent symbols, the bold part and the
    // check for outdated results all read it.
    m_search.text = Trimmed(GetEditText());
    if (m_search.text.empty() || !GetStockMgr())
        return ShowRows({});
    // An open list keeps its old rows until the search ends. Otherwise its height would change twice.
    if (!GetDroppedState())
        ShowRows({});
    m_search.Start(m_receiver->GetSafeHwnd(), GetStockMgr()->GetSymbolTableMgr());
}

void CVELSymbolEditComboBox::ShowRows(const std::vector<CString>& found)
{
    const Suggestions suggestions{m_search.text, m_search.exchangeFilter, NameOf};
    ResetContent();
    for (cstr row : suggestions.Rows(m_showRecent ? GetRecentSymbolMgr().GetSymbols() : std::vector<CString>(), found))
        AddString(row);
}

// Draws `text` with the typed part in bold. False when the typed part was not found in it.
bool CVELSymbolEditComboBox::DrawWithTypedPart(CDC& dc, cstr text, CRect rect, bool mayHighlight) const
{
    // Searches in UTF-32, so that a cut cannot fall inside a character's UTF-8 bytes. With
    // "2330.TW" and "33" typed, `at` is 1 and the parts are "2", "33" and "0.TW". The position
    // found in the search text is used on the original, so ToSearchText must keep the number of
    // characters.
    const std::u32string characters = ToUtf32(text), typed = ToUtf32(ToSearchText(m_search.text));
    const std::size_t at = mayHighlight && !typed.empty() ? ToUtf32(ToSearchText(text)).find(typed) : CString::npos;
    // Moves rect.left past each part, so the parts must be drawn from left to right. The width is
    // measured while the part's own font is still selected, because bold text can be wider.
    const auto draw = [&](cstr part, int weight) {
        const ScopedFont font(dc, dc.GetFont().WithWeight(weight));
        dc.DrawText(part, rect, textFormat);
        rect.left += dc.GetFont().GetTextWidth(part);
    };
    if (at == CString::npos) {
        draw(text, FW_NORMAL);
        return false;
    }
    draw(ToUtf8(characters.substr(0, at)), FW_NORMAL);
    draw(ToUtf8(characters.substr(at, typed.size())), FW_BOLD);
    draw(ToUtf8(characters.substr(at + typed.size())), FW_NORMAL);
    return true;
}
