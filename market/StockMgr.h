#pragma once

#include "app/StockMgrUtil.h"
#include "market/LoginRights.h"
#include "market/SalesAuth.h"
#include "modules/lists/SymbolListMgr.h"
#include "modules/lists/TitleMgr.h"
#include "modules/login/LoginTypes.h"
#include "modules/quotes/Connection.h"
#include "platform/windows/NotifyWindows.h"
#include "platform/windows/Wnd.h"

// IStockMgrOwner is the application. It handles some events before or after the windows get them, for example to store
// news.
class IStockMgrOwner {
public:
    // Called after the stock manager has handled the event and before the windows get it. False keeps the event from
    // the windows, as for news that the news store rejects.
    virtual bool OnQuoteEvent(int /*event*/, const NyDNotify&) { return true; }
    // OnLoginEvent is called after the stock manager has handled the event. It must call `tellWindows`, which sends the
    // event to the windows. At a login, the user's folders, parameters and lists are ready by then.
    virtual void OnLoginEvent(const VELS_NOTIFY& notice, const std::function<void()>& tellWindows) = 0;
    // Called as soon as a login is accepted, to choose where this user's files are.
    virtual void ChooseFolders(cstr /*user*/) {}

protected:
    ~IStockMgrOwner() = default;
};

// The hidden window through which every event of the services passes. There is only one; GetStockMgr() returns it while
// it exists.
class CStockMgr : public CWnd, public CStockMgrUtil {
public:
    // Sent when symbol lists were changed from outside, such as by a synchronisation. wParam: VelsNotify::Call; lParam:
    // a VelsCall code.
    static constexpr UINT WM_LISTS_REPLACED = WM_USER + 202;
    // An event of the message service, passed on to the windows unchanged.
    static constexpr UINT WM_MESSAGE_SERVICE_EVENT = WM_USER + 140;

    CStockMgr();
    ~CStockMgr() override;

    // Creates the window and reads the symbol lists and column sets. The quote and login modules must have loaded their
    // data before.
    bool Init(CWnd* parent, IStockMgrOwner* owner = nullptr);
    void Term();

    // Sends the message to every window that AddNotifyWnd has registered.
    void SendNotifyWndMsg(UINT message, WPARAM wParam, LPARAM lParam);

    const CLoginRights& GetLoginRights() const { return m_rights; }
    CSalesAuth& GetSalesAuth() { return m_salesAuth; }

    CWnd& GetManagerWindow() override { return *this; }
    bool AddNotifyWnd(HWND window) override { return m_windows.Add(window); }
    bool RemoveNotifyWnd(HWND window) override { return m_windows.Remove(window); }
    bool IsRealTime() const override { return m_isRealTime; }
    CVELSymbolListMgr& GetSymbolListMgr() override { return m_lists; }
    CSymbolTableMgr& GetSymbolTableMgr() override { return m_lists.GetSymbolTableMgr(); }
    CVELTitleMgr& GetTitleMgr() override { return m_titles; }

    bool LookUpSymbolGetString(int field, cstr symbol, cstr exchange, CString& out) const override;
    bool LookUpSymbolGetInt(int field, cstr symbol, cstr exchange, int& out) const override;
    CString HandleDefaultExchangeSymbol(cstr id) const override;
    bool IsSymbolExchAuthorized(cstr symbol) const override;
    std::unique_ptr<CStockKey> CreateStockKey(cstr symbol) const override;
    CString GetValidSymbolID(CListID* list = nullptr) override;

    std::unique_ptr<CStockList> CreateStockList(CListID& id,
                                                MissingHoldings missing = MissingHoldings::TakeFirst) override;
    std::unique_ptr<CStockList> CreateListByNumber(int number);  // the user's list "ID_1", "ID_2" ...
    bool GetValidListID(CListID& id) const override;
    bool GetDefaultListID(CListID& id) const override;
    bool GetDefaultGroupListID(CListID& id) const override;
    bool AddSymbolList(const CListID& withNameAndSymbols) override;

    std::unique_ptr<CVELTitle> CreateTitleList(cstr id) const override;
    bool IsValidTitleID(cstr id) const override;
    CString GetDefaultTitleID() const override;

protected:
    const MessageMap& Messages() const override { return s_messages; }
    static const MessageMap s_messages;

private:
    // Messages
    LRESULT OnQuoteEvent(int event, const NyDNotify* notice);
    LRESULT OnLoginEvent(int kind, const VELS_NOTIFY* notice);
    LRESULT OnListsReplaced(int kind, int code);
    LRESULT OnOtherEvent(WPARAM wParam, LPARAM lParam);

    // The stock manager's own handling of a quote event, before the windows get it.
    void TakeQuoteEvent(int event, const NyDNotify& notice);
    void TakeLineStatus(int status);
    void TakeLoginEvent(const VELS_NOTIFY& notice);
    void Announce(const VELS_NOTIFY& notice);
    void TakeServerCall(int code, cstr text);
    void TakeLogin();
    void LoadUserFiles();
    void ApplyUserSettings();

    const CSymbolTableMgr& Table() const { return m_lists.GetSymbolTableMgr(); }

    IStockMgrOwner* m_owner = nullptr;
    CNotifyWindows m_windows;
    CVELSymbolListMgr m_lists;
    CVELTitleMgr m_titles;
    CLoginRights m_rights;
    CSalesAuth m_salesAuth;
    bool m_isRealTime = false;
};
