#pragma once

#include "trade/frame/OrderEntry.h"
#include "trade/frame/menus/BrokerCommands.h"
#include "trade/frame/menus/TradeMenus.h"
#include "trade/frame/panes/TradeButtons.h"
#include "trade/frame/panes/TradePaneManager.h"
#include "ui/trade/ViewHost.h"

class CChildViewWnd;
class CVeltView;
struct TradeViewSpec;
enum class TradeAccounts;

// CTradeDesk: the trading part of one main frame, with its order and report bars, the trade work-space, and the trade
// buttons and menus. A hidden child window of the frame, which passes it commands and trade messages.
class CTradeDesk : public CWnd {
public:
    // Message that fills an order into a trade view; send it with PostOwned. wParam: MAKEWPARAM(group kind, view
    // index). The COrder may be null.
    static constexpr UINT WM_ORDER_TO_VIEW = WM_USER + 351;

    // Returns the CTradeDesk of the main frame that contains `window`, else of the first frame. Null in the edition
    // without trading.
    static CTradeDesk* Of(const CWnd* window);

    explicit CTradeDesk(IMainFrame& frame);
    ~CTradeDesk() override;

    bool Create(const CRegConfig& settings, CXTPStatusBar& statusBar);  // false when no trade service is installed
    void SaveSettings();

    IMainFrame& GetFrame() const { return m_frame; }
    CTradePaneManager& GetPaneManager() { return m_panes; }
    COrderEntry& GetOrderEntry() { return m_orderEntry; }
    CTradeMenus& GetMenus() { return m_menus; }
    CVeltView& GetTradeWorkView();  // returns the trade work-space, which is created at the first call

    // Called by the frame when the user enters or leaves the trade work-space.
    void EnterTradeWorkspace();
    void LeaveTradeWorkspace();
    // lets the order bar follow the page; call this once the page has its windows
    void OnPageShown(SymbolChange::By by);
    CString GetPageSymbol() const;  // empty in the trade work-space
    bool IsInTradeWorkspace() const { return m_isInTradeWorkspace; }

    // Opens the trade work-space at a view and returns that view, for the caller to cast and fill. Null when the broker
    // has no such view.
    CViewBase* OpenTradeView(TradeViewLocation location, std::optional<int> subTab = {});
    CViewBase* OpenTradeView(int groupKind, TradeViewKind kind);
    CViewBase* OpenTradeView(const TradeViewSpec& spec);
    // Shows the order view after a sending, but only in the trade work-space; a page stays as it is.
    void ShowOrdersAfter(const std::vector<COrder>& sent);
    void CountReportOf(const COrder& sent);         // adds the order to the count on the report bar's button
    bool HandOverOrders(const OrderArray& orders);  // adds the orders as rows to the multi-order view of their market

    // Index of the tab that was chosen last in the view set `setNumber` of a page; -1: none.
    int LookupViewTabIndex(int setNumber) const
    {
        return m_viewTabs.contains(setNumber) ? m_viewTabs.at(setNumber) : -1;
    }
    void SaveViewTabIndex(int setNumber, int tab) { m_viewTabs[setNumber] = tab; }

    // What takes over a newly chosen symbol: the order bar, or those panes of the page that are set to follow. The
    // values can be combined.
    enum Link : int { LinkOrderBar = 1, LinkPanes = 2 };
    void LinkSymbol(const SymbolChange& change, int links);

    void FollowAccounts(cstr tsid, TradeAccounts news);
    void UpdateButtons() { m_buttons.Update(); }  // hides buttons of the status bar that can't be used

    BOOL OnCmdMsg(UINT id, int code, void* extra, CmdHandlerInfo* handlerInfo) override;

protected:
    const MessageMap& Messages() const override { return s_messages; }
    static const MessageMap s_messages;

private:
    // Messages
    LRESULT OnTradeFrame(WPARAM code, LPARAM value);
    LRESULT OnOrderResults(WPARAM kind, LPARAM record);
    void OnOrderToView(WPARAM target, std::unique_ptr<COrder> order);

    // Commands
    void OnGroup(UINT command);
    void OnChooseService();
    void OnOpenWindow(UINT command);
    void OnUpdateOpenWindow(CCmdUI* item);
    void OnSettings(UINT command);
    void OnUpdateSettings(CCmdUI* item);

    void TakeOwnedOrder(int code, const COrder& order);
    CChildViewWnd* GetPageInFront() const;  // returns the page that the user sees; null in the trade work-space
    void FollowPage(SymbolChange::By by);
    void ShowSymbolInPage(CString id);
    void ChangeMode(int dealType, int mode);
    bool SelectService(int index);
    void ShowFirstGroup();

    IMainFrame& m_frame;
    CRegConfig m_settings;
    CTradePaneManager m_panes;
    COrderEntry m_orderEntry{*this};
    CTradeMenus m_menus{*this};
    CBrokerCommands m_brokerCommands;
    CTradeButtons m_buttons;
    std::unique_ptr<CVeltView> m_workView;
    std::map<int, int> m_viewTabs;
    bool m_isInTradeWorkspace = false;
};
