// What add-ins may ask about accounts and orders, how they send orders, and how they follow touch orders. For the main
// thread.
#pragma once

#include "modules/trade/logic/BrokerConfig.h"
#include "modules/trade/logic/search/SymbolChoice.h"
#include "platform/core/Types.h"
#include "platform/windows/Handle.h"
#include "protocol/broker/OrderRecords.h"

// An order as an add-in describes it.
struct KeloOrderParam {
    int dealType = NyT_DEAL::Securities;
    int tradeType = NyT_TT::WholeLots;
    char side = NyT_BS::None, secondSide = NyT_BS::None;
    int offset = NyT_OFFSET::Automatic, secondOffset = NyT_OFFSET::Automatic;
    int orderType = NyT_OT::Cash;
    int priceType = NyT_PT::Limit;
    char condition = NyT_COND::RestOfDay;
    CString serviceId, accountId;
    CString product, productName, secondProduct;
    int units = 0;  // lots, odd shares or contracts
    double price = 0;
    CString oid;  // the order's ID at the broker, by which it is changed or cancelled; empty for a new order
};

// The trade service of the active broker. An empty `service` means this one, too.
class IKeloTradeHelper {
public:
    struct Account {
        CString id;
        int kind = 0;  // an AccountKind
        CString uid;   // the login ID that the account belongs to
    };

    // Accounts
    virtual bool IsUserLoggedIn() const = 0;
    virtual int GetSupportTrade() const = 0;
    virtual bool HasTradeAccount(int dealType) const = 0;
    // With a `flag`, returns only the accounts for which IsUserAccount returns 1.
    virtual std::vector<Account> GetAccounts(int flag = 0) const = 0;
    // With `flag` 1, returns whether the account may send orders. -1 if the user has no such account.
    virtual int IsUserAccount(cstr uid, cstr accountId, int kind, int flag) const = 0;

    // Making and checking an order. NewOrder returns one as the order form starts it: with the user's account, usual
    // quantity and terms. IsOrderValid returns 1, or a number that OrderCheckErrorString puts into words.
    virtual KeloOrderParam NewOrder(cstr symbol) const = 0;
    virtual int IsOrderValid(const KeloOrderParam& order) const = 0;
    virtual CString OrderCheckErrorString(int error, cstr product) const = 0;
    virtual bool CheckVolValid(const KeloOrderParam& order) const = 0;
    virtual int GetOrderTDate(const KeloOrderParam& order) const = 0;  // yyyymmdd; 0: no order can be sent now
    // Returns the price that is so many steps above the order's price, or below it. Stops at the day's limits.
    virtual double GetTableValue(const KeloOrderParam& order, int stepsUp) const = 0;

    // Margins, and the premium of bought options, in NT$
    virtual double CalcGuaranteeMoneyFutures(cstr product, int contracts) const = 0;
    virtual double CalcGuaranteeMoneyFuturesM(cstr nearMonth, cstr farMonth, int contracts) const = 0;
    virtual double CalcGuaranteeMoneyOption(cstr product, char side, double price, int contracts) const = 0;
    virtual double CalcGuaranteeMoneyOptionM(cstr first, char firstSide, cstr second, char secondSide,
                                             int contracts) const = 0;

    // Sends orders, changes or cancels once the user has agreed to them, and waits for the broker's answers. To change
    // an order, give its `oid` with the new price or the new total quantity. Empty if nothing was sent: the user has
    // declined, or was told what is wrong. An answer with SendState::Unknown means that the order may be live.
    virtual std::vector<NyTP_ORDER_RESULT> SendOrder(HWND parent, const std::vector<KeloOrderParam>& orders,
                                                     OrderAction action = OrderAction::New) const = 0;
    // Sends the orders for securities, futures and options without asking the user. Leaves out all others, such as
    // those for sub-brokerage. Returns how many it has passed on.
    virtual int SendSpecialOrder(const std::vector<KeloOrderParam>& orders) const = 0;

    // Dialogs in which the user searches for a symbol, or for two. They begin with the given ones. False: cancelled.
    virtual bool SymbolDlgSearchStock(HWND parent, SymbolChoice& stock) const = 0;
    virtual bool SymbolDlgSearchFuture(HWND parent, SymbolChoice& future) const = 0;
    virtual bool SymbolDlgSearchFutureM(HWND parent, SymbolChoice& nearMonth, SymbolChoice& farMonth) const = 0;
    virtual bool SymbolDlgSearchOption(HWND parent, SymbolChoice& option) const = 0;
    virtual bool SymbolDlgSearchOptionM(HWND parent, SymbolChoice& first, SymbolChoice& second) const = 0;

    // Symbols
    virtual std::optional<int> GetDealType(cstr symbol) const = 0;
    virtual std::optional<CString> GetSampleSymbol(int dealType) const = 0;
    virtual std::vector<CString> GetDefaultFuturesSymbols() const = 0;

    // Settings of the broker and of the user
    virtual TradeBarSetting GetTradeBarSetting(cstr service, int dealType) const = 0;
    virtual TradeDefaultSetting GetTradeDefaultSetting(cstr service) const = 0;
    virtual std::optional<int> GetOffsetMode(int dealType) const = 0;  // the user's NyT_OFFSET for new orders
    virtual bool GetPriceSettingFlag(int dealType) const = 0;  // true: he sends such orders without a confirmation

    virtual COLORREF GetColor(int index) const = 0;                      // a colour of the order windows
    virtual CString ConvertNumber(cstr number, int decimals) const = 0;  // "1234.5" becomes "1,234.5"

protected:
    ~IKeloTradeHelper() = default;
};

// MITPriceCode: the price at which a touch order is sent. A value from 0 to MostTicks stands for a limit price so many
// ticks away from the touch price: above it to buy, below it to sell.
namespace MITPriceCode {
enum : int { MarketWithRange = -2, Market = -1, MostTicks = 10 };
}

// CTaskRecord: a touch order. The program sends it when a trade reaches the touch price.
struct CTaskRecord {
    CString key;  // given by the program
    KeloOrderParam order;
    double touchPrice = 0;
    int priceCode = MITPriceCode::Market;
    CString problem;  // why AddTasks has refused it
};

// The touch orders of the program. They are lost when the user logs out or ends the program.
class IMITHost {
public:
    // Adds touch orders and sets their keys. Returns how many the program now holds; it refuses those that could not be
    // sent today.
    virtual int AddTasks(std::vector<CTaskRecord>& tasks) = 0;
    virtual int RemoveTasks(const std::vector<CString>& keys) = 0;  // returns how many had not been sent yet
    virtual int RemoveAllTasks() = 0;
    // Returns the touch orders of an account for one symbol; all if one of the two is empty.
    virtual std::vector<CTaskRecord> QueryTasks(cstr accountId, cstr symbol) const = 0;
    virtual int GetTaskCount() const = 0;

protected:
    ~IMITHost() = default;
};

// Hears of touch orders, whoever has set them.
class IKeloQTEvent {
public:
    enum Event : int { Touched = 1, Added = 2, Removed = 5, AllRemoved = 9 };

    // `tasks` are those that the event is about. What a listener adds reaches the later ones and who fired the event.
    virtual void OnQTEvent(int event, std::vector<CTaskRecord>& tasks) = 0;

protected:
    ~IKeloQTEvent() = default;
};

// Passes the events of touch orders to add-ins and to the program's own windows.
class IKeloQTHelper {
public:
    virtual bool AddQTSink(IKeloQTEvent* sink) = 0;  // false for null, and for one that was added before
    virtual bool RemoveQTSink(IKeloQTEvent* sink) = 0;
    virtual void FireQTEvent(int event, std::vector<CTaskRecord>& tasks) = 0;

protected:
    ~IKeloQTHelper() = default;
};
