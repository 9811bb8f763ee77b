#pragma once

#include "modules/trade/logic/search/SymbolChoice.h"
#include "protocol/feed/Symbols.h"

class CDialog;
class CListCtrl;

// A list of tradable symbols of one type, and the dialog's controls that filter it. Only the list itself is required in
// the dialog template.
class CSymbolChooser {
public:
    // The dialog's controls that belong to the chooser. Their IDs follow each other, beginning with `firstId`.
    enum Control : int { Filter, List, Month, Call, Put, Buy, Sell };

    CSymbolChooser(CDialog& dialog, int firstId, int symbolType);

    void Start(const SymbolChoice& choice);
    void Refill();                   // fills the list again, after a filter has changed
    SymbolChoice GetChoice() const;  // the selected symbol; without an ID if none is selected
    void MoveChoice(int rows);

private:
    CListCtrl& GetList() const;
    void FillMonths(const SharedAttr& chosen);
    std::vector<SharedAttr> FindListed() const;
    std::vector<SharedAttr> FindByText(cstr typed) const;
    int FindFirstChoice(const SharedAttr& before) const;

    CDialog& m_dialog;
    const int m_firstId;
    const int m_symbolType;
    std::vector<SharedAttr> m_all, m_listed;
    std::vector<SharedAttr> m_months;  // for each month that the drop-down offers: its first contract
};
