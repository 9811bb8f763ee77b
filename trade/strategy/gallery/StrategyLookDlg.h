#pragma once

#include "platform/controls/ListCtrl.h"
#include "platform/dialogs/XTResizeDialog.h"
#include "trade/strategy/analysis/RangesSpin.h"
#include "trade/strategy/rules/RuleBase.h"

// All combinations of one strategy with their figures, for the user to choose from.
class CStrategyLookDlg : public CXTResizeDialog {
public:
    CStrategyLookDlg(const StrategyRule& rule, cstr name, CWnd* parent);

    const CStrategyPackVector& GetChosen() const { return m_chosen; }

protected:
    BOOL OnInitDialog() override;
    void OnOK() override;
    const MessageMap& Messages() const override { return s_messages; }
    static const MessageMap s_messages;

private:
    // Messages
    void OnDestroy();
    LRESULT OnQuoteEvent(WPARAM event, LPARAM);
    void Fill();
    void OnRecalculate();
    void OnRangesTyped() { m_ranges.OnTyped(); }
    void OnColumnClick(NMLISTVIEW* click);
    void OnDrawCell(NMLVCUSTOMDRAW* cell);

    const CStrategyPack& PackAt(int row) const { return m_candidates[m_list->GetItemData(row)]; }
    void Recalculate();
    void Sort();

    const StrategyRule& m_rule;
    const CString m_name;
    const CRuleBase m_market;
    CStrategyPackVector m_candidates, m_chosen;
    std::vector<CHeldQuote> m_quotes;

    CListCtrl* m_list = nullptr;  // the list of combinations; the data of each row is an index in m_candidates
    CRangesSpin m_ranges;
    int m_sortColumn = 0;
    bool m_sortsAscending = true;
    int m_repeatedClicks = 0;
};
