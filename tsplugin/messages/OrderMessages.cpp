// The pages that place, change and cancel orders.
#include "tsplugin/messages/Records.h"

namespace Ts {
namespace {

// Used when the context has no ILotUnits to ask.
constexpr int usualLotUnits = 1000;
constexpr View repricing = "2";  // first value in a request to change an order, if the price is to be changed

// Plain values are stored and sent as they are. Side and TimeInForce are stored as codes and sent
// as text. Lots are stored in shares and sent unchanged. MarketCode is converted for sending, and
// NewTerm is stored only if the row asks for a new price.
enum Kind { Plain, Side, TimeInForce, Lots, MarketCode, NewTerm };

// Position: what one value in the caller's row means: in which member of the order's record it is stored, and how it is
// converted.
template <class Record>
struct Position {
    // Null for a value that is sent without being recorded. An empty entry therefore just holds a
    // place, and Ss(3) skips three values.
    CString Record::*member = nullptr;
    Kind kind = Plain;
};

// Throws the std::invalid_argument that RowBuilder promises for a row that cannot be sent.
void Require(bool isSound)
{
    if (!isSound)
        throw std::invalid_argument("the row of an order is incomplete");
}

// Changes the quantity only for trade types 0 and 2: "3" with 1000 units becomes "3000". Other
// types keep the number given. TT and StockID must already be in the record.
template <class Record>
void CountInShares(Record& order, CString Record::*quantity, ILotUnits* source)
{
    constexpr int wholeLots = 0, fixedPrice = 2;
    if (const int tradeType = ToInt(order.TT); tradeType != wholeLots && tradeType != fixedPrice)
        return;
    const std::int64_t units = source ? source->GetLotUnits(order.StockID) : usualLotUnits;
    order.*quantity = std::to_string(ToInt(order.*quantity) * units);
}

// Throws unless a new order for an emerging stock names its market maker and how it is paid.
template <class Record>
void RequirePayType(const Record& order, const std::vector<Position<Record>>& positions, const Row& row)
{
    // Records of other types, such as CResultIOrder, are not checked.
    if constexpr (std::is_same_v<Record, CResultOrder>) {
        // Finds the place of PayType in the list and requires the row to reach it. In
        // CXMLParser_Order that is place 11, so a row with TT "5" needs 12 values, although 10 are
        // enough otherwise. Lists without PayType, as for cancelling, pass.
        const auto place = std::ranges::find(positions, &Record::PayType, &Position<Record>::member);
        const bool isEmerging = order.TT == "5" || order.TT == "6";
        Require(!isEmerging || place == positions.end() || place - positions.begin() < std::ssize(row));
    }
}

// Makes the record of an order, and the row that the broker gets. The record keeps the caller's codes, with quantities
// in shares. The row has letters for the codes, and the caller's quantities.
template <class Record>
RowBuilder Sending(std::size_t leastValues, std::vector<Position<Record>> positions)
{
    // Captures by copy, because the lists passed to Sending are temporaries that are gone when the
    // builder is called.
    return [=](Row row, const RowContext& context) {
        // Must come first: front() below needs an account, and leastValues protects the places
        // that have to be filled.
        Require(row.size() >= leastValues && !context.accounts.empty());
        auto order = std::make_unique<Record>();
        // A default. Batch rows that start with AccountId replace it in the loop.
        order->AccountId = context.accounts.front().loginId;

        // Values beyond the list are sent unchanged, and members beyond the end of the row keep
        // their initial value.
        const std::size_t count = std::min(row.size(), positions.size());
        for (std::size_t i = 0; i < count; ++i) {
            const auto [member, kind] = positions[i];
            // Stored before the conversions below, so the record gets the caller's code and the
            // broker gets the text. NewTerm looks at the first value of the row, which its list
            // leaves unconverted.
            if (member && (kind != NewTerm || row[0] == repricing))
                (*order).*member = row[i];
            if (kind == MarketCode)
                row[i] = CodeToSF(row[i]);
            if (kind == Side || kind == TimeInForce)
                row[i] = kind == Side ? SideToText(row[i]) : TimeInForceToText(row[i]);
        }

        if constexpr (requires { order->StockID; }) {
            // A second pass, so that TT and StockID are stored wherever they stand in the list
            // relative to the quantity.
            for (std::size_t i = 0; i < count; ++i) {
                if (positions[i].kind == Lots)
                    CountInShares(*order, positions[i].member, context.lotUnits);
            }
            RequirePayType(*order, positions, row);
        } else if (order->CommID.empty() && context.tags && context.tags->size() >= 2) {
            // Rows that cancel or change a futures order carry no contract, so it is taken from
            // the tags. A contract given in the row has precedence.
            order->CommID = (*context.tags)[0];
            order->CommID2 = (*context.tags)[1];
        }
        // Added last, so a row that is refused by a check above leaves no record behind.
        context.records.push_back(std::move(order));
        return row;
    };
}

// Builds the rows of a batch with several kinds of orders. The account of a group tells the kind of its rows; a row's
// contracts are in its second and third tag.
RowBuilder SendingMixed(RowBuilder stock, RowBuilder future, RowBuilder overseas)
{
    // Chooses one of three builders by the market kind of the first account and hands the row on
    // to it. That builder makes the record and adds it to the same list.
    return [=](Row row, const RowContext& context) {
        const int kind = context.accounts.at(0).marketKind;
        // A range check, which relies on Securities being the lowest and Emerging the highest
        // kind. Kinds other than Futures and SubBrokerage use the stock builder.
        Require(kind >= MarketKind::Securities && kind <= MarketKind::Emerging);
        // Drops the first tag, since Sending expects the contracts at places 0 and 1: tags A, X, Y
        // become X, Y. Missing or empty tags give an empty row.
        const Row tags =
            context.tags && !context.tags->empty() ? Row(context.tags->begin() + 1, context.tags->end()) : Row();
        const RowBuilder& shares = kind == MarketKind::SubBrokerage ? overseas : stock;
        const RowBuilder& build = kind == MarketKind::Futures ? future : shares;
        // The pointer to the local tags is good only during this call, which is enough because the
        // builder reads them before it returns.
        return build(std::move(row), {context.accounts, &tags, context.lotUnits, context.records});
    };
}

// The type of the record, which SendingMixed fixed when the row was built, decides how the answer
// is read. A record that is neither overseas nor stock is treated as futures.
void CompleteMixedOrder(CResultOrderBase& order, const CAnswerRow& row)
{
    if (dynamic_cast<CResultHKOrder*>(&order))
        return CompleteOverseasOrder(order, row);
    (dynamic_cast<CResultOrder*>(&order) ? CompleteStockOrder : CompleteFuturesOrder)(order, row);
}

// Only converts the sides at places 2 and 5, so the row needs at least six values. It adds no
// record, which is why the message that uses it has no completer.
Row BuildCombination(Row row, const RowContext&)
{
    constexpr std::size_t firstSide = 2, secondSide = 5;
    Require(row.size() > secondSide);
    for (const std::size_t position : {firstSide, secondSide})
        row[position] = SideToText(row[position]);
    return row;
}

// Converts the second value from the caller's market code and leaves the rest alone. No record is
// added to the results.
Row BuildConditionalCancel(Row row, const RowContext&)
{
    constexpr std::size_t market = 1;
    row.at(market) = CodeToSF(row.at(market));
    return row;
}

CString PreOrderType(View type, View isPreOrder)
{
    return FirstOf(type, YFlag(isPreOrder));
}

// Returns the type of an order in a batch; empty if the order has failed.
CString TypeUnlessFailed(View type, View isPreOrder, View code, View message)
{
    // Either a code or a message is enough to count as failed.
    return code.empty() && message.empty() ? PreOrderType(type, isPreOrder) : CString();
}

// clang-format off

// Pages for orders

using S = CResultOrder;
using F = CResultTfxOrder;
constexpr unsigned several = Trade | MultiAccount | MultiRow;

const CValue preOrderType{PreOrderType, "Type", "IsPreOrder"};
// Code is given twice: as a flag of success in column 5 and unchanged in column 6.
const Columns verdict{
    {0, preOrderType}, {1, "OrderNo"}, {2, "TDate"}, {3, "OID"}, {4, mode}, {5, {SuccessFlag, "Code"}},
    {6, "Code"}, {7, "CodeMsg"}};
// The first three columns of every row in a batch, so that a caller finds the error in the same
// place whichever page was used.
const Columns rowFault{{0, rowError}, {1, "ErrCode"}, {2, "ErrMsg"}};
// Starts at 4 and leaves column 3 to the type, which stock and futures batches form differently.
const Columns rowOrder{
    {4, "OrderNo"}, {5, "TDate"}, {6, "OID"}, {7, mode}, {8, {SuccessFlag, "Code"}}, {9, "Code"}, {10, "CodeMsg"}};
const Columns rowVerdict = rowFault + Columns{{3, preOrderType}} + rowOrder;
// Passes ErrCode and ErrMsg along with the type, so that column 3 stays empty for an order that
// has failed.
const Columns futuresRowVerdict =
    rowFault + Columns{{3, {TypeUnlessFailed, "Type", "IsPreOrder", "ErrCode", "ErrMsg"}}} + rowOrder;

// An entry's index, plus the number of entries put before the list, is its place in the row.
// Adding or removing one here shifts all values after it on the three pages that use the list.
const std::vector<Position<S>> stock{
    {&S::TT}, {&S::OT}, {&S::SideCode, Side}, {&S::StockID}, {&S::Qoriginal, Lots}, {&S::PriceType}, {&S::Price}, {},
    {&S::CID}, {&S::PromoteBroker}, {&S::PayType}};
// Identifies an order that was placed before; used for changing and cancelling.
const std::vector<Position<S>> placedStock{
    {&S::TDate}, {&S::TT}, {&S::OT}, {&S::OID}, {&S::OrderNo}, {&S::StockID}, {&S::SideCode, Side}};
const std::vector<Position<F>> future{
    {&F::ProductType}, {&F::CommID}, {&F::SideCode, Side}, {&F::PriceType}, {&F::Price}, {&F::Qoriginal},
    {&F::Offset}, {&F::TimeInForce, TimeInForce}, {&F::CommID2}, {&F::SideCode2, Side}, {}, {&F::CID}};

using Ss = std::vector<Position<S>>;
using Fs = std::vector<Position<F>>;

// With one value skipped in front, CID is at place 9 and is the last one required. PromoteBroker,
// PayType and TimeInForce, at places 10 to 12, may be missing.
const CXMLParser CXMLParser_Order{"eOrder", Trade, {verdict},
    Sending(10, Ss(1) + stock + Ss{{&S::TimeInForce, TimeInForce}}), CompleteStockOrder};

// Two values stand before the list, so Price is at place 8. Eight values are enough, which means
// that Price and those after it may be left out.
const CXMLParser CXMLParser_MultiOrder{"eMultiOrder", several, {rowVerdict},
    Sending(8, Ss{{&S::AccountId}, {}} + stock), CompleteStockOrder};

// All three quantities are stored in shares. Twelve values reach as far as PreOrderFlag at place
// 11; TimeInForce at place 15 is optional.
const CXMLParser CXMLParser_ModifyOrder{"eModifyOrder", Trade, {verdict},
    Sending(12, Ss(1) + placedStock + Ss{{&S::Qoriginal, Lots}, {&S::Qcurrent, Lots}, {&S::Qmatched, Lots},
                                         {&S::PreOrderFlag}, {}, {}, {}, {&S::TimeInForce, TimeInForce}}),
    CompleteStockOrder};

const CXMLParser CXMLParser_MultiCancelOrderAll{"eMultiCancelOrder", several, {rowVerdict},
    Sending(9, Ss{{&S::AccountId}} + placedStock + Ss{{&S::PreOrderFlag}}), CompleteStockOrder};

// Has no row builder and no completer, so it adds no order record. The caller gets the text of the
// answer.
const CXMLParser CXMLParser_OrderUnderwriting{.page = "eOrderUnderwriting", .flags = Trade, .form = AnswerForm::Text};

const CXMLParser CXMLParser_CancelUnderwriting{.page = "eCancelUnderwriting", .flags = Trade, .form = AnswerForm::Text};

const CXMLParser CXMLParser_TfxOrder{"efOrder", Trade, {verdict}, Sending(13, Fs(1) + future), CompleteFuturesOrder};

// Two values and the list make 14 places, of which 12 are required: CID at place 13 may be
// missing.
const CXMLParser CXMLParser_TfxMultiOrder{"efMultiOrder", several, {futuresRowVerdict},
    Sending(12, Fs{{&F::AccountId}, {}} + future), CompleteFuturesOrder};

// The first value tells what is changed. Unless it is "2", PriceType and Price at places 11 and 12
// are sent but not recorded, so the record does not show a price that was not asked for.
const CXMLParser CXMLParser_TfxModifyOrder{"efModifyOrder", Trade, {verdict},
    Sending(14, Fs{{}, {&F::TDate}, {&F::OID}, {&F::OrderNo}, {&F::Qoriginal}, {&F::ProductType}, {&F::Qcurrent},
                   {&F::Qmatched}, {&F::PreOrderFlag}, {}, {}, {&F::PriceType, NewTerm}, {&F::Price, NewTerm},
                   {&F::TimeInForce, TimeInForce}}),
    CompleteFuturesOrder};

// The list has no CommID, so Sending fills the contracts of the record from the tags.
const CXMLParser CXMLParser_TfxMultiCancelOrder{"efMultiCancelOrder", several, {futuresRowVerdict},
    Sending(7, Fs{{&F::AccountId}, {&F::TDate}, {&F::OID}, {&F::OrderNo}, {}, {&F::PreOrderFlag}, {&F::ProductType}}),
    CompleteFuturesOrder};

const CXMLParser CXMLParser_TfxComOrder{"efComOrder", Trade,
    {{{0, "OID"}, {1, "OrderNo"}, {2, createDate}, {3, createTime}, {4, {SuccessFlag, "Code"}}, {5, "Code"},
      {6, "CodeMsg"}}},
    BuildCombination};

// Pages for orders of the sub-brokerage. The caller and the broker both count shares.

using H = CResultHKOrder;
using Hs = std::vector<Position<H>>;
// The columns of these pages have no place for an error code, so a refusal has to become the error
// of the whole request.
constexpr unsigned one = Trade | RefusedAsWhole;

// Qoriginal is not marked as Lots, so the record keeps the caller's number.
const Hs overseas{{&H::TT}, {&H::OT}, {&H::SideCode, Side}, {&H::StockID}, {&H::Qoriginal}, {&H::PriceType}, {&H::Price},
                  {}, {&H::CID}};
const Hs placedOverseas{{&H::TDate}, {&H::TT}, {&H::OT}, {&H::OID}, {&H::OrderNo}, {&H::StockID}, {&H::SideCode, Side}};
// Differs from placedOverseas in having no OT, so the places after TT are one lower.
const Hs overseasToCancel{{&H::AccountId}, {&H::TDate}, {&H::TT}, {&H::OID}, {&H::OrderNo}, {&H::StockID},
                          {&H::SideCode, Side}};
const Columns overseasRowVerdict = rowFault + Columns{
    {3, "Type"}, {4, "OrderNo"}, {5, "OID"}, {6, "TDate"}, {7, mode}};

const CXMLParser CHKOrder{"eHKOrder", one, {{
    {0, "TDate"}, {1, "OID"}, {2, "OrderNo"}, {3, "Type"}, {4, mode}}},
    Sending(4, Hs{{&H::AccountId}} + overseas), CompleteOverseasOrder};

const CXMLParser CHKModifyOrder{"eHKModifyOrder", one, {{
    {0, "TDate"}, {1, "OID"}, {2, "ODID"}, {3, "OrderNo"}, {4, mode}}},
    Sending(8, Hs{{&H::AccountId}} + placedOverseas), CompleteOverseasOrder};

// Column 3 is left out and thus written empty, which keeps mode in column 4 as for CHKOrder.
const CXMLParser CHKCancelPreOrderDel{"eHKCancelPreDelete", one, {{
    {0, "TDate"}, {1, "OID"}, {2, "OrderNo"}, {4, mode}}},
    Sending(7, overseasToCancel), CompleteOverseasOrder};

// Not marked MultiAccount, unlike the batches for stocks and futures, though each row starts with
// an account.
const CXMLParser CHKMultiOrder{"eHKMultiOrder", Trade | MultiRow, {overseasRowVerdict},
    Sending(5, Hs{{&H::AccountId}, {&H::TDate}} + overseas), CompleteOverseasOrder};

const CXMLParser CHKMultiCancelOrder{"eHKMultiCancelOrder", Trade | MultiRow, {rowFault + Columns{
    {3, {OrZero, ""}}, {4, "OrderNo"}, {5, "OID"}, {6, "TDate"}, {7, "ODID"}, {8, mode}}},
    Sending(7, overseasToCancel), CompleteOverseasOrder};

// Pages for batches with orders of several accounts

const CXMLParser CXMLParser_MixMultiOrder{"eXMultiOrder", Trade | MultiAccount, {},
    SendingMixed(Sending(11, Ss{{&S::AccountId}, {}} + stock + Ss{{&S::TimeInForce, TimeInForce}}),
                 Sending(14, Fs{{&F::AccountId}, {}} + future),
                 Sending(5, Hs{{&H::AccountId}, {&H::TDate}} + overseas)),
    CompleteMixedOrder, AnswerForm::Blocks,
    {{rowVerdict + Columns{{11, "ROID"}}}, {futuresRowVerdict}, {overseasRowVerdict}}};

// Each builder has its own layout: PreOrderFlag is at place 12 for stocks, 9 for futures and 11
// overseas, and is the last required value in each. The three tables at the end must stay in the
// order securities, futures, sub-brokerage, by which the blocks of the answer are read.
const CXMLParser CXMLParser_MixDelMultiOrder{"eXMultiCancelOrder", Trade | MultiAccount, {},
    SendingMixed(Sending(13, Ss{{&S::AccountId}, {}} + placedStock + Ss(3) + Ss{{&S::PreOrderFlag}} + Ss(3)
                             + Ss{{&S::TimeInForce, TimeInForce}}),
                 Sending(10, Fs{{&F::AccountId}, {}, {&F::TDate}, {&F::OID}, {&F::OrderNo}, {}, {&F::ProductType},
                                {}, {}, {&F::PreOrderFlag}}),
                 Sending(12, Hs{{&H::AccountId}, {}} + placedOverseas + Hs(2) + Hs{{&H::PreOrderFlag}})),
    CompleteMixedOrder, AnswerForm::Blocks, {{rowVerdict}, {futuresRowVerdict}, {rowFault + Columns{
    {3, {OrZero, "Type"}}, {4, "OrderNo"}, {5, "TDate"}, {6, "OID"}, {7, mode}, {8, "ODID"}}}}};

// Pages for orders that the broker keeps until they are due. A refusal is returned as the error of the whole request.

using I = CResultIOrder;
using FI = CResultTfxIOrder;
constexpr unsigned kept = Trade | RefusedAsWhole;

const Columns conditionalVerdict{{0, mode}, {1, "IOID"}, {2, "Date"}};
const Columns slicedVerdict{{0, mode}, {1, "SAOID"}, {2, "TDate"}};

// The record type is named because it cannot be deduced from the braced list. All 19 places are
// required, and RequirePayType does not check this type of record.
const CXMLParser CXMLParser_IOrder{"eIOrderSet", kept, {conditionalVerdict},
    Sending<I>(19, {{&I::FromDate}, {&I::EndDate}, {&I::TT}, {&I::OT}, {&I::SideCode, Side}, {&I::StockID},
                    {&I::Qoriginal, Lots}, {}, {}, {}, {}, {&I::PayType}, {&I::TTime}, {&I::ReachFlag},
                    {&I::ComparePrice}, {&I::CompareQty}, {&I::TQty}, {&I::TSec}, {&I::Exch}}),
    CompleteConditionalOrder};

// The quantity is stored as the caller gave it, since contracts are not counted in lots of shares.
// The name in socketName is used in place of the page's when the caller carries the request
// himself.
const CXMLParser CXMLParser_TfxIOrder{
    .page = "efIOrderSet", .flags = kept, .rows = {conditionalVerdict},
    .BuildRow = Sending<FI>(20, {{}, {}, {&FI::ProductType}, {&FI::CommID}, {&FI::SideCode, Side}, {}, {},
                     {&FI::Qoriginal}, {&FI::Offset}, {&FI::TimeInForce, TimeInForce}, {}, {&FI::TTime},
                     {&FI::ReachFlag}, {&FI::ComparePrice}, {&FI::CompareQty}, {&FI::TQty}, {&FI::TSec}, {&FI::Exch},
                     {&FI::CommID2}, {&FI::SideCode2, Side}}),
    .complete = CompleteConditionalOrder,
    .socketName = "efIOrderSet.aspx"};

// Serves both securities, as command 32, and futures, as command 39. The market is in the row
// itself, where BuildConditionalCancel converts it.
const CXMLParser CXMLParser_IOrderCancel{"eIOrderCancel", kept, {conditionalVerdict}, BuildConditionalCancel};

// Stock and futures orders are executed by the same page and differ only in the record type R. The
// market at place 2 is converted for the broker but not stored.
template <class R>
CXMLParser Executing()
{
    return {"eIExecute", kept, {conditionalVerdict},
            Sending<R>(4, {{}, {&R::Date}, {nullptr, MarketCode}, {&R::IOID}}), CompleteConditionalOrder};
}

// Differs from Executing in its flags and columns: in a batch each row has its own error, so a
// refusal does not fail the whole request. The row has no value in front of the date.
template <class R>
CXMLParser CancellingSeveral()
{
    return {"eIOrderMultiCancel", several, {rowFault + Columns{{3, mode}, {4, "IOID"}, {5, "Date"}}},
            Sending<R>(3, {{&R::Date}, {nullptr, MarketCode}, {&R::IOID}}), CompleteConditionalOrder};
}

const CXMLParser CXMLParser_IExe = Executing<I>();
const CXMLParser CXMLParser_TfxIExe = Executing<FI>();
const CXMLParser CXMLParser_IMultiCancelOrderAll = CancellingSeveral<I>();
const CXMLParser CXMLParser_TfxIMultiCancelOrderAll = CancellingSeveral<FI>();

const CXMLParser CXMLParser_Iavg{"eIavg", 0, {rowFault}};

// All 15 places are required. The quantity is stored in shares if TT is 0 or 2, and the answer is
// read by CompleteSAOrder, not by the completer of the conditional orders.
const CXMLParser CXMLParser_SAOrderSet{"eSAOrderSet", kept, {slicedVerdict},
    Sending<I>(15, {{&I::SATDate}, {&I::TT}, {&I::OT}, {&I::SideCode, Side}, {&I::StockID}, {&I::Qoriginal, Lots},
                    {&I::PriceType}, {&I::Price}, {}, {&I::SARow9}, {&I::PromoteBroker}, {&I::PayType}, {&I::TTime},
                    {&I::TQty}, {&I::TSec}}),
    CompleteSAOrder};

// Without a row builder nothing is recorded when the request is sent. The record is made from the
// answer, by SAVerdictRecord.
const CXMLParser CXMLParser_SAOrderCancel{"eSAOrderCancel", kept, {.columns = slicedVerdict, .record = SAVerdictRecord()}};

// A row that has failed also gets a record, so that records and rows have the same positions.
const CXMLParser CXMLParser_SAMultiCancelOrder{"eSAOrderMultiCancel", several, {
    .columns = rowFault + Columns{{3, mode}, {4, "SAOID"}, {5, "Date"}}, .record = SAVerdictRecord()}};

// clang-format on

}  // namespace

// A number may occur once for each market, since a trade must be a single message and
// CreateMessageParsers returns every match. The same number means different things in different
// markets: 2 changes an order for Securities, but cancels an underwriting for Subscription.
std::vector<Command> OrderMessages()
{
    return {
        {Market::Securities, {1}, &CXMLParser_Order},
        {Market::Securities, {10}, &CXMLParser_MultiOrder},
        {Market::Securities, {2, 62}, &CXMLParser_ModifyOrder},
        {Market::Securities, {12}, &CXMLParser_MultiCancelOrderAll},
        {Market::Subscription, {3}, &CXMLParser_OrderUnderwriting},
        {Market::Futures, {1}, &CXMLParser_TfxOrder},
        {Market::Futures, {10}, &CXMLParser_TfxMultiOrder},
        {Market::Futures, {2, 48}, &CXMLParser_TfxModifyOrder},
        {Market::Futures, {11}, &CXMLParser_TfxMultiCancelOrder},
        {Market::Futures, {50}, &CXMLParser_TfxComOrder},
        {Market::Mixed, {1, 3}, &CXMLParser_MixMultiOrder},
        {Market::Mixed, {2, 4}, &CXMLParser_MixDelMultiOrder},
        {Market::Securities, {28}, &CXMLParser_IOrder},
        {Market::Securities, {32}, &CXMLParser_IOrderCancel},
        {Market::Futures, {32}, &CXMLParser_TfxIOrder},
        {Market::Futures, {39}, &CXMLParser_IOrderCancel},
        {Market::Securities, {54}, &CXMLParser_SAOrderSet},
        {Market::Securities, {55}, &CXMLParser_SAOrderCancel},
        {Market::Securities, {56}, &CXMLParser_SAMultiCancelOrder},
        {Market::Securities, {27}, &CXMLParser_Iavg},
        {Market::Securities, {31}, &CXMLParser_IExe},
        {Market::Securities, {35}, &CXMLParser_IMultiCancelOrderAll},
        {Market::Futures, {38}, &CXMLParser_TfxIExe},
        {Market::Futures, {40}, &CXMLParser_TfxIMultiCancelOrderAll},
        {Market::Subscription, {2}, &CXMLParser_CancelUnderwriting},
        {Market::SubBrokerage, {1}, &CHKOrder},
        {Market::SubBrokerage, {2}, &CHKModifyOrder},
        {Market::SubBrokerage, {23}, &CHKCancelPreOrderDel},
        {Market::SubBrokerage, {10}, &CHKMultiOrder},
        {Market::SubBrokerage, {11}, &CHKMultiCancelOrder},
    };
}

}  // namespace Ts
