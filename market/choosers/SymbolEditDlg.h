#pragma once

#include "platform/controls/Edit.h"
#include "platform/controls/ToolTipCtrl.h"
#include "platform/dialogs/Dialog.h"

// IEditableSymbolRows: a quote table whose list CSymbolEditDlg edits. The table has a cursor on one symbol; these
// functions move it, or change the list there at once.
class IEditableSymbolRows {
public:
    struct Cursor {
        CString symbol;  // empty when the list has no symbols
        bool isAtFirst = true;
        bool isAtLast = true;
    };

    virtual Cursor GetCursor() const = 0;
    // false while the table is sorted by a column, and does not show the list's own order
    virtual bool CanMoveSymbols() const = 0;

    virtual void CursorUp() = 0;
    virtual void CursorDown() = 0;
    virtual void DeleteCursorSymbol() = 0;
    virtual void MoveSymbolUp() = 0;
    virtual void MoveSymbolDown() = 0;
    virtual void InsertSymbolBefore(cstr id) = 0;
    virtual void InsertSymbolAfter(cstr id) = 0;
    virtual void ReplaceCursorSymbol(cstr id) = 0;

protected:
    ~IEditableSymbolRows() = default;
};

// Edits the list of a quote table row by row. The table saves the list when the dialog has closed.
class CSymbolEditDlg : public CDialog {
public:
    static constexpr UINT IDC_CURSOR_UP = 1101, IDC_CURSOR_DOWN = 1102, IDC_DELETE = 1103, IDC_MOVE_UP = 1104;
    static constexpr UINT IDC_MOVE_DOWN = 1105, IDC_SEARCH = 1106, IDC_ADD_BEFORE = 1107, IDC_ADD_AFTER = 1108;
    static constexpr UINT IDC_REPLACE = 1109, IDC_CURSOR_SYMBOL = 1121, IDC_INPUT = 1122;

    CSymbolEditDlg(IEditableSymbolRows& rows, CWnd* owner);

protected:
    BOOL OnInitDialog() override;
    void OnOK() override;
    BOOL PreTranslateMessage(MSG* message) override;
    const MessageMap& Messages() const override { return s_messages; }
    static const MessageMap s_messages;

private:
    // Messages
    void OnRowCommand(UINT id);
    void OnSearch();
    void OnAddCommand(UINT id);

    void Add(UINT command, cstr symbol);
    void ShowCursor();

    IEditableSymbolRows& m_rows;
    CEdit m_input;
    CToolTipCtrl m_toolTip;
};
