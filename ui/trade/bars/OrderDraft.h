#pragma once

#include "modules/trade/logic/Order.h"
#include "protocol/feed/Symbols.h"

// COrderDraft: an order while it is entered. A change of one term brings the others into line.
class COrderDraft {
public:
    explicit COrderDraft(int tradeType);

    // FindSymbol: the tradable symbol of a code, an id or a whole name. A continuous contract gives its real month.
    static SharedAttr FindSymbol(cstr text);
    static int DealTypeOf(const BaseAttr& symbol);
    static bool HasEnded(cstr id);                 // true for a contract after its last day
    static SharedAttr FindNearMonth(cstr future);  // the product's next contract; null for other kinds

    // GetOrder has 0 for a quantity or price that is missing.
    const COrder& GetOrder() const { return m_order; }
    std::optional<double> GetPrice() const;
    std::optional<int> GetUnits() const { return m_units; }  // lots, shares or contracts
    cstr GetProduct(int leg) const { return leg == 0 ? m_order.prodId : m_order.prodId2; }
    int CountLegs() const { return m_order.HasTwoLegs() ? 2 : 1; }
    bool HasOwnPrice() const;
    bool IsPriceSuggested() const { return m_isPriceSuggested; }  // a suggested price follows the side
    bool AddsLegs() const;  // true: the price of two legs is their sum; false: their difference

    // The terms that this order can have; the first is the usual one.
    std::vector<int> GetTradeTypes() const;
    std::vector<int> GetOrderTypes() const;
    std::vector<int> GetOffsets() const;
    std::vector<int> GetConditions() const;
    std::vector<int> GetPriceTypes() const;

    bool Takes(const BaseAttr& symbol) const;
    bool Load(const COrder& order);  // false, and no change, for another kind of trade
    void Clear();                    // clears all but the account
    void ClearAfterOrder(int afterOrderWord);
    void StartWith(const COrder& symbols);  // the side stays open; an ended contract becomes the next one

    void NoteDay();       // remembers the day on which the user entered something
    bool IsOver() const;  // the order is of a former day, or its contract has ended

    void SetAccount(cstr tsid, const AccInfo* account);
    void SetSymbol(int leg, const SharedAttr& symbol);  // a symbol of another kind empties the leg; a spread fills both
    void SetSide(int leg, char side);
    void SetTradeType(int tradeType);
    void SetOrderType(int orderType);
    void SetOffset(int offset);
    void SetCondition(int condition);
    void SetPriceType(int priceType);
    void SetPrice(std::optional<double> price);  // makes it a limit order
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
    // Terms that came with an order from another window. The next product drops them.
    bool m_isOrderTypeGiven = false, m_isOffsetGiven = false, m_isQuantityGiven = false;  // quantity, with the side
    std::optional<double> m_price;  // kept while the session's closing price counts in its place
    bool m_isPriceSuggested = false;
    std::optional<int> m_units;
    int m_countedUnit = 0;  // shares in one unit of the last product; 0: no product so far
    int m_day = 0;          // day of the last NoteDay, yyyymmdd
};

bool IsMereSymbol(const COrder& order);                        // neither side nor price is set
bool HasSameTerms(const COrder& first, const COrder& second);  // compares all that can be entered in a form
bool MayBeginDay(int quoteEvent);                              // the event may be the first of a trading day
