#pragma once

#include "trade/frame/views/ViewTabs.h"

// CTradeViewHost: base of the trade work-space, a page's set of trade views and the trade book: the views of one group
// behind tabs, each made when it is first shown, and above them perhaps an order bar.
class CTradeViewHost : public CWnd, public CVeltViewInterface {
public:
    static constexpr UINT ID_IN_PAGE = 9911;

    CTradeViewHost();
    ~CTradeViewHost() override;

    bool Create(CWnd& parent, UINT id);

    int GetChosenTab() const { return m_tabs.GetCurSel(); }
    void SelectTab(int index);
    void SelectSubTab(int index);      // chooses a tab inside the chosen view
    CViewBase* GetActiveView() const;  // the chosen view; if it has tabs itself, the one chosen there
    void ActivateChosenView();
    void GiveKeysToView();  // gives the focus to the view, or to the order bar if the user goes on there
    void StoreViewSettings();
    void UpdateViews(cstr tsid, bool isOn);
    bool FillTradeBar(const COrder& order);
    // Call after a sending: `turn` brings up the order view. Where the user's hand has moved on, or more is to be sent
    // here, the order view's tab tells of the orders instead.
    void TurnToOrders(const std::vector<COrder>& sent, const std::function<void()>& turn);

    // CVeltViewInterface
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
    // The "GroupDoc" that is to be shown; null without one. Called at each use.
    virtual std::unique_ptr<IAttrSet> FindGroup() const = 0;
    virtual CRect GetRoomForViews() const { return GetClientRect(); }
    virtual void PlaceTabs(CRect room) { m_tabs.MoveWindow(room); }  // `room`: what the order bar leaves
    virtual void OnViewActivated() {}
    virtual void TellOfOrders(const std::vector<COrder>& sent);

    void OpenGroup(int tab = -1);  // `tab` -1: the tab that the user left
    void CloseGroup();             // lets the views store their settings first
    void SetTradeBar(std::unique_ptr<CTradeBar> bar);
    bool SendToTab(int index, const OrderArray& orders);
    void LayOut();

    // Messages
    LRESULT OnTradeFrame(WPARAM code, LPARAM value);  // passes those of bar and views on to the main frame
    const MessageMap& Messages() const override { return s_messages; }
    static const MessageMap s_messages;

private:
    void OnPaint();
    void ShowFooterOfTrade();

    CViewTabs m_tabs;
    std::unique_ptr<CTradeBar> m_bar;
};

// Where a "GroupDoc" places the view of that kind.
std::optional<TradeViewLocation> ReadViewLocation(const IAttrSet* group, TradeViewKind kind);
