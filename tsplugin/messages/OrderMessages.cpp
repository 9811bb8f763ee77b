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

void CountInShares(CResultOrder& order, CString CResultOrder::*quantity, ILotUnits* source)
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

        if constexpr (std::is_same_v<Record, CResultOrder>) {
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

void CompleteMixedOrder(CResultAnyOrder& order, const CAnswerRow& row)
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

}  // namespace

// clang-format off
std::vector<Message> OrderMessages()
{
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
    return {
        {Market::Securities, {1}, "eOrder", Trade, {verdict},
         Sending(10, Ss(1) + stock + Ss{{&S::TimeInForce, TimeInForce}}), CompleteStockOrder},

        {Market::Securities, {10}, "eMultiOrder", several, {rowVerdict},
         Sending(8, Ss{{&S::AccountId}, {}} + stock), CompleteStockOrder},

        {Market::Securities, {2, 62}, "eModifyOrder", Trade, {verdict},
         Sending(12, Ss(1) + placedStock + Ss{{&S::Qoriginal, Lots}, {&S::Qcurrent, Lots}, {&S::Qmatched, Lots},
                                              {&S::PreOrderFlag}, {}, {}, {}, {&S::TimeInForce, TimeInForce}}),
         CompleteStockOrder},

        {Market::Securities, {12}, "eMultiCancelOrder", several, {rowVerdict},
         Sending(9, Ss{{&S::AccountId}} + placedStock + Ss{{&S::PreOrderFlag}}), CompleteStockOrder},

        {.marketType = Market::Subscription, .commands = {3}, .page = "eOrderUnderwriting", .flags = Trade,
         .form = AnswerForm::Text},

        {Market::Futures, {1}, "efOrder", Trade, {verdict}, Sending(13, Fs(1) + future), CompleteFuturesOrder},

        {Market::Futures, {10}, "efMultiOrder", several, {rowVerdict},
         Sending(12, Fs{{&F::AccountId}, {}} + future), CompleteFuturesOrder},

        {Market::Futures, {2, 48}, "efModifyOrder", Trade, {verdict},
         Sending(14, Fs{{}, {&F::TDate}, {&F::OID}, {&F::OrderNo}, {&F::Qoriginal}, {&F::ProductType}, {&F::Qcurrent},
                        {&F::Qmatched}, {&F::PreOrderFlag}, {}, {}, {&F::PriceType}, {&F::Price},
                        {&F::TimeInForce, TimeInForce}}),
         CompleteFuturesOrder},

        {Market::Futures, {11}, "efMultiCancelOrder", several, {rowVerdict},
         Sending(7, Fs{{&F::AccountId}, {&F::TDate}, {&F::OID}, {&F::OrderNo}, {}, {&F::PreOrderFlag}, {&F::ProductType}}),
         CompleteFuturesOrder},

        {Market::Futures, {50}, "efComOrder", Trade,
         {{"OID", "OrderNo", createDate, createTime, {SuccessFlag, "Code"}, "Code", "CodeMsg"}}, BuildCombination},

        {Market::Mixed, {1, 3}, "eXMultiOrder", Trade | MultiAccount, {},
         SendingMixed(Sending(11, Ss{{&S::AccountId}, {}} + stock + Ss{{&S::TimeInForce, TimeInForce}}),
                      Sending(14, Fs{{&F::AccountId}, {}} + future)),
         CompleteMixedOrder, AnswerForm::Blocks, {{rowVerdict + Columns{"ROID"}}, {rowVerdict}}},

        {Market::Mixed, {2, 4}, "eXMultiCancelOrder", Trade | MultiAccount, {},
         SendingMixed(Sending(13, Ss{{&S::AccountId}, {}} + placedStock + Ss(3) + Ss{{&S::PreOrderFlag}} + Ss(3)
                                  + Ss{{&S::TimeInForce, TimeInForce}}),
                      Sending(10, Fs{{&F::AccountId}, {}, {&F::TDate}, {&F::OID}, {&F::OrderNo}, {}, {&F::ProductType},
                                     {}, {}, {&F::PreOrderFlag}})),
         CompleteMixedOrder, AnswerForm::Blocks, {{rowVerdict}, {rowVerdict}}},
    };
}
// clang-format on

}  // namespace Ts
