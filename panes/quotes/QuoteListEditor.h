#pragma once

#include "market/choosers/SymbolEditDlg.h"
#include "panes/quotes/QuoteRows.h"

// Edits the symbol list of a quote table at its cursor. It shares ownership of the rows, since the table may close
// while a dialog is open.
class CQuoteListEditor : public IEditableSymbolRows {
public:
    CQuoteListEditor(std::shared_ptr<CQuoteRows> rows, std::function<void()> onChanged);
    CQuoteListEditor(const CQuoteListEditor&) = delete;
    virtual ~CQuoteListEditor();  // saves the list if it was edited

    Cursor GetCursor() const override;
    bool CanMoveSymbols() const override { return m_rows->IsInListOrder(); }

    void CursorUp() override { MoveCursor(-1); }
    void CursorDown() override { MoveCursor(1); }
    void DeleteCursorSymbol() override;
    void MoveSymbolUp() override { MoveSymbol(-1); }
    void MoveSymbolDown() override { MoveSymbol(1); }
    void InsertSymbolBefore(cstr id) override;
    void InsertSymbolAfter(cstr id) override;
    void ReplaceCursorSymbol(cstr id) override;

private:
    CStockList& List() const { return m_rows->GetList(); }
    int Position() const { return m_rows->GetCursorPosition(); }
    void MoveCursor(int rows);
    void MoveSymbol(int rows);
    void ShowEdit(int cursorPosition);

    std::shared_ptr<CQuoteRows> m_rows;
    std::function<void()> m_onChanged;
    bool m_hasEdited = false;
};
