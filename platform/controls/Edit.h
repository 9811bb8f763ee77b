#pragma once

#include "platform/controls/EditText.h"
#include "platform/controls/RowView.h"

constexpr DWORD ES_LEFT = 0, ES_CENTER = 0x1, ES_RIGHT = 0x2, ES_MULTILINE = 0x4, ES_UPPERCASE = 0x8,
                ES_LOWERCASE = 0x10;
constexpr DWORD ES_PASSWORD = 0x20, ES_NOHIDESEL = 0x100, ES_READONLY = 0x800, ES_WANTRETURN = 0x1000,
                ES_NUMBER = 0x2000, ES_NOIME = 0x4000;
// Every edit scrolls to its caret. A multi-line edit wraps its lines at the right edge unless it has ES_AUTOHSCROLL.
constexpr DWORD ES_AUTOVSCROLL = 0x40, ES_AUTOHSCROLL = 0x80;

constexpr int EN_SETFOCUS = 0x100, EN_KILLFOCUS = 0x200, EN_CHANGE = 0x300, EN_UPDATE = 0x400, EN_MAXTEXT = 0x501;

// A field of one or more lines. Positions count the bytes of its UTF-8 text, as those of CString do.
class CEdit : public CRowView {
public:
    using CWnd::GetWindowText;
    CString GetWindowText() const override { return m_text.Get(); }
    int GetWindowTextLength() const { return m_text.Get().GetLength(); }

    // The most that the user can enter, in Big5 bytes; 0: no limit.
    void SetLimitText(int big5Length) { m_limit = big5Length; }
    void LimitText(int big5Length) { SetLimitText(big5Length); }
    void SetReadOnly(BOOL readOnly = TRUE);
    void SetCueBanner(cstr hint);    // shown while the field is empty
    void SetWrongEntry(bool wrong);  // shows by the field's border that the entry is wrong, until the text changes
    bool IsWrongEntry() const { return m_wrong; }

    // SetSel selects the text from `start` to `end`. (0, -1) selects all, a `start` of -1 nothing.
    void SetSel(int start, int end, BOOL noScroll = FALSE);
    void GetSel(int& start, int& end) const;
    // puts `text` in place of the selection, even in a read-only field
    void ReplaceSel(cstr text, BOOL canUndo = FALSE);
    void AppendText(cstr text);  // adds `text` at the end, and scrolls there

    int GetLineCount() const { return CountRows(); }
    int LineFromChar(int position = -1) const;  // returns the line that contains `position`; -1 means the caret
    int LineIndex(int line) const;              // returns the position where the line begins; -1: there is no such line
    CString GetLine(int line) const;
    void ScrollCaret();
    CPoint PosFromChar(int position) const;
    int CharFromPos(CPoint point) const;

    // A password can be neither cut nor copied.
    void Cut();
    void Copy();
    void Paste();
    void Clear();
    BOOL CanUndo() const { return IsEditable() && m_text.CanUndo(); }
    void Undo();
    void Redo();

protected:
    int CountRows() const override { return static_cast<int>(m_lines.size()); }
    int MeasureRow(int row) const override;
    void DrawRow(CDC& dc, int row, const CRect& rect) override;
    CRect GetRowsArea() const override;
    int GetContentWidth() const override { return m_contentWidth; }
    bool HasScrollBar(int bar) const override;
    void Paint(CDC& dc) override;
    COLORREF GetBorderColor() const override;
    BOOL PreCreateWindow(CREATESTRUCT& cs) override;
    void PreSubclassWindow() override;
    const MessageMap& Messages() const override { return s_messages; }
    static const MessageMap s_messages;

    // Messages
    LRESULT OnSetText(WPARAM, LPARAM text);
    LRESULT OnSetFont(WPARAM, LPARAM);
    void OnSize(UINT type, int cx, int cy);
    void OnSetFocus(CWnd* old);
    void OnKillFocus(CWnd* next);
    void OnTimer(UINT_PTR id);
    // Handlers of the user's input, defined in EditInput.cpp.
    LRESULT OnGetDlgCode(WPARAM key, LPARAM);
    void OnChar(UINT character, UINT repeat, UINT flags);
    void OnKeyDown(UINT key, UINT repeat, UINT flags);
    void OnLButtonDown(UINT flags, CPoint point);
    void OnLButtonDblClk(UINT flags, CPoint point);
    void OnMouseMove(UINT flags, CPoint point);
    void OnLButtonUp(UINT flags, CPoint point);
    void OnMButtonDown(UINT flags, CPoint point);
    void OnContextMenu(CWnd* clicked, CPoint screen);

private:
    bool IsEditable() const { return !HasStyle(ES_READONLY) && IsWindowEnabled(); }
    bool CanCopy() const { return m_text.GetSelection().GetLength() > 0 && !HasStyle(ES_PASSWORD); }
    void SelectAll();
    void OfferSelection() const;
    void PasteText(CString text);
    void Enter(CString text);
    void Erase(int towards);
    std::optional<int> CaretAfterKey(UINT key) const;
    bool RunShortcut(UINT key);
    void MoveCaret(int position, bool extend);
    void TextChanged();
    void CaretMoved();
    void LayOut();
    CString GetShownText(TextRange range) const;
    int GetShownWidth(TextRange range) const { return GetFont()->GetTextWidth(GetShownText(range)); }
    int GetLineLeft(int line) const;
    CRect GetCaretRect() const;
    void DrawComposingLine(CDC& dc, TextRange line, CPoint at, cstr composition);

    CEditText m_text;
    std::vector<TextRange> m_lines{{}};
    int m_contentWidth = 0;
    // Big5 bytes: a paste by mistake can hold megabytes, and each blink of the caret would draw them all.
    int m_limit = 30'000;
    CString m_hint;
    bool m_wrong = false;
    bool m_caretLit = false;
    std::chrono::steady_clock::time_point m_doubleClickedAt;
};
