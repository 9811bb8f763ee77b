#pragma once

#include "market/SymbolSearchTask.h"
#include "platform/bars/ControlComboBox.h"

// The field for a symbol's code or name. While the user types, its list offers recent symbols at once and further ones
// as a worker finds them. Whoever is told of its execution reads GetEditText and asks the main frame to look that up.
class CVELSymbolEditComboBox : public CXTPControlComboBox {
public:
    CVELSymbolEditComboBox();
    ~CVELSymbolEditComboBox() override;

    void SetExecuteOnKillFocus(bool execute) { m_executeOnKillFocus = execute; }
    void SetHandsOnDelete(bool handsOn) { m_handsOnDelete = handsOn; }  // true: the Delete key is meant for the page
    // True, too, when the user comes back to a code that he has not entered.
    bool IsBeingTypedIn() const { return HasFocus() && !m_notEntered.empty() && GetEditText() == m_notEntered; }

    std::function<void()> m_onShowMore;  // the next execution asks for the search dialog; unset: the main frame is told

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
    CSymbolSearchTask m_search;  // the latest search
    bool m_executeOnKillFocus = false;
    bool m_handsOnDelete = false;
    bool m_isSettled = false;   // the text was executed or taken back, and not edited since
    bool m_wasTypedIn = false;  // the user has typed since the box got the focus
    CString m_notEntered;       // the code typed last, until the user leaves it for another field
};
