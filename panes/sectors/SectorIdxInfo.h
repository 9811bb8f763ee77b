#pragma once

#include "panes/sectors/SectorTable.h"
#include "panes/sectors/SymbolTableWnd.h"
#include "ui/tabs/DurezuTabCtrl.h"

// The members of the chosen sector, or the peers of the chosen member, with a tab for each set of columns.
class CSectorIdxInfo : public CSymbolTableWnd {
public:
    static constexpr UINT ID_TABS = 8891;

    CSectorIdxInfo(CSectorPaneWnd& pane, SectorView view);

    void LoadMembers(cstr ownerID);  // loads the members of the sector or symbol `ownerID`; empty: there are none
    // Forgets the chosen symbol and the first row in view. Call this before the members of another owner are loaded.
    void ResetSelection();
    // updates the table after a quote event; true: its members have changed
    bool OnDataNotify(int event, const NyDNotify& notice);

    bool IsWaiting() const override;

    void ShowSettings() override;
    void OnKey(UINT key) override;

protected:
    std::vector<Column> GetColumns() const override;
    std::vector<int> GetOrderOfGivingWay() const override { return {7, 6, 5, 4, 3, 2}; }
    Sort LoadSort() const override;
    void SaveSort(Sort sort) override;
    void PlaceExtras(CRect& room, CRect& scrollBar) override;

    const MessageMap& Messages() const override { return s_messages; }
    static const MessageMap s_messages;

private:
    // Messages
    int OnCreate(CREATESTRUCT* cs);
    void OnTabChanged();

    bool IsOfPeers() const { return m_slot == SectorView::Peers; }
    int GetTab() const { return IsOfPeers() ? Settings().m_csTabType - 1 : Settings().m_fiTabType; }

    SectorView m_slot;
    CSectorMembers m_members;
    CDurezuTabCtrl m_tabs;
};
