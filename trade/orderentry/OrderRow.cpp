/*
 * Shows one prepared order as a row of cells and reads the user's edits back. The constructor
 * makes the cells for the view's columns once; Show then stores an order, subscribes to its quotes
 * and fills each cell. ReadCell goes the other way: it applies one cell to an order passed in,
 * through OrderEdits, and leaves the row as it is, so the other cells follow only when the changed
 * order is given to Show. The symbols in m_symbols are the row's subscriptions, which Subscribe
 * exchanges and the destructor gives up.
 */
#include "trade/orderentry/OrderRow.h"

#include "modules/log/Log.h"
#include "modules/trade/logic/DealMgr.h"
#include "modules/trade/logic/OrderUtil.h"
#include "modules/trade/logic/StockMgr2.h"
#include "modules/trade/logic/TradeFormatUtil.h"
#include "platform/resources/Resources.h"
#include "trade/bucket/StoredOrders.h"
#include "trade/orderentry/OrderEdits.h"
#include "ui/report/ButtonCells.h"
#include "ui/report/ValueCells.h"
#include "ui/trade/OrderCells.h"
#include "ui/trade/OrderQuote.h"
#include "ui/trade/PriceEntry.h"

using enum OrderField;
using Words = CTradeFormatUtil;

namespace {

constexpr UINT IDS_BOARD_LOTS = 37145;        // 普通
constexpr UINT IDS_ODD_SHARES = 45621;        // 零股
constexpr UINT IDS_LONG_LIVED = 37516;        // 長效單
constexpr UINT IDS_DAY_TRADE = 37369;         // 當沖
constexpr UINT IDS_ANY_MAKER = 48865;         // 不指定
constexpr UINT IDS_SELL_FIRST = 51322;        // 現股當沖先賣
constexpr UINT IDS_AT_LIMIT = 59340;          // 限
constexpr UINT IDS_AT_PRESENT = 59350;        // 現
constexpr UINT IDS_OUR_CURRENCY = 62975;      // 台幣
constexpr UINT IDS_FOREIGN_CURRENCY = 62976;  // 外幣

constexpr int priceDecimals = 4;

template <class Cell>
Cell& As(CXTPReportRecordItem& cell)
{
    // A cast to a reference throws if the cell is of another class, so MakeCell and ShowCell must
    // agree on the kind of cell for each field.
    return dynamic_cast<Cell&>(cell);
}

CArgs ButtonOf(UINT command)
{
    // The command's id is also the id of the string for its caption.
    return {command, LoadString(command)};
}

// Fills a drop-down cell with the choices on offer, and selects `value`. A value that is not among them is added, so
// that the cell always shows what the order contains.
template <class WordFor>
void ShowChoice(CXTPReportRecordItem& cell, int value, std::vector<int> offered, WordFor wordFor)
{
    if (std::ranges::count(offered, value) == 0)
        offered.push_back(value);
    std::vector<CellChoice> choices;
    for (const int code : offered)
        choices.push_back({code, wordFor(code)});
    auto& list = As<CVeltRecItemCombo>(cell);
    list.SetChoices(std::move(choices));
    list.SetValue(value);
    // A list with a single choice is locked. If only Cash is offered but the order has another
    // type, there are two entries, and the user can go back to Cash.
    list.Enable(offered.size() > 1);
}

void ShowTick(CXTPReportRecordItem& cell, bool isTicked, bool isEnabled = true)
{
    cell.SetChecked(isTicked);
    As<CVeltRecItemCheck>(cell).Enable(isEnabled);
}

void ShowPrice(CVeltRecItemPrice& cell, const COrder& order)
{
    const bool isLimit = order.priceType == NyT_PT::Limit || order.priceType == NyT_PT::LongLivedLimit;
    // Must come before the test of IsEnabled below.
    cell.Enable(OrderEdits::HasPriceOfItsOwn(order));
    // A limit order without a price of its own, as at the closing price, is shown in words. The
    // cell is then given the kind Market instead of Limit; the order itself is not changed.
    if (isLimit && cell.IsEnabled())
        cell.SetValue(order.price);
    else
        cell.SetKind(isLimit ? NyT_PT::Market : order.priceType, Words::FormatPrice(order));
}

// Lists the codes of the market makers for the order. The first code is empty: the broker chooses.
std::vector<CString> MakersOf(const COrder& order)
{
    std::vector<CString> codes = DealMgr()->GetMarketMakersOf(order.prodId);
    codes.insert(codes.begin(), CString());
    // Keeps the order's own market maker in the list, so that the search in ShowMaker always finds
    // it.
    if (std::ranges::count(codes, order.brokerId) == 0)
        codes.push_back(order.brokerId);
    return codes;
}

void ShowMaker(CXTPReportRecordItem& cell, const COrder& order)
{
    // The cell can hold only a number, so its value is the place of the code in this list: with an
    // empty code, A and B, an order for B gets 2. ReadCell calls MakersOf again to turn the place
    // back into a code, so both must see the same sequence.
    const std::vector<CString> codes = MakersOf(order);
    std::vector<int> places(codes.size());
    std::iota(places.begin(), places.end(), 0);
    ShowChoice(cell, static_cast<int>(std::ranges::find(codes, order.brokerId) - codes.begin()), places,
               [&](int place) {
                   return place == 0 ? LoadString(IDS_ANY_MAKER) : COrderUtil::ConvertBroker(codes[place], {});
               });
}

std::vector<int> OffsetsOf(const COrder& order)
{
    std::vector<int> offsets;
    for (const auto& [offset, word] : CDealMgr::GetOffSetAry(order.dealType))
        offsets.push_back(offset);
    return offsets;
}

// Returns the symbols whose quotes the row needs. A spread that the exchange lists as a product has a quote of its own.
std::vector<CString> SymbolsOf(const COrder& order)
{
    // A listed spread gives one symbol, other orders with two legs give two. ShowQuoteOf tells
    // them apart by this number.
    if (CString spread;
        order.tradeType == NyT_TT::FuturesSpread && COrderUtil::MakeFutureMProdID(order.prodId, order.prodId2, spread))
        return {spread};
    return order.HasTwoLegs() ? std::vector{order.prodId, order.prodId2} : std::vector{order.prodId};
}

// True when both legs have the same price. That is rare for two options, and may mean that one was given the other's
// quote.
bool AreLegsPricedAlike(const COrder& order)
{
    const auto priceOf = [](cstr id) { return FindMarketPrice({.prodId = id}, NyT_BS::None); };
    const std::optional<double> first = priceOf(order.prodId);
    // Two missing prices would compare as equal, so the first must exist.
    return first && first == priceOf(order.prodId2);
}

// Makes an empty cell of the right kind for a column; Show fills it afterwards. The kind is fixed
// for the life of the row.
std::unique_ptr<CXTPReportRecordItem> MakeCell(OrderField field, const COrder& order)
{
    using namespace std;
    switch (field) {
    case Tick:
    case LongLived: return make_unique<CVeltRecItemCheck>(false);
    case SellFirst: return make_unique<CVeltRecItemCheck>(false, LoadString(IDS_SELL_FIRST));
    case Delete: return make_unique<CVeltRecItemButton>(CActionArgs{ButtonOf(RowCommand::Delete)});
    case Send: return make_unique<CVeltRecItemButton>(CActionArgs{ButtonOf(RowCommand::Send)});
    case ChangeProduct: return make_unique<CVeltRecItemButton>(CActionArgs{ButtonOf(RowCommand::ChangeProduct)});
    case DeleteAndSend:
        return make_unique<CVeltRecItemButton>(CActionArgs{ButtonOf(RowCommand::Delete), ButtonOf(RowCommand::Send)});
    case Side: return make_unique<CVeltRecItemRadioBS>(order.bs);
    case TradeType: return make_unique<CVeltRecItemComboTT>(order.tradeType);
    case Offset:
        // Futures get a checkbox for day trades if the broker allows them, and other orders a
        // drop-down list. ShowCell and ReadCell ask the cell which of the two it is.
        if (order.dealType == NyT_DEAL::Futures && DealMgr()->GetTradeDefaultSetting().hasFuturesDayTrade)
            return make_unique<CVeltRecItemCheck>(false, LoadString(IDS_DAY_TRADE));
        [[fallthrough]];
    case UnitKind:
    case OrderType:
    case Condition:
    case Settlement:
    case MarketMaker: return make_unique<CVeltRecItemCombo>(0, vector<CellChoice>());
    case Last: {
        auto last = make_unique<CReportRecordItemNumber>(CReportRecordItemNumber::INVALID, priceDecimals);
        last->SetTrimValue(true);
        return last;
    }
    case Volume: return make_unique<CVeltRecItemComboSpin>(0);
    case Price: return make_unique<CVeltRecItemPrice>(order);
    default: return make_unique<CXTPReportRecordItemText>();
    }
}

}  // namespace

COrderRow::COrderRow(const OrderGridKind& kind, const COrder& order)
    : m_kind(kind)
{
    // The sequence matters: ReadCell, FillData and FindItem all take a cell's index for the index
    // of its column.
    for (const OrderColumn& column : kind.columns)
        AddItem(MakeCell(column.field, order));
    Show(order);
}

COrderRow::~COrderRow()
{
    // An empty list gives up the quotes that the row still receives.
    Subscribe({});
}

void COrderRow::Show(const COrder& order)
{
    // The order is stored and completed first, because the subscription and the cells read it
    // through GetOrder. The subscription must come before ShowQuoteOf, which needs at least one
    // symbol.
    SetOrder(order);
    CompleteFromCodes(GetOrder());
    Subscribe(SymbolsOf(GetOrder()));
    for (int item = 0; const OrderColumn& column : m_kind.columns) {
        CXTPReportRecordItem& cell = *GetItem(item++);
        auto* entry = dynamic_cast<CVeltBaseRecItem*>(&cell);
        // Undoes the lock of an earlier call before the cell is filled. ShowPrice looks at the
        // enabled state, and ShowCell may disable the cell again for reasons of its own.
        if (entry)
            entry->Enable(true);
        ShowCell(column.field, cell);
        // A locked row can still be ticked and deleted. Buttons are switched one by one, since a
        // DeleteAndSend cell holds both commands. The lock comes after ShowCell, so that a locked
        // limit order still shows its price as a number.
        if (auto* buttons = dynamic_cast<CVeltRecItemButton*>(entry)) {
            for (CArgs& button : buttons->GetActions())
                button.enabled = !IsLocked() || button.command == RowCommand::Delete;
        } else if (entry && IsLocked() && column.field != Tick) {
            entry->Enable(false);
        }
    }
    // A problem with the entry takes precedence over the result text of the order.
    const CString problem = GetEntryProblem();
    SetPreviewText(problem.empty() ? order.resultText : problem);
    ShowQuoteOf({});
}

bool COrderRow::ShowQuoteOf(cstr symbol)
{
    // An empty symbol stands for a refresh without a new quote, as Show asks for. A symbol of
    // another row returns false and changes nothing.
    if (!symbol.empty() && std::ranges::none_of(m_symbols, [&](cstr own) { return EqualsNoCase(own, symbol); }))
        return false;
    const COrder spread{.prodId = m_symbols.front()};
    // Two legs but one symbol: the spread is quoted as a product, and its price is looked up under
    // that symbol instead of being found from the legs.
    const bool isListedSpread = GetOrder().HasTwoLegs() && m_symbols.size() == 1;
    const std::optional<double> last = FindLastPrice(isListedSpread ? spread : GetOrder());
    As<CReportRecordItemNumber>(*GetItem(m_kind.FindItem(Last)))
        .SetValue(last.value_or(CReportRecordItemNumber::INVALID));
    // Only writes to the log; the price is shown all the same. It runs for quotes of the first leg
    // alone, so a change of the second adds no entry.
    if (GetOrder().tradeType == NyT_TT::OptionCombination && EqualsNoCase(symbol, GetOrder().prodId)
        && AreLegsPricedAlike(GetOrder()))
        TradeLog().Info("{} MultiPriceRT unknown pricing exception", m_kind.className);
    GetOrder().realPrice = last.value_or(0);
    return true;
}

bool COrderRow::IsTicked() const
{
    // Asks the checkbox itself, because ReadCell doesn't carry a tick over into the order.
    return GetItem(m_kind.FindItem(Tick))->IsChecked();
}

void COrderRow::ReadCell(int item, COrder& order) const
{
    using namespace OrderEdits;
    CXTPReportRecordItem& cell = *GetItem(item);
    // Each pointer is null if the cell is of another kind. The Offset case relies on this to tell
    // a drop-down list from a checkbox.
    const auto* list = dynamic_cast<const CVeltRecItemCombo*>(&cell);
    const auto* number = dynamic_cast<const CVeltRecItemComboSpin*>(&cell);
    switch (m_kind.columns[item].field) {
    case TradeType: SetTradeType(order, list->GetValue()); break;
    case UnitKind: SetUnitKind(order, list->GetValue()); break;
    case OrderType: SetOrderType(order, list->GetValue()); break;
    case SellFirst: SetOrderType(order, cell.IsChecked() ? NyT_OT::SellFirst : NyT_OT::Cash); break;
    case Side: SetSide(order, static_cast<char>(list->GetValue())); break;
    case Volume: SetShownVolume(order, number->GetValue()); break;
    case Price:
        // A kind other than Limit was picked instead of a number and names its own price type. A
        // number goes through SetPrice, which keeps a long-lived order long-lived.
        number->GetKind() != NyT_PT::Limit ? SetPriceType(order, number->GetKind(), m_kind.edition)
                                           : SetPrice(order, number->GetValue(), m_kind.edition);
        break;
    case Offset:
        order.offset = list ? list->GetValue() : cell.IsChecked() ? NyT_OFFSET::DayTrade : NyT_OFFSET::Automatic;
        break;
    case Condition: order.cond = static_cast<char>(list->GetValue()); break;
    case Settlement: order.payType = list->GetValue(); break;
    case LongLived: SetLongLived(order, cell.IsChecked()); break;
    case MarketMaker:
        // The value is a place in the list, as set by ShowMaker; at() throws if the list has
        // become too short for it.
        order.brokerId = MakersOf(order).at(list->GetValue());
        order.brokerName = DealMgr()->GetBrokerName(order.brokerId);
        break;
    default: break;
    }
}

void COrderRow::FillData(int item, CVeltPicker& picker) const
{
    if (m_kind.columns[item].field == Price) {
        // Puts the price at which the order would trade at once ahead of those that the base class
        // adds.
        picker.Add({LoadString(m_kind.edition == ViewEdition::First ? IDS_AT_PRESENT : IDS_AT_LIMIT),
                    OrderEdits::GetFitPrice(GetOrder())});
        return CStockTradeRec::FillData(item, picker);
    }
    // Any item other than the price is treated as the quantity. With a step of 1 and a maximum of
    // 499 the picker offers 1 to 200 and leaves out 500; with a step of 100 it starts at 100, 200,
    // 300.
    for (const int steps : {1, 2, 3, 4, 5, 10, 20, 50, 100, 200, 500}) {
        if (const int volume = steps * GetVolumeStep(); volume <= OrderEdits::GetMostShown(GetOrder()))
            picker.Add({std::to_string(volume), static_cast<double>(volume)});
    }
}

double COrderRow::GetTableValue(int item, double value, int stepsUp) const
{
    if (m_kind.columns[item].field == Price)
        return CStockTradeRec::GetTableValue(item, value, stepsUp);
    // The division brings an uneven number onto a whole step first: 250 with a step of 100 and one
    // step up gives 2 + 1 steps, so 300. The result is capped at the largest quantity allowed.
    const int steps = static_cast<int>(value) / GetVolumeStep() + stepsUp;
    return std::min(steps * GetVolumeStep(), OrderEdits::GetMostShown(GetOrder()));
}

std::vector<int> COrderRow::GetPriceTypes() const
{
    return OrderEdits::GetPriceTypes(GetOrder(), m_kind.edition);
}

void COrderRow::ShowCell(OrderField field, CXTPReportRecordItem& cell)
{
    using namespace OrderEdits;
    const COrder& order = GetOrder();
    switch (field) {
    case Tick: return ShowTick(cell, order.isTicked);
    case Account: return cell.SetCaption(order.accountText);
    case TradeType: return As<CVeltRecItemCombo>(cell).SetValue(order.GetTradeType());
    case TradeTypeText: return cell.SetCaption(Words::FormatTTString(order.GetTradeType()));
    case UnitKind:
        // If the product has a unit converter, nothing is offered. ShowChoice then adds just the
        // order's own unit and locks the list.
        return ShowChoice(cell, order.emergingType,
                          DealMgr()->GetTradeUnitConverter(order.prodId) ? std::vector<int>() : std::vector{0, 1},
                          [](int isOdd) { return LoadString(isOdd ? IDS_ODD_SHARES : IDS_BOARD_LOTS); });
    case OrderType:
        return ShowChoice(cell, order.orderType, GetOrderTypes(order, m_kind.edition), Words::FormatOTString);
    case OrderTypeText: return cell.SetCaption(Words::FormatOTString(order.orderType));
    case SellFirst: return ShowTick(cell, order.orderType == NyT_OT::SellFirst, CanSellFirst(order));
    case Side:
        // In the second edition the side of an order with two legs can be seen but not changed.
        As<CVeltRecItemRadio>(cell).Enable(!order.HasTwoLegs() || m_kind.edition == ViewEdition::First);
        return As<CVeltRecItemRadio>(cell).SetValue(order.GetNetSide());
    case Market: return cell.SetCaption(order.exchangeName);
    case Product:
        // Symbols are given only for a single product; with two legs the tooltip is emptied, as
        // the cell may have shown another order before.
        cell.SetTooltip(order.HasTwoLegs() ? CString() : order.prodId);
        return cell.SetCaption(Join(GetProductTexts(), " "));
    case Volume:
        As<CVeltRecItemComboSpin>(cell).SetMost(GetMostShown(order));
        // Shows 0 if the quantity is no whole number of lots, because such an order can't be sent.
        return As<CVeltRecItemComboSpin>(cell).SetValue(
            order.vol % GetShownUnit(order) == 0 ? order.vol / GetShownUnit(order) : 0);
    case Price: return ShowPrice(As<CVeltRecItemPrice>(cell), order);
    case Offset:
        return cell.HasCheckbox() ? ShowTick(cell, order.offset == NyT_OFFSET::DayTrade)
                                  : ShowChoice(cell, order.offset, OffsetsOf(order), Words::GetOffserString);
    case Condition: return ShowChoice(cell, order.cond, GetConditions(order, m_kind.edition), Words::GetCondString);
    case Currency: return cell.SetCaption(order.currencyName);
    case Settlement:
        // Every pay type other than ForeignMoney is shown as our currency. The comparison yields 1
        // or 0, so it relies on these being the codes of HomeMoney and ForeignMoney.
        return ShowChoice(cell, order.payType != NyT_PAY::ForeignMoney, {NyT_PAY::HomeMoney, NyT_PAY::ForeignMoney},
                          [](int isOurs) { return LoadString(isOurs ? IDS_OUR_CURRENCY : IDS_FOREIGN_CURRENCY); });
    // Disabled for market orders, which SetLongLived leaves unchanged.
    case LongLived: return ShowTick(cell, order.priceType == NyT_PT::LongLivedLimit, !order.IsMarket());
    case MarketMaker: return ShowMaker(cell, order);
    // Buttons have no value to show, and Last is filled by ShowQuoteOf.
    default: return;
    }
}

// Returns the product's name, and those terms for which this view has no column: they must not be sent unseen.
std::vector<CString> COrderRow::GetProductTexts() const
{
    const COrder& order = GetOrder();
    // In CViewTradeM, for instance, a FillOrKill order has its condition named after the product,
    // because that view lacks the column. A view that gains a column drops the text by itself.
    const auto isHidden = [&](OrderField field) { return m_kind.FindItem(field) < 0; };
    std::vector<CString> texts{order.FormatSymbolString()};
    if (order.cond != NyT_COND::RestOfDay && isHidden(Condition))
        texts.push_back(Words::GetCondString(order.cond));
    if (order.priceType == NyT_PT::LongLivedLimit && isHidden(LongLived))
        texts.push_back(LoadString(IDS_LONG_LIVED));
    if (order.dealType == NyT_DEAL::SubBrokerage && order.payType == NyT_PAY::HomeMoney && isHidden(Settlement))
        texts.push_back(LoadString(IDS_OUR_CURRENCY));
    if (!order.brokerId.empty() && isHidden(MarketMaker))
        texts.push_back(COrderUtil::ConvertBroker(order.brokerId, {}));
    return texts;
}

void COrderRow::Subscribe(std::vector<CString> symbols)
{
    if (symbols == m_symbols)
        return;
    // New symbols are added before old ones are deleted, so one that is in both lists isn't given
    // up in between. This depends on the hub counting how often a symbol was added.
    for (cstr id : symbols)
        TradeHub()->AddPoolStockKey(id);
    // Stores the new list and loops over the old one. The move empties `symbols`, so the loop
    // above has to come first.
    for (cstr id : std::exchange(m_symbols, std::move(symbols)))
        TradeHub()->DelPoolStockKey(id);
}

// Returns the smallest change of the displayed quantity: 1, or a whole lot for foreign stocks, whose quantity is shown
// in shares.
int COrderRow::GetVolumeStep() const
{
    return GetOrder().dealType == NyT_DEAL::SubBrokerage ? GetOrder().GetVolUnit() : 1;
}
