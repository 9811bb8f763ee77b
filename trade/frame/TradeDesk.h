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

// The trade side of one main frame: its bars, the trade work-space, its buttons and menus, and the way of orders into
// them. The frame offers it its commands and hands on the trade messages. A hidden child of the frame.
class CTradeDesk : public CWnd {
public:
    // Posted with PostOwned. wParam: MAKEWPARAM(group kind, view index); the COrder may be null.
    static constexpr UINT WM_ORDER_TO_VIEW = WM_USER + 351;

    // The desk of the window's main frame, else of the first. Null in the quote edition.
    static CTradeDesk* Of(const CWnd* window);

    explicit CTradeDesk(IMainFrame& frame);
    ~CTradeDesk() override;

    bool Create(const CRegConfig& settings, CXTPStatusBar& statusBar);  // false without a broker's service
    void SaveSettings();

    // Parts of the desk
    IMainFrame& GetFrame() const { return m_frame; }
    CTradePaneManager& GetPaneManager() { return m_panes; }
    COrderEntry& GetOrderEntry() { return m_orderEntry; }
    CTradeMenus& GetMenus() { return m_menus; }
    CVeltView& GetTradeWorkView();  // made when it is first used

    // For the owner of the frame's work-spaces
    void EnterTradeWorkspace();
    void LeaveTradeWorkspace();
    void OnPageShown(SymbolChange::By by);  // call once the page has its windows
    CString GetPageSymbol() const;          // empty in the trade work-space
    bool IsInTradeWorkspace() const { return m_isInTradeWorkspace; }

    // Bring the trade work-space to the front and answer the view, for the caller to cast and fill. Null when the
    // broker has no such view.
    CViewBase* OpenTradeView(TradeViewLocation location, std::optional<int> subTab = {});
    CViewBase* OpenTradeView(int groupKind, TradeViewKind kind);
    CViewBase* OpenTradeView(const TradeViewSpec& spec);
    void ShowOrdersAfter(const std::vector<COrder>& sent);  // the page from which the orders came stays in front
    void CountReportOf(const COrder& sent);              // counts the order for the report bar
    bool HandOverOrders(const OrderArray& orders);          // makes them rows of the multi-order view of their market

    // The tab at which a page's set of trade views was left; -1: none.
    int LookupViewTabIndex(int setNumber) const
    {
        return m_viewTabs.contains(setNumber) ? m_viewTabs.at(setNumber) : -1;
    }
    void SaveViewTabIndex(int setNumber, int tab) { m_viewTabs[setNumber] = tab; }

    // The order bar follows a page's symbol, and the panes that are set to do so follow the order bar's.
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
    CChildViewWnd* GetPageInFront() const;  // null in the trade work-space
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
