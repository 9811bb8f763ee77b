/*
 * Keeps one leg of a combination as an editable row of a report. The order holds the terms:
 * TakeCell reads a changed cell and passes the value to a setter, the setter changes the order
 * through Change, and ShowOrder writes the order back to the cells. While a sent order has no
 * answer the row is locked, and Change drops what the user enters; TakeLeg goes round that lock,
 * so an answer can still replace the order. TakeQuote brings in prices and fills a limit price
 * that is still zero. LegsOf makes the legs for such rows from packs.
 */
#include "trade/strategy/views/DealRow.h"

#include "modules/records/StockKey.h"
#include "modules/trade/logic/DealMgr.h"
#include "modules/trade/logic/OrderUtil.h"
#include "modules/trade/logic/TradeFormatUtil.h"
#include "platform/drawing/Theme.h"
#include "platform/resources/Resources.h"
#include "trade/strategy/StrategyMgr.h"
#include "ui/report/ButtonCells.h"
#include "ui/report/ValueCells.h"
#include "ui/trade/OrderCells.h"

namespace {

constexpr UINT IDS_DELETE = 63688;   // 刪除
constexpr UINT IDS_PRODUCT = 38070;  // 商品

// `.item` ties an entry to its cell, so the entries needn't follow the order of the enum: Account
// comes third here but last in Column.
constexpr PelmFieldReport columns[] = {
    {.item = CDealRow::Tick, .width = 36, .kind = ColumnKind::Ticks},
    {.item = CDealRow::Actions, .captionId = 38130, .width = 52, .alignment = DT_CENTER, .sortable = false},
    {.item = CDealRow::Account, .captionId = 37502, .width = 180},
    {.item = CDealRow::Side, .captionId = 38122, .width = 100},
    {.item = CDealRow::Product, .captionId = 38123, .width = 180},
    {.item = CDealRow::ChangeProduct, .captionId = 38124, .width = 76, .alignment = DT_CENTER, .sortable = false},
    {.item = CDealRow::LastPrice, .captionId = 38125, .width = 80, .alignment = DT_RIGHT},
    {.item = CDealRow::Volume, .captionId = 38126, .width = 110, .alignment = DT_RIGHT, .editable = true},
    {.item = CDealRow::Price, .captionId = 38127, .width = 150, .alignment = DT_RIGHT, .editable = true},
    {.item = CDealRow::Offset, .captionId = 38128, .width = 70},
    {.item = CDealRow::Condition, .captionId = 38129, .width = 70},
};

// CDealTick: the tick of an order. The order alone keeps its state, so that no leg can be sent that shows no tick.
class CDealTick : public CVeltRecItemCheck {
public:
    // The `false` for the base class isn't what the row shows, as IsChecked reads the order. The
    // cell keeps a reference, so the row's order must stay the same object as long as the cell
    // lives.
    explicit CDealTick(COrder& order)
        : CVeltRecItemCheck(false)
        , m_order(order)
    {
    }

    bool IsChecked() const override { return m_order.isTicked; }
    void SetChecked(bool checked) override { m_order.isTicked = checked; }

private:
    COrder& m_order;
};

}  // namespace

std::span<const PelmFieldReport> CDealRow::GetColumns()
{
    return columns;
}

// leg.order is moved into the base class first, so the quote takes the product from GetOrder() and
// not from the emptied leg. The strategy key is a separate member and is still intact.
CDealRow::CDealRow(StrategyLeg leg)
    : CStockTradeRec(std::move(leg.order))
    , m_strategyKey(leg.strategyKey)
    , m_quote(GetOrder().prodId)
{
    COrder& order = GetOrder();
    // An order that already has a key keeps it; only one without gets a new one.
    if (order.bucketKey.empty())
        order.bucketKey = NewKey();
    // A quantity out of range isn't cut to the limit as in SetVolume: 1500 becomes 0 here, but
    // 1000 there.
    if (order.vol < 0 || order.vol > MOST_CONTRACTS)
        order.vol = 0;  // invalid, so the user has to type the quantity
    // The cells must be added in the order of Column, because CellAt uses the enum value as the
    // index and casts without a check. An item added or moved here needs the same change in the
    // enum.
    AddItem<CDealTick>(order);
    AddItem<CVeltRecItemSingleButton>(LoadString(IDS_DELETE), ID_DELETE);
    AddItem<CVeltRecItemRadioBS>(order.bs);
    AddItem<CXTPReportRecordItemText>();
    AddItem<CVeltRecItemSingleButton>(LoadString(IDS_PRODUCT), ID_CHANGE_PRODUCT);
    AddItem<CReportRecordItemNumber>();
    AddItem<CVeltRecItemVolume>(order)->SetMost(MOST_CONTRACTS);
    AddItem<CVeltRecItemPrice>(order);
    AddItem<CVeltRecItemComboOffset>(order.offset);
    AddItem<CVeltRecItemComboCond>(order.cond);
    AddItem<CXTPReportRecordItemText>();
    // Needs all cells in place. It runs before ShowOrder so that a price filled in from the quote
    // is already part of the order when the row is shown and checked.
    TakeQuote();
    ShowOrder();
}

void CDealRow::SetAccount(cstr accountId)
{
    // The same account again changes nothing, and the cells aren't rewritten.
    if (accountId != GetOrder().accountId)
        Change([&](COrder& order) { order.accountId = accountId; });
}

void CDealRow::SetContract(const CSymbolInfoFutOpt& contract)
{
    Change([&](COrder& order) {
        // Inside the change, so a locked row keeps the quote of the contract it was sent with.
        m_quote = CHeldQuote(contract.id);
        order.prodId = contract.id;
        order.prodName = contract.name;
        // The old price belongs to another contract. Zero lets TakeQuote put in the new contract's
        // price if this is a limit order and there is a quote.
        order.price = 0;
        TakeQuote();
    });
}

void CDealRow::SetVolume(int volume)
{
    Change([&](COrder& order) { order.vol = std::clamp(volume, 0, MOST_CONTRACTS); });
}

void CDealRow::SetLimit(double price)
{
    Change([&](COrder& order) {
        // exchange sets the type to Limit and returns the old one, so the condition changes only
        // on the way from market to limit. A limit order that gets a new price keeps its
        // condition, and so does any order while IsEntryEndedByPress() is true.
        if (std::exchange(order.priceType, NyT_PT::Limit) == NyT_PT::Market && !IsEntryEndedByPress())
            order.cond = NyT_COND::RestOfDay;
        order.price = price;
    });
}

void CDealRow::SetMarket()
{
    Change([](COrder& order) {
        order.priceType = NyT_PT::Market;
        order.price = 0;
        // Only RestOfDay has to give way; any other condition stays as chosen.
        if (order.cond == NyT_COND::RestOfDay)
            order.cond = NyT_COND::ImmediateOrCancel;
    });
}

void CDealRow::SetCondition(char condition)
{
    // RestOfDay needs a limit order, so a market order first becomes one at the last price. If
    // that price is still 0, TakeQuote fills it in with the first positive quote.
    if (condition == NyT_COND::RestOfDay && GetOrder().priceType == NyT_PT::Market)
        SetLimit(GetOrder().realPrice);
    Change([&](COrder& order) { order.cond = condition; });
}

// Each setter ends in ShowOrder, so the cell afterwards shows what the order took: a quantity of
// 5000 turns into 1000, and a locked row gets its old value back. Columns without a case are
// ignored.
void CDealRow::TakeCell(int column)
{
    // A lambda, so that the cast to a combo cell happens only in the cases whose column has one.
    const auto chosen = [&] { return CellAt<CVeltRecItemCombo>(static_cast<Column>(column)).GetValue(); };
    const auto& price = CellAt<CVeltRecItemPrice>(Price);
    switch (column) {
    case Side: return Change([&](COrder& order) { order.bs = static_cast<char>(chosen()); });
    case Offset: return Change([&](COrder& order) { order.offset = chosen(); });
    case Condition: return SetCondition(static_cast<char>(chosen()));
    case Volume: return SetVolume(static_cast<int>(CellAt<CVeltRecItemVolume>(Volume).GetValue()));
    case Price:
        if (price.GetKind() == NyT_PT::Market)
            return SetMarket();
        if (price.GetKind() == NyT_PT::Limit)
            return SetLimit(price.GetValue());
        // The user chose limit-up, limit-down or the reference price by its name, not as a number.
        COrder named = GetOrder();
        // The type is set on a copy. The real order must keep its old type until SetLimit, which
        // looks at it to decide whether the condition changes, and it ends up as a limit order
        // with the computed number.
        named.priceType = price.GetKind();
        return SetLimit(COrderUtil::GetExpectedPrice(named));
    }
}

// Doesn't go through Change, as a locked row must accept the answer that unlocks it.
void CDealRow::TakeLeg(const StrategyLeg& leg)
{
    // Compared before SetOrder replaces the product, or the two would be equal every time. For the
    // same contract the quote is kept.
    if (leg.order.prodId != GetOrder().prodId)
        m_quote = CHeldQuote(leg.order.prodId);
    m_strategyKey = leg.strategyKey;
    SetOrder(leg.order);
    ShowOrder();
}

bool CDealRow::TakeQuote()
{
    COrder& order = GetOrder();
    CString text;
    order.realPrice = m_quote.GetPrice(&text);
    CellAt<CReportRecordItemNumber>(LastPrice).SetValue(order.realPrice);
    GetItem(LastPrice)->SetCaption(text);
    // Only a limit order without a price takes one from the quote, so a price that is already
    // there is never overwritten. With price 0 and a quote of 85 the order gets 85 and the result
    // is true; a later 86 changes only the last price.
    if (order.priceType != NyT_PT::Limit || order.price != 0 || order.realPrice <= 0)
        return false;
    CellAt<CVeltRecItemPrice>(Price).SetValue(order.price = order.realPrice);
    return true;
}

// Changes the order, unless it is locked. An order that the broker has no trace of keeps its CID even with other terms:
// if it arrives late after all, the broker counts both as one order.
void CDealRow::Change(const std::function<void(COrder&)>& change)
{
    if (!IsLocked())
        change(GetOrder());
    // Runs for a locked row too, because the cell may already show the value that was just
    // rejected.
    ShowOrder();
}

void CDealRow::ShowOrder()
{
    const COrder& order = GetOrder();
    const bool isMarket = order.priceType == NyT_PT::Market;
    // A result text alone is no failure: the order must also be locked or refused. Otherwise the
    // preview shows what is wrong with the entry, if anything.
    const bool hasFailed = !order.resultText.empty() && (IsLocked() || (order.status & OrderStatus::Refused));
    // The bare id is the starting text, so the cell has something to show if the call leaves it
    // alone.
    AccInfo account{.displayText = order.accountId};
    CDealMgr::BuildRequestAccInfo(DealMgr()->GetTSObject(), account, order.accountId, {}, AccountKind::Futures);
    GetItem(Account)->SetCaption(GetOrder().accountText = account.displayText);
    GetItem(Product)->SetCaption(order.FormatSymbolString());
    GetItem(Product)->SetTextColor(hasFailed ? GetTheme().state : CLR_DEFAULT);

    CellAt<CVeltRecItemCombo>(Side).SetValue(order.bs);
    CellAt<CVeltRecItemVolume>(Volume).SetValue(order.vol);
    CellAt<CVeltRecItemPrice>(Price).SetValue(order.price);
    // After SetValue, so that the market kind and its text have the last word over the price of 0.
    if (isMarket)
        CellAt<CVeltRecItemPrice>(Price).SetKind(NyT_PT::Market, CTradeFormatUtil::FormatPrice(order));
    SetPreviewText(hasFailed ? order.resultText : GetEntryProblem());
    CellAt<CVeltRecItemCombo>(Offset).SetValue(order.offset);

    // Takes the full list from a fresh cell, since the one in the row may have been shortened
    // while the order was a market order. RestOfDay thus returns once the order has a limit.
    std::vector<CellChoice> conditions = CVeltRecItemComboCond(order.cond).GetChoices();
    std::erase_if(conditions,
                  [&](const CellChoice& choice) { return isMarket && choice.value == NyT_COND::RestOfDay; });
    CellAt<CVeltRecItemCombo>(Condition).SetChoices(std::move(conditions));
    CellAt<CVeltRecItemCombo>(Condition).SetValue(order.cond);

    // Also enables the cells again once TakeLeg has brought a known state. The delete button isn't
    // in the list, so the lock doesn't change it.
    for (const Column column : {Tick, Side, ChangeProduct, Volume, Price, Offset, Condition})
        CellAt<CVeltBaseRecItem>(column).Enable(!IsLocked());
}

std::vector<StrategyLeg> LegsOf(const CStrategyPackVector& packs)
{
    std::vector<StrategyLeg> legs;
    for (const CStrategyPack& pack : packs) {
        // Made once per pack, so two packs with the same contracts still count as separate
        // strategies.
        const CString key = NewKey();
        // Every leg has a quantity of 1. A contract that a pack lists twice becomes two legs, not
        // one of 2.
        for (const auto& [contract, side] : pack.legs)
            legs.push_back({MakeLegOrder(contract, side, 1), key});
    }
    return legs;
}
