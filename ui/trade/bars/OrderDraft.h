#pragma once

#include "modules/trade/logic/Order.h"
#include "protocol/feed/Symbols.h"

// An order while it is entered. Whatever is changed, its other terms are brought into line.
class COrderDraft {
public:
    explicit COrderDraft(int tradeType);

    // The tradable symbol that a code, an id or a whole name stands for; of a continuous contract its real month.
    static SharedAttr FindSymbol(cstr text);
    static int DealTypeOf(const BaseAttr& symbol);
    static bool HasEnded(cstr id);                 // a contract after its last day; it gets no further quotes
    static SharedAttr FindNearMonth(cstr future);  // of the same product; null for all but futures

    // Quantity and price are 0 while they are missing.
    const COrder& GetOrder() const { return m_order; }
    std::optional<double> GetPrice() const;
    std::optional<int> GetUnits() const { return m_units; }  // lots, shares or contracts
    cstr GetProduct(int leg) const { return leg == 0 ? m_order.prodId : m_order.prodId2; }
    int CountLegs() const { return m_order.HasTwoLegs() ? 2 : 1; }
    bool HasOwnPrice() const;
    bool IsPriceSuggested() const { return m_isPriceSuggested; }  // until the user gives one it follows the side
    bool AddsLegs() const;                                        // the price of two legs is their sum

    // The choices as things stand; the first is the usual one.
    std::vector<int> GetTradeTypes() const;
    std::vector<int> GetOrderTypes() const;
    std::vector<int> GetOffsets() const;
    std::vector<int> GetConditions() const;
    std::vector<int> GetPriceTypes() const;

    bool Takes(const BaseAttr& symbol) const;
    bool Load(const COrder& order);  // false, and no change, for another kind of trade
    void Clear();                    // all but the account
    void ClearAfterOrder(int afterOrderWord);
    void StartWith(const COrder& symbols);  // without a side. What has ended gives way to the near month

    void NoteDay();       // the user has entered something
    bool IsOver() const;  // the day on which he did, or a contract

    void SetAccount(cstr tsid, const AccInfo* account);
    void SetSymbol(int leg, const SharedAttr& symbol);  // null, or what it does not take: none. A spread fills both.
    void SetSide(int leg, char side);
    void SetTradeType(int tradeType);
    void SetOrderType(int orderType);
    void SetOffset(int offset);
    void SetCondition(int condition);
    void SetPriceType(int priceType);
    void SetPrice(std::optional<double> price);  // a limit
    void SetUnits(std::optional<int> units);
    void StepPrice(bool up);
    void StepUnits(int step);

private:
    void DropGivenTerms();
    void PutSymbol(int leg, const SharedAttr& symbol);
    void StartPriceAfresh();
    void SuggestPrice();
    int GetUsualOffset() const;
    std::optional<int> GetUsualUnits() const;
    void Settle();

    const int m_usualTradeType;
    COrder m_order;
    AccInfo m_rights;  // rights of the account, without its secrets
    // With an order, not chosen here.
    bool m_isOrderTypeGiven = false, m_isOffsetGiven = false, m_isQuantityGiven = false;  // the last: and side
    std::optional<double> m_price;  // kept while the session's closing price counts in its place
    bool m_isPriceSuggested = false;
    std::optional<int> m_units;
    int m_countedUnit = 0;  // shares in one of them, as the last product had it; 0: there was none
    int m_day = 0;          // yyyymmdd
};

bool IsMereSymbol(const COrder& order);                        // without a side or a price
bool HasSameTerms(const COrder& first, const COrder& second);  // all that can be entered
bool MayBeginDay(int quoteEvent);                              // for those who wait for no quote of a certain symbol
