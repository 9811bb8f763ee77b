#pragma once

#include "market/SymbolSearchTask.h"
#include "platform/bars/ControlComboBox.h"

// CVELSymbolEditComboBox: the field for a symbol's code or name. While the user types, its list offers recent symbols
// at once, and further symbols as a worker thread finds them. After an entry the owner gets CBN_XTP_EXECUTE. It then
// reads GetEditText and lets the main frame look up that text.
class CVELSymbolEditComboBox : public CXTPControlComboBox {
public:
    CVELSymbolEditComboBox();
    ~CVELSymbolEditComboBox() override;

    // What the list offers: recent symbols or only what was found, in which order (numbers of exchanges), and from
    // which exchanges (suffixes). Both lists are joined with ","; an empty one means the user's own order, or all
    // exchanges.
    void SetShowRecent(bool show) { m_showRecent = show; }
    void SetExchangeOrder(cstr numbers) { m_search.exchangeOrder = numbers; }
    void SetExchangeFilter(cstr suffixes) { m_search.exchangeFilter = suffixes; }

    void SetExecuteOnKillFocus(bool execute) { m_executeOnKillFocus = execute; }
    // With `handsOn`, the Delete key does not change the typed text, but goes on to the window that had the focus
    // before.
    void SetHandsOnDelete(bool handsOn) { m_handsOnDelete = handsOn; }
    // IsBeingTypedIn is true while the box has the focus and shows a code that the user has typed but not entered.
    bool IsBeingTypedIn() const { return HasFocus() && !m_notEntered.empty() && GetEditText() == m_notEntered; }

    // m_onShowMore is called when the user picks the row "more". CBN_XTP_EXECUTE follows, and its receiver should then
    // open the search dialog. If m_onShowMore is not set, the main frame is asked to open it.
    std::function<void()> m_onShowMore;

    KeyResult OnHookKeyDown(UINT key) override;
    void OnExecute() override;
    void OnAdded() override;

protected:
    void OnEditChanged() override;
    void OnSetFocus(CWnd* old) override;
    void OnKillFocus(CWnd* next) override;
    void OnDropDown() override;
    void OnListResized() override;
    bool IsRowSelectable(int index) const override;
    void DrawRow(CDC& dc, int index, const CRect& rect) override;
    void OnRowChosen(int index) override;

private:
    class CResultReceiver;

    void StartSearch();
    void ShowRows(const std::vector<CString>& found);
    bool DrawWithTypedPart(CDC& dc, cstr text, CRect rect, bool mayHighlight) const;

    std::unique_ptr<CResultReceiver> m_receiver;
    CSymbolSearchTask m_search;  // the search for the text that was typed last
    bool m_showRecent = true;
    bool m_executeOnKillFocus = false;
    bool m_handsOnDelete = false;
    bool m_isSettled = false;   // the text was entered, or cancelled with Escape, and not edited since
    bool m_wasTypedIn = false;  // the user has typed since the box got the focus
    CString m_notEntered;       // the code typed last; empty once it is entered or the user goes to another field
};
