#pragma once

#include "trade/frame/views/ViewTabs.h"

// CTradeViewHost: base of the windows that show a group of trade views in tabs: the trade work-space, a page's set of
// trade views, and the trade book. A view is created when it is first shown. An order bar may lie above the tabs.
class CTradeViewHost : public CWnd, public CVeltViewInterface {
public:
    static constexpr UINT ID_IN_PAGE = 9911;

    CTradeViewHost();
    ~CTradeViewHost() override;

    bool Create(CWnd& parent, UINT id);

    int GetChosenTab() const { return m_tabs.GetCurSel(); }
    void SelectTab(int index);
    void SelectSubTab(int index);      // chooses a tab inside the chosen view
    CViewBase* GetActiveView() const;  // the chosen view, or the chosen tab of a view that has tabs itself
    void ActivateChosenView();
    void GiveKeysToView();  // sets the focus to the chosen view, or to the order bar if the view has no use for keys
    void StoreViewSettings();
    void UpdateViews(cstr tsid, bool isOn);
    // returns the order bar above the views, or else that of the active view; null: neither has one
    CTradeBar* GetBarInFront() const;
    // Calls `turn`, which shows the order view, after orders were sent. If the user is still busy in the present view,
    // that stays, and the order view's tab shows the number of new orders.
    void TurnToOrders(const std::vector<COrder>& sent, const std::function<void()>& turn);

    // Implements CVeltViewInterface
    CTradeBar* GetTradeBar() const override { return m_bar.get(); }
    CVeltMainTab* GetMainTab() override { return &m_tabs; }
    CViewBase* GetView(int index) const override { return m_tabs.GetView(index); }
    CString GetTabCaption(int index) const override { return m_tabs.GetItemCaption(index); }
    HWND GetActiveViewHandle() const override { return HandleOf(GetActiveView()); }
    std::optional<TradeViewLocation> GetViewLocation(TradeViewKind kind) const override;
    void ShowQueryView(const std::vector<COrder>& sent) override;
    bool IsTradeWorkspace() const override;
    CString GetUserDataFolder() const override;
    IMainFrame* GetMainFrame(const CWnd* window) const override;
    IFrameMgr* GetFrameMgr() const override;
    CVeltAppProp* FindTradePaneView(const CWnd* window) const override;
    CString GetActiveTradePaneName(const CWnd* window) const override;
    CString GetSourceText(cstr serviceId, int kind, cstr code) const override;

    BOOL PreTranslateMessage(MSG* message) override;

protected:
    // Returns the "GroupDoc" that defines the tabs, or null if there is none. Called each time the definition is
    // needed.
    virtual std::unique_ptr<IAttrSet> FindGroup() const = 0;
    virtual CRect GetRoomForViews() const { return GetClientRect(); }
    // places the tabs in `room`, the area below the order bar
    virtual void PlaceTabs(CRect room) { m_tabs.MoveWindow(room); }
    virtual void OnViewActivated() {}
    virtual void TellOfOrders(const std::vector<COrder>& sent);

    void OpenGroup(int tab = -1);  // creates the tabs and selects `tab`; -1: the one that the user chose last
    void CloseGroup();             // makes the views store their settings before they are destroyed
    void SetTradeBar(std::unique_ptr<CTradeBar> bar);
    bool SendToTab(int index, const OrderArray& orders);
    void LayOut();

    // Passes messages from the order bar and the views to the main frame.
    LRESULT OnTradeFrame(WPARAM code, LPARAM value);
    const MessageMap& Messages() const override { return s_messages; }
    static const MessageMap s_messages;

private:
    void OnPaint();
    void ShowFooterOfTrade();

    CViewTabs m_tabs;
    std::unique_ptr<CTradeBar> m_bar;
};

// Returns where the view of this kind is, as the group's "GroupDoc" tells; nullopt if the group has no such view.
std::optional<TradeViewLocation> ReadViewLocation(const IAttrSet* group, TradeViewKind kind);
