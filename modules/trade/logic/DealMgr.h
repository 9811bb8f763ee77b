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
class COrderTicket;
class CWnd;
class IAccountMgr;
struct TradeSend;

// Tells the outcome of orders. Sent to the manager window with failed orders, and to SendOrder's result window with
// orders whose outcome became known only later. lParam is a const OrderArray* that belongs to the sender; the receiver
// finds its own orders by their CID. An order can still be Unknown: only OrderStatus::Accepted means success.
constexpr UINT WM_ORDER_RESULTS = WM_USER + 310;
namespace OrderResultKind {
enum : int { WebFunction = 6, Change = 100, OneNew = 101, SeveralNew = 102 };
}

// AccountUse: for orders, queries and reports the account that the user last chose is remembered separately.
enum class AccountUse { Orders, Queries, Reports };

// The trade manager: the active service, the user's trade settings, and the one way to send orders.
// Main thread only. An empty service id means the active service.
class CDealMgr : public CBrokerDirectory {
public:
    static inline bool bDelayQuery = false;  // true while the user logs in: trade windows must send no queries then
    static inline int nFilterOrder = -1;     // the user's last filter for the order reports; -1: none yet
    static inline CTradeColor oColor;

    BOOL Init(CWnd* manager);
    void Term();

    // Accounts, and what the user chose last for them

    // Closes open confirmations without sending their orders. To be called at every login, logout and change of user.
    void UpdateAccount();

    void SetAccMgrIF(IAccountMgr* accounts) { m_accountMgr = accounts; }
    IAccountMgr* GetAccMgrIF() const { return m_accountMgr; }

    // The account of this kind that the user chose last. New forms and views start with it.
    CString GetLastAccount(int accountKind, AccountUse use = AccountUse::Orders) const;
    void SetLastAccount(int accountKind, cstr accountId, AccountUse use = AccountUse::Orders)
    {
        m_lastAccounts[{use, accountKind}] = accountId;
    }
    // The unit in which the user entered his last quantity for this kind of account, as a number of shares. 0: none
    // yet.
    int GetLastUnit(int accountKind) const;
    void SetLastUnit(int accountKind, int shares) { m_lastUnits[accountKind] = shares; }
    void ForgetLastChoices()
    {
        m_lastAccounts.clear();
        m_lastUnits.clear();
        m_lastPreOrders.clear();
        nFilterOrder = -1;
    }

    // Enables or disables the order buttons. All trade windows get TradeFrame::ConnectionChanged.
    void EnableDeal(BOOL isOn);
    BOOL IsDealEnabled() const { return m_isDealEnabled; }

    // Requests to brokers, and notices to the trade windows

    // Runs a request while messages are handled. Null when it could not start, took too long or was cancelled.
    TSResultPtr HandleRequest(const TSRequestPtr& request);
    void CancelRequest();  // cancels the requests that HandleRequest is waiting for

    // Sets `text` for an error that the client has found itself. FALSE for the broker's codes.
    static BOOL XferErrorCode(int code, CString& text);
    static CString GetErrorText(const ITSResult* failure);  // the broker's text, if there is one; null: no answer came

    CTradeCenter& GetTradeCenter() { return m_center; }
    static void ActReportNotify(std::span<const COrder> reports);  // makes the trade windows read their orders again
    static void SendNotifyWndMsg(int tradeFrameCode);              // sends this TradeFrame code to all trade windows

    // Checking, confirming and sending orders

    // GetOrderTDate sets the order's trade date, and whether it is a pre-order. If no order can be sent now, it returns
    // FALSE and sets OrderStatus::TradingPause.
    BOOL GetOrderTDate(COrder* order) const;
    // The trading day on which the order would reach the market if it were sent now. Today if it can't be sent now.
    int GetMarketDay(COrder order) const;
    bool WouldWait(COrder order) const;  // true: sent now, it would be a pre-order
    // Notes the trading day for which the user has begun the order. A day that is noted already stays: an edit after
    // the close must not send the order to the next day unasked.
    void NoteBegun(COrder& order) const;
    // True if the order was begun for a trading day that is over for it.
    bool OutlastsDay(const COrder& order) const;
    // NoteSent remembers what the user has sent last. WaitsUnlikeLast: true if the order would wait for a trading day
    // for which his last order in this market did not wait.
    void NoteSent(const OrderArray& orders);
    bool WaitsUnlikeLast(const COrder& order) const;

    // Asks for a confirmation as SendOrder does, for orders that are not sent now. `act` is called as soon as the user
    // agrees.
    void ConfirmOrders(const OrderArray& orders, int auth, CWnd* owner, const std::function<void()>& act);

    // Asks the broker about orders, changes or cancels without an answer, and waits a moment. Returns them with what is
    // known of them then.
    std::vector<COrder> AskAboutUnanswered(const std::vector<COrder>& orders, OrderAction action);

    // The money that the order costs or ties up as margin, without fees. Combinations have rules of their own.
    double EstimateAmount(const COrder& order) const;
    double CalcGuaranteeMoneyFutures(cstr product, int quantity) const;
    double CalcGuaranteeMoneyFuturesM(cstr nearId, cstr farId, int quantity) const;
    double CalcGuaranteeMoneyOption(cstr product, char side, double price, int quantity) const;
    double CalcGuaranteeMoneyOptionM(cstr product, char side, cstr product2, char side2, int quantity) const;

    // GetSymbolFullID returns the ID of the symbol with this code, which may also be a code for orders. An empty
    // `market` stands for all. Both functions return an empty text unless the symbol is of this SymbolType.
    static CString GetSymbolFullID(cstr code, cstr market, int symbolType);
    static CString GetTradeSymbolName(cstr id, int symbolType);

    enum Hedge { NoDayTrade = 0, BuyFirstOnly = 1, AlsoSellFirst = 2 };
    static Hedge CanHedge(cstr product, const AccInfo& account);
    static int ConvertTT2TDateType(int tradeType);
    // the user's choices for opening or closing a position, as NyT_OFFSET and text
    static std::vector<std::pair<int, CString>> GetOffSetAry(int dealType);

    // Dialogs in which the user searches for a symbol, or for two. They begin with the given choices, and return IDOK
    // or IDCANCEL; a spread has the side of its far month.
    static int SymbolDlgSearchStock(CWnd* owner, SymbolChoice& stock, int dealType = NyT_DEAL::Securities);
    static int SymbolDlgSearchFuture(CWnd* owner, SymbolChoice& future);
    static int SymbolDlgSearchOption(CWnd* owner, SymbolChoice& option);
    static int SymbolDlgSearchFutureM(CWnd* owner, SymbolChoice& nearMonth, SymbolChoice& farMonth);
    static int SymbolDlgSearchOptionM(CWnd* owner, SymbolChoice& first, SymbolChoice& second);
    // Opens the dialog that fits `dealType`.
    static int SymbolDlgSearch(CWnd* owner, int dealType, SymbolChoice& first, SymbolChoice& second);

    // tells the user that the quantity of an odd lot is a number of shares; only once while the program runs
    void ShowTT11Hint(CWnd* panel);

    // Replaces the questions and messages to the user, for tests.
    void SetPrompts(std::shared_ptr<IOrderPrompts> prompts);
    void SetLookUpPauses(const LookUpPauses& pauses);

    // Loads the trade settings, which are null before. Persons who share `userDataFolder` still have limits and
    // confirmations of their own, in `personFolder`. If these are missing, a person starts with those in
    // `joinedFolder`, which belong to the user whose session he has joined. If another person has had the session, or
    // the program was started anew, also asks the broker about this person's orders that had no answer.
    void LoadSetting(const Path& userDataFolder, const Path& personFolder, const Path& joinedFolder);
    void LoadSetting(const Path& folder) { LoadSetting(folder, folder, folder); }
    BOOL SaveTradeSetting() const;
    // The person's own file, which contains the shared settings, too.
    const Path& GetTradeSettingFile() const { return m_personsFile; }
    CTradePriceSetting* GetTradeSetting() { return m_settings ? &*m_settings : nullptr; }
    const CTradePriceSetting* GetTradeSetting() const { return m_settings ? &*m_settings : nullptr; }

private:
    // Only these may call SendOrder: SendTradeOrders, which needs a ticket of the order gate, and the client for tests.
    friend TradeSend SendTradeOrders(COrderTicket ticket, CWnd* resultWnd, const OrderCheck& check);
    friend class CTradingClient;

    // Checks the orders, asks the user to confirm them, and sends them once, while messages are handled. If one order
    // fails a check, none is sent. Returns whether they were sent; `*result` tells whether at least one was accepted.
    // Each order contains its own outcome.
    int SendOrder(const OrderArray& orders, int auth, int* result, CWnd* owner, CWnd* resultWnd, BOOL noConfirm,
                  const OrderCheck& check = {});

    // PremiumOfClosing: the premium for closing one contract. MoneyOfOpening: the money for opening one contract, or
    // one pair.
    double PremiumOfClosing(const COrder& order) const;
    double MoneyOfOpening(const COrder& order) const;

    CTradeCenter m_center;
    bool m_isDealEnabled = false;
    IAccountMgr* m_accountMgr = nullptr;
    std::optional<CTradePriceSetting> m_settings;
    Path m_settingsFile;
    std::shared_ptr<COrderSender> m_sender;  // sends the orders; shared, as orders under way can outlive this object
    std::shared_ptr<IOrderPrompts> m_prompts;
    std::vector<TSRequestPtr> m_handledRequests;
    std::shared_ptr<CBalloonHelp> m_oddShareHint;
    std::map<std::pair<AccountUse, int>, CString> m_lastAccounts;  // the keys are an AccountUse and an AccountKind
    std::map<int, int> m_lastUnits;
    std::map<CString, int> m_lastPreOrders;  // by market: the trading day of the last order, if it was a pre-order
    Path m_personsFile;
};

CDealMgr* DealMgr();  // never null
