/*
 * Edits a quote table's list through IEditableSymbolRows, without a copy of its own, so each
 * command takes effect in the table at once. Text from the input field is resolved to a symbol, by
 * a search if need be, and Add then puts it at the cursor. Commands that change the list or the
 * cursor end in ShowCursor, which reads the cursor back and sets the label and buttons to match.
 */
#include "market/choosers/SymbolEditDlg.h"

#include "app/symbols/SymbolText.h"
#include "market/choosers/SearchSymbol.h"
#include "platform/resources/Resources.h"

namespace {

constexpr UINT IDD_EDIT_SYMBOLS = 351;
constexpr UINT IDS_SEARCH_SYMBOL = 43610;  // 商品查詢

}  // namespace

// clang-format off
const MessageMap CSymbolEditDlg::s_messages{&CDialog::s_messages, {
    {Command{IDC_CURSOR_UP, IDC_MOVE_DOWN}, &CSymbolEditDlg::OnRowCommand},
    {Command{IDC_SEARCH},                   &CSymbolEditDlg::OnSearch},
    {Command{IDC_ADD_BEFORE, IDC_REPLACE},  &CSymbolEditDlg::OnAddCommand},
}};
// clang-format on

CSymbolEditDlg::CSymbolEditDlg(IEditableSymbolRows& rows, CWnd* owner)
    : CDialog(IDD_EDIT_SYMBOLS, owner)
    , m_rows(rows)
{
}

BOOL CSymbolEditDlg::OnInitDialog()
{
    CDialog::OnInitDialog();
    // m_input has to be attached to its control before the calls below, and before the message
    // handlers read its text.
    m_input.SubclassDlgItem(IDC_INPUT, this);
    m_toolTip.Create(this);
    m_toolTip.AddTool(GetDlgItem(IDC_SEARCH), LoadString(IDS_SEARCH_SYMBOL));
    ShowCursor();
    m_input.SetFocus();
    // FALSE tells Windows to leave the focus where it was just set; TRUE would move it to the
    // default control.
    return FALSE;
}

// Enter in the field adds the symbol when the text names exactly one. Otherwise the search dialog opens, and the symbol
// chosen there only fills the field.
BOOL CSymbolEditDlg::PreTranslateMessage(MSG* message)
{
    // Enter is caught before the dialog's own key handling, which would treat it as the default
    // button. Other keys, and Enter in another control, pass through.
    if (message->message != WM_KEYDOWN || message->wParam != VK_RETURN || !m_input.HasFocus())
        return CDialog::PreTranslateMessage(message);
    if (const std::optional<CString> symbol = ResolveSymbolText(m_input.GetWindowText()))
        Add(IDC_ADD_AFTER, *symbol);
    else
        OnSearch();
    // The key has been dealt with, so it must not be dispatched as well.
    return TRUE;
}

// OK first adds the symbol still in the field. If no symbol is found for the text, the dialog stays open.
void CSymbolEditDlg::OnOK()
{
    // Add empties the field when it succeeds, so text that is still there afterwards means that
    // the search was cancelled.
    if (!m_input.GetWindowText().empty())
        OnAddCommand(IDC_ADD_AFTER);
    if (m_input.GetWindowText().empty())
        CDialog::OnOK();
}

void CSymbolEditDlg::OnRowCommand(UINT id)
{
    switch (id) {
    case IDC_CURSOR_UP: m_rows.CursorUp(); break;
    case IDC_CURSOR_DOWN: m_rows.CursorDown(); break;
    case IDC_DELETE: m_rows.DeleteCursorSymbol(); break;
    case IDC_MOVE_UP: m_rows.MoveSymbolUp(); break;
    case IDC_MOVE_DOWN: m_rows.MoveSymbolDown(); break;
    }
    // The row at the cursor, or its place in the list, may have changed, and with it the buttons
    // that make sense.
    ShowCursor();
}

void CSymbolEditDlg::OnSearch()
{
    // If the search is cancelled the typed text stays. Either way it ends up selected, so that
    // typing replaces it.
    if (const std::optional<CString> symbol = AskForSymbol(this, m_input.GetWindowText()))
        m_input.SetWindowText(GetSymbolInfoText(*symbol).value_or(*symbol));
    m_input.SetSel(0, -1);
    m_input.SetFocus();
}

void CSymbolEditDlg::OnAddCommand(UINT id)
{
    // SearchSymbol opens the search dialog only for unclear text. When that is cancelled, neither
    // the list nor the field changes.
    if (const std::optional<CString> symbol = SearchSymbol(this, m_input.GetWindowText()))
        Add(id, *symbol);
}

void CSymbolEditDlg::Add(UINT command, cstr symbol)
{
    switch (command) {
    case IDC_ADD_BEFORE: m_rows.InsertSymbolBefore(symbol); break;
    case IDC_ADD_AFTER: m_rows.InsertSymbolAfter(symbol); break;
    case IDC_REPLACE: m_rows.ReplaceCursorSymbol(symbol); break;
    }
    // The empty field is ready for the next code, and it is also the sign of success that OnOK
    // looks for.
    m_input.SetWindowText("");
    m_input.SetFocus();
    ShowCursor();
}

void CSymbolEditDlg::ShowCursor()
{
    const IEditableSymbolRows::Cursor cursor = m_rows.GetCursor();
    // An empty symbol means an empty list, which turns off everything that needs a row. A single
    // symbol is both first and last, so it can be deleted or replaced but not moved.
    const bool hasRow = !cursor.symbol.empty();
    const bool hasAbove = hasRow && !cursor.isAtFirst;
    const bool hasBelow = hasRow && !cursor.isAtLast;
    SetDlgItemText(IDC_CURSOR_SYMBOL, GetSymbolInfoText(cursor.symbol).value_or(cursor.symbol));
    EnableDlgItem(IDC_CURSOR_UP, hasAbove);
    EnableDlgItem(IDC_CURSOR_DOWN, hasBelow);
    // Moving a row needs a neighbour and also the list's own order on screen, while the cursor can
    // move under any sorting.
    EnableDlgItem(IDC_MOVE_UP, hasAbove && m_rows.CanMoveSymbols());
    EnableDlgItem(IDC_MOVE_DOWN, hasBelow && m_rows.CanMoveSymbols());
    EnableDlgItem(IDC_DELETE, hasRow);
    EnableDlgItem(IDC_REPLACE, hasRow);
}
