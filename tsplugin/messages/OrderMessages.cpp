// The pages that place, change and cancel.
#include "tsplugin/messages/Records.h"

namespace Ts {
namespace {

constexpr int usualLotUnits = 1000;

enum Kind { Plain, Side, TimeInForce, Lots };

// One position of the caller's row: where the order's record keeps it, and what it is.
template <class Record>
struct Position {
    CString Record::*member = nullptr;
    Kind kind = Plain;
};

void Require(bool isSound)
{
    if (!isSound)
        throw std::invalid_argument("the row of an order is incomplete");
}

template <class Record>
void CountInShares(Record& order, CString Record::*quantity, ILotUnits* source)
{
    constexpr int wholeLots = 0, fixedPrice = 2;
    if (const int tradeType = ToInt(order.TT); tradeType != wholeLots && tradeType != fixedPrice)
        return;
    const std::int64_t units = source ? source->GetLotUnits(order.StockID) : usualLotUnits;
    order.*quantity = std::to_string(ToInt(order.*quantity) * units);
}

// The record keeps the caller's codes and counts shares; the broker gets letters and the caller's quantity.
template <class Record>
RowBuilder Sending(std::size_t leastValues, std::vector<Position<Record>> positions)
{
    return [=](Row row, const RowContext& context) {
        Require(row.size() >= leastValues && !context.accounts.empty());
        auto order = std::make_unique<Record>();
        order->AccountId = context.accounts.front().loginId;

        const std::size_t count = std::min(row.size(), positions.size());
        for (std::size_t i = 0; i < count; ++i) {
            const auto [member, kind] = positions[i];
            if (member)
                (*order).*member = row[i];
            if (kind == Side || kind == TimeInForce)
                row[i] = kind == Side ? SideToText(row[i]) : TimeInForceToText(row[i]);
        }

        if constexpr (requires { order->StockID; }) {
            for (std::size_t i = 0; i < count; ++i) {
                if (positions[i].kind == Lots)
                    CountInShares(*order, positions[i].member, context.lotUnits);
            }
        } else if (order->CommID.empty() && context.tags && context.tags->size() >= 2) {
            order->CommID = (*context.tags)[0];
            order->CommID2 = (*context.tags)[1];
        }
        context.records.push_back(std::move(order));
        return row;
    };
}

// The account of its group tells what a row of a mixed batch is. Its contracts are its second and third tags.
RowBuilder SendingMixed(RowBuilder stock, RowBuilder future)
{
    return [=](Row row, const RowContext& context) {
        const int kind = context.accounts.at(0).marketKind;
        Require(kind == MarketKind::Securities || kind == MarketKind::Emerging || kind == MarketKind::Futures);
        const Row tags =
            context.tags && !context.tags->empty() ? Row(context.tags->begin() + 1, context.tags->end()) : Row();
        const RowBuilder& build = kind == MarketKind::Futures ? future : stock;
        return build(std::move(row), {context.accounts, &tags, context.lotUnits, context.records});
    };
}

void CompleteMixedOrder(CResultOrderBase& order, const CAnswerRow& row)
{
    (dynamic_cast<CResultOrder*>(&order) ? CompleteStockOrder : CompleteFuturesOrder)(order, row);
}

Row BuildCombination(Row row, const RowContext&)
{
    constexpr std::size_t firstSide = 2, secondSide = 5;
    Require(row.size() > secondSide);
    for (const std::size_t position : {firstSide, secondSide})
        row[position] = SideToText(row[position]);
    return row;
}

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

CString OrZero(View text)
{
    return FirstOf(text, "0");
}

CString RowError(View code, View message)
{
    return std::to_string(code.empty() && message.empty() ? ResultCode::Success : ResultCode::Failed);
}

// clang-format off

// Orders

using S = CResultOrder;
using F = CResultTfxOrder;
constexpr unsigned several = Trade | MultiAccount | MultiRow;

const Columns verdict{{PreOrderType, "Type", "IsPreOrder"}, "OrderNo", "TDate", "OID", {OrZero, "Mode"},
                      {SuccessFlag, "Code"}, "Code", "CodeMsg"};
const Columns rowVerdict = Columns{{RowError, "ErrCode", "ErrMsg"}, "ErrCode", "ErrMsg"} + verdict;

const std::vector<Position<S>> stock{
    {&S::TT}, {&S::OT}, {&S::SideCode, Side}, {&S::StockID}, {&S::Qoriginal, Lots}, {&S::PriceType}, {&S::Price}, {},
    {&S::CID}, {&S::PromoteBroker}, {&S::PayType}};
const std::vector<Position<S>> placedStock{
    {&S::TDate}, {&S::TT}, {&S::OT}, {&S::OID}, {&S::OrderNo}, {&S::StockID}, {&S::SideCode, Side}};
const std::vector<Position<F>> future{
    {&F::ProductType}, {&F::CommID}, {&F::SideCode, Side}, {&F::PriceType}, {&F::Price}, {&F::Qoriginal},
    {&F::Offset}, {&F::TimeInForce, TimeInForce}, {&F::CommID2}, {&F::SideCode2, Side}, {}, {&F::CID}};

using Ss = std::vector<Position<S>>;
using Fs = std::vector<Position<F>>;

const CXMLParser CXMLParser_Order{"eOrder", Trade, {verdict},
    Sending(10, Ss(1) + stock + Ss{{&S::TimeInForce, TimeInForce}}), CompleteStockOrder};

const CXMLParser CXMLParser_MultiOrder{"eMultiOrder", several, {rowVerdict},
    Sending(8, Ss{{&S::AccountId}, {}} + stock), CompleteStockOrder};

const CXMLParser CXMLParser_ModifyOrder{"eModifyOrder", Trade, {verdict},
    Sending(12, Ss(1) + placedStock + Ss{{&S::Qoriginal, Lots}, {&S::Qcurrent, Lots}, {&S::Qmatched, Lots},
                                         {&S::PreOrderFlag}, {}, {}, {}, {&S::TimeInForce, TimeInForce}}),
    CompleteStockOrder};

const CXMLParser CXMLParser_MultiCancelOrderAll{"eMultiCancelOrder", several, {rowVerdict},
    Sending(9, Ss{{&S::AccountId}} + placedStock + Ss{{&S::PreOrderFlag}}), CompleteStockOrder};

const CXMLParser CXMLParser_OrderUnderwriting{.page = "eOrderUnderwriting", .flags = Trade, .form = AnswerForm::Text};

const CXMLParser CXMLParser_TfxOrder{"efOrder", Trade, {verdict}, Sending(13, Fs(1) + future), CompleteFuturesOrder};

const CXMLParser CXMLParser_TfxMultiOrder{"efMultiOrder", several, {rowVerdict},
    Sending(12, Fs{{&F::AccountId}, {}} + future), CompleteFuturesOrder};

const CXMLParser CXMLParser_TfxModifyOrder{"efModifyOrder", Trade, {verdict},
    Sending(14, Fs{{}, {&F::TDate}, {&F::OID}, {&F::OrderNo}, {&F::Qoriginal}, {&F::ProductType}, {&F::Qcurrent},
                   {&F::Qmatched}, {&F::PreOrderFlag}, {}, {}, {&F::PriceType}, {&F::Price},
                   {&F::TimeInForce, TimeInForce}}),
    CompleteFuturesOrder};

const CXMLParser CXMLParser_TfxMultiCancelOrder{"efMultiCancelOrder", several, {rowVerdict},
    Sending(7, Fs{{&F::AccountId}, {&F::TDate}, {&F::OID}, {&F::OrderNo}, {}, {&F::PreOrderFlag}, {&F::ProductType}}),
    CompleteFuturesOrder};

const CXMLParser CXMLParser_TfxComOrder{"efComOrder", Trade,
    {{"OID", "OrderNo", createDate, createTime, {SuccessFlag, "Code"}, "Code", "CodeMsg"}}, BuildCombination};

const CXMLParser CXMLParser_MixMultiOrder{"eXMultiOrder", Trade | MultiAccount, {},
    SendingMixed(Sending(11, Ss{{&S::AccountId}, {}} + stock + Ss{{&S::TimeInForce, TimeInForce}}),
                 Sending(14, Fs{{&F::AccountId}, {}} + future)),
    CompleteMixedOrder, AnswerForm::Blocks, {{rowVerdict + Columns{"ROID"}}, {rowVerdict}}};

const CXMLParser CXMLParser_MixDelMultiOrder{"eXMultiCancelOrder", Trade | MultiAccount, {},
    SendingMixed(Sending(13, Ss{{&S::AccountId}, {}} + placedStock + Ss(3) + Ss{{&S::PreOrderFlag}} + Ss(3)
                             + Ss{{&S::TimeInForce, TimeInForce}}),
                 Sending(10, Fs{{&F::AccountId}, {}, {&F::TDate}, {&F::OID}, {&F::OrderNo}, {}, {&F::ProductType},
                                {}, {}, {&F::PreOrderFlag}})),
    CompleteMixedOrder, AnswerForm::Blocks, {{rowVerdict}, {rowVerdict}}};

// Orders that the broker keeps until they are due. A refusal comes as the error of the whole request.

using I = CResultIOrder;
using FI = CResultTfxIOrder;
constexpr unsigned kept = Trade | RefusedAsWhole;

const Columns conditionalVerdict{{OrZero, "Mode"}, "IOID", "Date"};
const Columns slicedVerdict{{OrZero, "Mode"}, "SAOID", "TDate"};

const CXMLParser CXMLParser_IOrder{"eIOrderSet", kept, {conditionalVerdict},
    Sending<I>(19, {{&I::FromDate}, {&I::EndDate}, {&I::TT}, {&I::OT}, {&I::SideCode, Side}, {&I::StockID},
                    {&I::Qoriginal, Lots}, {}, {}, {}, {}, {&I::PayType}, {&I::TTime}, {&I::ReachFlag},
                    {&I::ComparePrice}, {&I::CompareQty}, {&I::TQty}, {&I::TSec}, {&I::Exch}}),
    CompleteConditionalOrder};

const CXMLParser CXMLParser_TfxIOrder{"efIOrderSet", kept, {conditionalVerdict},
    Sending<FI>(20, {{}, {}, {&FI::ProductType}, {&FI::CommID}, {&FI::SideCode, Side}, {}, {}, {&FI::Qoriginal},
                     {&FI::Offset}, {&FI::TimeInForce, TimeInForce}, {}, {&FI::TTime}, {&FI::ReachFlag},
                     {&FI::ComparePrice}, {&FI::CompareQty}, {&FI::TQty}, {&FI::TSec}, {&FI::Exch}, {&FI::CommID2},
                     {&FI::SideCode2, Side}}),
    CompleteConditionalOrder};

const CXMLParser CXMLParser_IOrderCancel{"eIOrderCancel", kept, {conditionalVerdict}, BuildConditionalCancel};

const CXMLParser CXMLParser_SAOrderSet{"eSAOrderSet", kept, {slicedVerdict},
    Sending<I>(15, {{&I::SATDate}, {&I::TT}, {&I::OT}, {&I::SideCode, Side}, {&I::StockID}, {&I::Qoriginal, Lots},
                    {&I::PriceType}, {&I::Price}, {}, {&I::SARow9}, {&I::PromoteBroker}, {&I::PayType}, {&I::TTime},
                    {&I::TQty}, {&I::TSec}}),
    CompleteSAOrder};

const CXMLParser CXMLParser_SAOrderCancel{"eSAOrderCancel", kept, {.columns = slicedVerdict, .record = SAVerdictRecord()}};

// clang-format on

}  // namespace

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
    };
}

}  // namespace Ts
