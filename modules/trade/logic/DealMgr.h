#pragma once

#include "modules/trade/Requests.h"
#include "modules/trade/logic/BrokerDirectory.h"
#include "modules/trade/logic/OrderPrompts.h"
#include "modules/trade/logic/TradeCenter.h"
#include "modules/trade/logic/TradeColor.h"
#include "modules/trade/logic/TradeSetting.h"
#include "modules/trade/logic/search/SymbolChoice.h"

class CBalloonHelp;
class COrderSender;
class CWnd;
class IAccountMgr;

// Sent with lParam = const OrderArray*, which the sender keeps: to the manager window with orders that have failed,
// and to SendOrder's result window with orders whose outcome was learnt later. Rows are found again by their CID.
// An order there may still be Unknown: only OrderStatus::Accepted means success.
constexpr UINT WM_ORDER_RESULTS = WM_USER + 310;
namespace OrderResultKind {
enum : int { WebFunction = 6, Change = 100, OneNew = 101, SeveralNew = 102 };
}

// AccountUse: each use remembers the account that the user chose for it last.
enum class AccountUse { Orders, Queries, Reports };

// The trade manager: the active service, the user's trade settings, and the one way to send orders.
// Main thread only. An empty service id means the active service.
class CDealMgr : public CBrokerDirectory {
public:
    static inline bool bDelayQuery = false;  // during a login views do not query
    static inline int nFilterOrder = -1;     // the order reports' last filter
    static inline CTradeColor oColor;

    BOOL Init(CWnd* manager);
    void Term();

    // Accounts

    // Call it at every login, logout and change of user: confirmations that are open end as declined.
    void UpdateAccount();

    void SetAccMgrIF(IAccountMgr* accounts) { m_accountMgr = accounts; }
    IAccountMgr* GetAccMgrIF() const { return m_accountMgr; }

    // The account of its kind that the user chose last; forms and views that are made later start with it.
    CString GetLastAccount(int accountKind, AccountUse use = AccountUse::Orders) const;
    void SetLastAccount(int accountKind, cstr accountId, AccountUse use = AccountUse::Orders)
    {
        m_lastAccounts[{use, accountKind}] = accountId;
    }
    // Shares in one unit of the quantity that the user ordered last from such an account; 0: nothing yet.
    int GetLastUnit(int accountKind) const;
    void SetLastUnit(int accountKind, int shares) { m_lastUnits[accountKind] = shares; }
    void ForgetLastChoices()
    {
        m_lastAccounts.clear();
        m_lastUnits.clear();
        nFilterOrder = -1;
    }

    // Switches the order buttons of the trade windows, which hear of it as TradeFrame::ConnectionChanged.
    void EnableDeal(BOOL isOn);
    BOOL IsDealEnabled() const { return m_isDealEnabled; }

    // Requests and notices

    // Runs a request while the messages go on. Null when it could not run, took too long or was cancelled.
    TSResultPtr HandleRequest(const TSRequestPtr& request);
    void CancelRequest();  // cancels what HandleRequest runs

    static BOOL XferErrorCode(int code, CString& text);     // FALSE for the broker's own codes, which bring their text
    static CString GetErrorText(const ITSResult* failure);  // the broker's own words first. Null: no answer

    CTradeCenter& GetTradeCenter() { return m_center; }
    static void ActReportNotify(std::span<const COrder> reports);  // the trade windows look at their orders again
    static void SendNotifyWndMsg(int tradeFrameCode);              // to all trade windows

    // Orders

    // Sets the trade date and the pre-order mark; FALSE and OrderStatus::TradingPause when nothing can be sent now.
    BOOL GetOrderTDate(COrder* order) const;

    // Checks, asks, and sends once, serving messages meanwhile. Nothing is sent unless all orders pass.
    // Answers whether they were handed over; `*result` whether one was accepted; each order has its own outcome.
    int SendOrder(const OrderArray& orders, int auth, int* result, CWnd* owner, CWnd* resultWnd, BOOL noConfirm,
                  const OrderCheck& check = {});

    // SendOrder's question alone, for orders that don't go to the broker now. `act` comes as soon as the user agrees.
    void ConfirmOrders(const OrderArray& orders, int auth, CWnd* owner, const std::function<void()>& act);

    // Costs of an order, or the margin that it ties up, without fees. Pairs go by their own rule.
    double EstimateAmount(const COrder& order) const;
    double CalcGuaranteeMoneyFutures(cstr product, int quantity) const;
    double CalcGuaranteeMoneyFuturesM(cstr nearId, cstr farId, int quantity) const;
    double CalcGuaranteeMoneyOption(cstr product, char side, double price, int quantity) const;
    double CalcGuaranteeMoneyOptionM(cstr product, char side, cstr product2, char side2, int quantity) const;

    enum Hedge { NoDayTrade = 0, BuyFirstOnly = 1, AlsoSellFirst = 2 };
    static Hedge CanHedge(cstr product, const AccInfo& account);
    static int ConvertTT2TDateType(int tradeType);
    static std::vector<std::pair<int, CString>> GetOffSetAry(int dealType);  // the NyT_OFFSET choices and their words

    // Modal; they answer IDOK or IDCANCEL and start from what they are given. The side of a spread is its far month's.
    static int SymbolDlgSearchStock(CWnd* owner, SymbolChoice& stock, int dealType = NyT_DEAL::Securities);
    static int SymbolDlgSearchFuture(CWnd* owner, SymbolChoice& future);
    static int SymbolDlgSearchOption(CWnd* owner, SymbolChoice& option);
    static int SymbolDlgSearchFutureM(CWnd* owner, SymbolChoice& nearMonth, SymbolChoice& farMonth);
    static int SymbolDlgSearchOptionM(CWnd* owner, SymbolChoice& first, SymbolChoice& second);
    static int SymbolDlgSearch(CWnd* owner, int dealType, SymbolChoice& first,
                               SymbolChoice& second);  // the dialog that fits `dealType`

    void ShowTT11Hint(CWnd* panel);  // tells once in a run that odd lots count shares

    // For tests
    void SetPrompts(std::shared_ptr<IOrderPrompts> prompts);
    void SetLookUpPauses(const LookUpPauses& pauses);

    // Settings are null before they are loaded. Where users share them, what guards money still belongs to the person.
    // A user who has set nothing yet is guarded like the one whose session he joined.
    void LoadSetting(const Path& userDataFolder, const Path& personFolder, const Path& joinedFolder);
    void LoadSetting(const Path& folder) { LoadSetting(folder, folder, folder); }
    BOOL SaveTradeSetting() const;
    const Path& GetTradeSettingFile() const
    {
        return m_personsFile;
    }  // the person's own file, with the shared settings, too
    CTradePriceSetting* GetTradeSetting() { return m_settings ? &*m_settings : nullptr; }
    const CTradePriceSetting* GetTradeSetting() const { return m_settings ? &*m_settings : nullptr; }

private:
    // Money for one contract or pair
    double PremiumOfClosing(const COrder& order) const;
    double MoneyOfOpening(const COrder& order) const;

    CTradeCenter m_center;
    bool m_isDealEnabled = false;
    IAccountMgr* m_accountMgr = nullptr;
    std::optional<CTradePriceSetting> m_settings;
    Path m_settingsFile;
    std::shared_ptr<COrderSender> m_sender;  // a sending holds it too: the program may end meanwhile
    std::shared_ptr<IOrderPrompts> m_prompts;
    std::vector<TSRequestPtr> m_handledRequests;
    std::shared_ptr<CBalloonHelp> m_oddShareHint;
    std::map<std::pair<AccountUse, int>, CString> m_lastAccounts;  // by kind
    std::map<int, int> m_lastUnits;
    Path m_personsFile;
};

CDealMgr* DealMgr();  // never null
