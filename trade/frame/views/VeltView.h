#pragma once

#include "platform/bars/ToolBar.h"
#include "trade/frame/TradeCodeMaps.h"
#include "trade/frame/views/TradeViewHost.h"

class CTradePaneManager;

// Fills the trade work-space: a button for each group of the active service, an order bar, and the group's views.
class CVeltView : public CTradeViewHost {
public:
    explicit CVeltView(CTradePaneManager& panes);
    ~CVeltView() override;

    bool Create(CWnd& parent, UINT id);

    bool IsGroupOffered(int kind) const;
    int GetFirstVisibleGroup() const;          // GroupKind::None: no group is visible
    bool SwitchGroup(int kind, int tab = -1);  // false, and no change, for a group that is not offered
    int GetGroupKind() const override { return m_groupKind; }
    // Runs `turn` without changing the order bar's form: another form's button might come to lie under the pointer.
    void TurnBelowBar(const std::function<void()>& turn);

    // Call Unload before, and Reload after a change of the service, of its accounts or of its layout. All views are
    // made anew.
    void Unload();
    void Reload();

protected:
    std::unique_ptr<IAttrSet> FindGroup() const override;
    CRect GetRoomForViews() const override;
    void OnViewActivated() override;
    void TellOfOrders(const std::vector<COrder>& sent) override;  // marks their group's button, unless it is in front
    const MessageMap& Messages() const override { return s_messages; }
    static const MessageMap s_messages;

private:
    void OnSize();
    void OnGroupButton(UINT command);
    void OnPrintCommand(UINT command);
    void OnUpdatePrintCommand(CCmdUI* item);

    void BuildGroupViewBar();
    void ShowNewsOfGroups();
    void FitTradeBarToGroup();

    CTradePaneManager& m_panes;
    CXTPToolBar m_groupBar;
    int m_groupKind = GroupKind::None;
    int m_derivativesTrade = TRADE_TYPE::Futures;  // futures or options, whichever form the bar had last
    bool m_keepsForm = false;
    std::map<int, int> m_news;  // by group kind: orders that the user was told of and has not looked at
};
