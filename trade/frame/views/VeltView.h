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
    // returns the group whose button comes first; GroupKind::None: no group is visible
    int GetFirstVisibleGroup() const;
    // shows the views of a group; false, with nothing changed, if the broker doesn't offer it
    bool SwitchGroup(int kind, int tab = -1);
    int GetGroupKind() const override { return m_groupKind; }
    // Runs `turn`, which may show other views below the order bar. The bar keeps its form meanwhile, because a button
    // of another form could otherwise appear under the pointer.
    void TurnBelowBar(const std::function<void()>& turn);

    // Call Unload before a change of the service, its accounts or its layout, and Reload after it. All views are
    // recreated.
    void Unload();
    void Reload();

protected:
    std::unique_ptr<IAttrSet> FindGroup() const override;
    CRect GetRoomForViews() const override;
    void OnViewActivated() override;
    // Shows the number of new orders on the button of their group, or on the order view's tab if that group is shown.
    void TellOfOrders(const std::vector<COrder>& sent) override;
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
    // the kind of trade (a TRADE_TYPE) that the order bar showed last for futures or options
    int m_derivativesTrade = TRADE_TYPE::Futures;
    bool m_keepsForm = false;
    std::map<int, int> m_news;  // number of sent orders that the user has not looked at yet, by group kind
};
