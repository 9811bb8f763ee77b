/*
 * Each edit goes to the symbol list first, at the cursor's position in that list. Only when the
 * list accepts it does ShowEdit hand the new position to the rows and call the owner back. Saving
 * waits for the destructor, so a series of edits is written once.
 */
#include "panes/quotes/QuoteListEditor.h"

CQuoteListEditor::CQuoteListEditor(std::shared_ptr<CQuoteRows> rows, std::function<void()> onChanged)
    : m_rows(std::move(rows))
    , m_onChanged(std::move(onChanged))
{
}

CQuoteListEditor::~CQuoteListEditor()
{
    if (m_hasEdited)
        List().SaveSymbolList();
}

IEditableSymbolRows::Cursor CQuoteListEditor::GetCursor() const
{
    const int row = m_rows->GetCursor();
    // In a table of 5 rows, row 0 gives true and false, and row 4 false and true. An empty table
    // gives true for both.
    return {m_rows->GetSymbolID(row), row <= 0, row >= m_rows->GetCount() - 1};
}

void CQuoteListEditor::DeleteCursorSymbol()
{
    if (List().DeleteSymbol(Position()))
        ShowEdit(CQuoteRows::NONE);
}

void CQuoteListEditor::InsertSymbolBefore(cstr id)
{
    if (List().InsertSymbol(Position(), CStockList::Place::Before, id))
        ShowEdit(std::max(Position(), 0));
}

void CQuoteListEditor::InsertSymbolAfter(cstr id)
{
    if (List().InsertSymbol(Position(), CStockList::Place::After, id))
        ShowEdit(Position() + 1);
}

void CQuoteListEditor::ReplaceCursorSymbol(cstr id)
{
    if (List().ReplaceSymbol(Position(), id))
        ShowEdit(Position());
}

void CQuoteListEditor::MoveCursor(int rows)
{
    m_rows->SetCursor(m_rows->GetCursor() + rows);
    m_rows->RevealCursor();
    m_onChanged();
}

void CQuoteListEditor::MoveSymbol(int rows)
{
    // In another order than the list's, the neighbour in the list is not the neighbour on the
    // screen.
    if (CanMoveSymbols() && List().SwapSymbols(Position(), Position() + rows))
        ShowEdit(Position() + rows);
}

void CQuoteListEditor::ShowEdit(int cursorPosition)
{
    m_hasEdited = true;
    m_rows->OnListEdited(cursorPosition);
    m_onChanged();
}
