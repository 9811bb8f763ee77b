#pragma once

#include "modules/lists/ListCategories.h"
#include "modules/lists/SymbolListMgr.h"
#include "platform/controls/ComboBox.h"

// A list box whose rows show a code and a name in two columns.
class CCodeListBox : public CListBox {
public:
    static CString Row(cstr code, cstr name) { return code + "\t" + name; }

protected:
    void DrawItemContent(CDC& dc, int index, const CRect& rect) override;
};

// The part of a dialog in which the user searches for symbols: a text field, a drop-down for the exchange or group, and
// the results.
class CSymbolPicker {
public:
    static constexpr UINT IDC_TEXT = 1121, IDC_RANGE = 1131, IDC_TYPE = 1132, IDC_FOUND = 1141, IDC_COUNT = 1151;
    static constexpr int MAX_ROWS = 500;

    explicit CSymbolPicker(const CVELSymbolListMgr& lists);

    // Connects the picker to the dialog's controls; IDC_TYPE is optional. The dialog must call Search when the text or
    // a drop-down has changed.
    void Attach(CWnd& dialog, cstr typed);
    void Search();
    std::vector<SharedAttr> GetChosen() const;

    // Lets the arrow keys move through the rows while the user types.
    bool TakeKey(const MSG& message);
    CEdit& GetField() { return m_text; }

private:
    void FillRanges();
    SymbolQuery ReadQuery() const;
    const SymbolGroup* ChosenGroup() const;

    const CVELSymbolListMgr& m_lists;
    std::vector<ExchangeInfo> m_exchanges;  // the exchanges that m_range offers, from its second row on
    std::vector<CListID> m_groups;          // the market groups that m_range offers after the exchanges
    std::vector<SharedAttr> m_symbols;
    CEdit m_text;
    CComboBox m_range;
    CComboBox m_type;
    CCodeListBox m_found;
};
