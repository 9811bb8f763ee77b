#pragma once

#include "modules/trade/logic/search/SymbolChoice.h"
#include "protocol/feed/Symbols.h"

class CDialog;
class CListCtrl;

// A list of tradable symbols of one type, with the controls of a dialog that narrow it. The template may lack any of
// them but the list.
class CSymbolChooser {
public:
    enum Control : int { Filter, List, Month, Call, Put, Buy, Sell };  // added to the first id

    CSymbolChooser(CDialog& dialog, int firstId, int symbolType);

    void Start(const SymbolChoice& choice);
    void Refill();                   // after a narrowing control has changed
    bool LeaveOutEnded();            // true when a month has ended since the list was made
    SymbolChoice GetChoice() const;  // has no id while no row is chosen
    void MoveChoice(int rows);

private:
    CListCtrl& GetList() const;
    void FillMonths(const SharedAttr& chosen);
    std::vector<SharedAttr> FindListed() const;
    int FindFirstChoice(const SharedAttr& before) const;

    CDialog& m_dialog;
    const int m_firstId;
    const int m_symbolType;
    std::vector<SharedAttr> m_all, m_listed;
    std::vector<SharedAttr> m_months;  // a contract for each item of the box
};
