#include "tsplugin/messages/Records.h"

namespace Ts {
namespace {

template <class Record>
struct Member {
    CString Record::*member;
    CValue value;
};

template <class Record>
using Members = std::vector<Member<Record>>;

template <class Record>
void Fill(Record& record, const Members<Record>& members, const CAnswerRow& row)
{
    for (const auto& [member, value] : members)
        record.*member = value.Of(row);
}

template <class Record>
RecordMaker Making(Members<Record> members)
{
    return [members = std::move(members)](const CAnswerRow& row) {
        auto record = std::make_unique<Record>();
        Fill(*record, members, row);
        return record;
    };
}

template <class Record, class Detail>
RecordMaker Making(Members<Record> members, Members<Detail> detailMembers)
{
    return [members = std::move(members), detailMembers = std::move(detailMembers)](const CAnswerRow& row) {
        auto record = std::make_unique<Record>();
        Fill(*record, members, row);
        row.ForEachDetail(
            [&](const CAnswerRow& detail) { Fill(record->DetailList.emplace_back(), detailMembers, detail); });
        return record;
    };
}

template <class Record>
void Complete(CResultOrderBase& order, const Members<Record>& members, const CAnswerRow& row)
{
    for (const auto& [member, value] : members) {
        if (value.IsGivenBy(row))
            dynamic_cast<Record&>(order).*member = value.Of(row);
    }
}

template <class Record>
void CompleteOrder(CResultOrderBase& sent, const Members<Record>& verdict, const Members<Record>& state,
                   const CAnswerRow& row)
{
    Complete(sent, verdict, row);
    if (!sent.ErrCode.empty() || !sent.ErrMsg.empty() || ToInt(row["Mode"]) != 1)
        return;
    auto& order = dynamic_cast<Record&>(sent);
    const Record asSent = order;
    Complete(order, state, row);
    Complete(order, verdict, row);
    for (CString Record::*term :
         std::array<CString Record::*, 3>{&Record::SideCode, &Record::Qoriginal, &Record::TimeInForce})
        order.*term = FirstOf(asSent.*term, order.*term);
}

// Returns the date of the last change. Some pages of futures give date and time in one attribute, others in two.
CString DateOfEither(View moment, View date)
{
    return FirstOf(DateOf(moment), date);
}

CString TimeOfEither(View moment)
{
    return FirstOf(TimeOf(moment), FormatTimeMs(moment));
}

// clang-format off

template <class R>
Members<R> OrderBase()
{
    return {{&R::AccountId, "AID"}, {&R::SideCode, side}, {&R::PriceType, "PriceType"}, {&R::Price, "Price"},
            {&R::AvgPrice, "AvgPrice"}, {&R::Qoriginal, "Qoriginal"}, {&R::Qcurrent, "Qcurrent"},
            {&R::Qmatched, "Qmatched"}, {&R::RemainQty, {DiffInts, "Qcurrent", "Qmatched"}}, {&R::State, "State"},
            {&R::StateMsg, "StateMsg"}, {&R::Code, "Code"}, {&R::CodeMsg, "CodeMsg"}, {&R::Source, "Source"},
            {&R::CreateDate, createDate}, {&R::CreateTime, createTime}};
}

template <class R>
Members<R> AnyOrder()
{
    return OrderBase<R>() + Members<R>{
        {&R::TDate, "TDate"}, {&R::OrderNo, "OrderNo"}, {&R::OID, "OID"}, {&R::CID, "CID"}, {&R::Amt, "Amt"},
        {&R::PreOrderFlag, preOrder}, {&R::TimeInForce, timeInForce}, {&R::ConfirmDate, confirmDate},
        {&R::ConfirmTime, confirmTime}};
}

template <class R>
Members<R> Verdict()
{
    return {
        {&R::ErrCode, "ErrCode"}, {&R::ErrMsg, "ErrMsg"}, {&R::Code, "Code"}, {&R::CodeMsg, "CodeMsg"},
        {&R::Mode, "Mode"}, {&R::PreOrderFlag, preOrder}, {&R::PreOrderFlag, "Type"}, {&R::OrderNo, "OrderNo"},
        {&R::TDate, "TDate"}, {&R::OID, "OID"}, {&R::CID, "CID"}, {&R::CreateDate, createDate},
        {&R::CreateTime, createTime}, {&R::UpdateDate, updateDate}, {&R::UpdateTime, updateTime}};
}

template <class R>
Members<R> Stock()
{
    return {{&R::TT, "TT"}, {&R::StockID, "StockID"}, {&R::OT, "OT"}};
}

template <class R>
Members<R> Contracts()
{
    return {{&R::ProductType, "ProductType"}, {&R::CommID, "CommID"}, {&R::CommName, "CommName"},
            {&R::CommID2, "CommID2"}, {&R::CommName2, "CommName2"}};
}

template <class R>
Members<R> AnyDetail()
{
    return {{&R::Action, action}, {&R::CreateDate, createDate}, {&R::CreateTime, createTime},
            {&R::ConfirmDate, confirmDate}, {&R::ConfirmTime, confirmTime}, {&R::Qcancel, "Qcancel"},
            {&R::Qcurrent, "Qcurrent"}, {&R::QtyMatch, {FirstOf, "QtyMatch", "Qmatched"}}, {&R::Price, "Price"},
            {&R::Fee, "Fee"}, {&R::Tax, "Tax"}, {&R::MatchTime, "MatchTime"}, {&R::ODID, "ODID"}, {&R::TDate, "TDate"},
            {&R::OrderNo, "OrderNo"}, {&R::OID, "OID"}, {&R::OMID, "OMID"}, {&R::CID, "CID"}, {&R::Source, "Source"}};
}

template <class R>
Members<R> AnyFill()
{
    return {{&R::AccountId, "AID"}, {&R::TDate, "TDate"}, {&R::SideCode, side}, {&R::OrderNo, "OrderNo"},
            {&R::OID, "OID"}, {&R::OMID, "OMID"}, {&R::CID, "CID"}, {&R::Source, "Source"}, {&R::Fee, "Fee"},
            {&R::Tax, "Tax"}};
}

template <class R>
Members<R> AnyConditional()
{
    return OrderBase<R>() + Members<R>{
        {&R::Date, "Date"}, {&R::FromDate, "FromDate"}, {&R::EndDate, "EndDate"}, {&R::IOID, "IOID"},
        {&R::Qfail, "Qfail"}, {&R::Qcancel, "Qcancel"}, {&R::ActionFlags, conditionalActions},
        {&R::StateFlag, {StateFlagA, "State"}}, {&R::UpdateDate, "UpdateDate"}, {&R::UpdateTime, "UpdateTime"},
        {&R::TargetTime, "TargetTime"}, {&R::TTime, "TTime"}, {&R::ReachFlag, {ReachFlag, "ReachType"}},
        {&R::ComparePrice, "ComparePrice"}, {&R::CompareQty, "CompareQty"}, {&R::TQty, "TQty"}, {&R::TSec, "TSec"},
        {&R::Exch, "Exch"}};
}

template <class R>
Members<R> AnyReleased()
{
    return {{&R::AID, "AID"}, {&R::TDate, "TDate"}, {&R::OrderNo, "OrderNo"}, {&R::TT, "TT"}, {&R::BS, "BS"},
            {&R::PriceType, "PriceType"}, {&R::Price, "Price"}, {&R::Qoriginal, "Qoriginal"}, {&R::Qcurrent, "Qcurrent"},
            {&R::Qmatched, "Qmatched"}, {&R::Source, "Source"}, {&R::CreateTime, "CreateTime"},
            {&R::ConfirmTime, "ConfirmTime"}, {&R::UpdateTime, "UpdateTime"}, {&R::State, "State"},
            {&R::StateMsg, "StateMsg"}, {&R::LastStatus, "LastStatus"}, {&R::Code, "Code"}, {&R::CodeMsg, "CodeMsg"}};
}

template <class R>
Members<R> AnyPosition()
{
    return Contracts<R>() + Members<R>{
        {&R::Currency, "Currency"}, {&R::SideCode, side}, {&R::Qty, "Qty"}, {&R::Gain, "Gain"}, {&R::SideCode2, side2},
        {&R::Qty2, "Qty2"}, {&R::Gain2, "Gain2"}};
}

template <class R>
Members<R> PricedPosition()
{
    return AnyPosition<R>() + Members<R>{
        {&R::AvgPrice, "AvgPrice"}, {&R::RefPrice, "RefPrice"}, {&R::Deposit, {FirstOf, "Deposit", "Deposit1"}},
        {&R::AvgPrice2, "AvgPrice2"}, {&R::RefPrice2, "RefPrice2"}, {&R::Deposit2, "Deposit2"},
        {&R::ChargeQty, "ChargeQty"}, {&R::MixQty, "MixQty"}, {&R::SetQty, "SetQty"}, {&R::CID, "CID"},
        {&R::Source, "Source"}};
}

Members<CResultOrder> StockOrder()
{
    using R = CResultOrder;
    return AnyOrder<R>() + Stock<R>() + Members<R>{
        {&R::CancelQty, stockCancelled}, {&R::ActionFlags, stockActions}, {&R::StateClass, stateClass},
        {&R::UpdateDate, updateDate}, {&R::UpdateTime, updateTime}, {&R::PayType, "PayType"},
        {&R::PromoteBroker, "PromoteBroker"}, {&R::ROID, "ROID"}, {&R::CreateTimeMs, createTimeMs},
        {&R::UpdateTimeMs, updateTimeMs}, {&R::ConfirmTimeMs, confirmTimeMs}};
}

Members<CResultTfxOrder> FuturesOrder()
{
    using R = CResultTfxOrder;
    return AnyOrder<R>() + Contracts<R>() + Members<R>{
        {&R::CancelQty, cancelled}, {&R::ActionFlags, futuresActions}, {&R::StateClass, {StateFlagC, "State", "RejectFlag"}},
        {&R::UpdateDate, {DateOfEither, "UpdateTime", "UpdateDate"}}, {&R::UpdateTime, {TimeOfEither, "UpdateTime"}},
        {&R::SideCode2, side2}, {&R::Offset, "Offset"}, {&R::SessionCode, session}, {&R::OrgPrice, "OrgPrice"},
        {&R::OrgPriceType, "OrgPriceType"}, {&R::OrgCond, {TimeInForceToCode, "OrgCond"}},
        {&R::RejectFlag, "RejectFlag"}, {&R::RejectPrice, "RejectPrice"}};
}

Members<CResultHKOrder> OverseasOrder()
{
    using R = CResultHKOrder;
    return AnyOrder<R>() + Stock<R>() + Members<R>{
        {&R::CancelQty, overseasCancelled}, {&R::ActionFlags, overseasActions}, {&R::StateClass, stateClass},
        {&R::Session, "Session"}, {&R::Currency, "Currency"}, {&R::StopPrice, "StopPrice"}, {&R::Fee, "Fee"},
        {&R::SettleCurrency, "SettleCurrency"}};
}

Members<CResultHolding> Holding()
{
    using R = CResultHolding;
    return {{&R::AccountId, "AID"}, {&R::TT, "TT"}, {&R::StockID, "StockID"}, {&R::StockName, "StockName"},
            {&R::Cost, "Cost"}, {&R::RefPrice, "RefPrice"}, {&R::AMT, "AMT"}, {&R::Restricted, "Restricted"},
            {&R::Remit, "Remit"}, {&R::Payment, "Payment"}, {&R::CRSellOut, "CRSellOut"}, {&R::DBSellOut, "DBSellOut"},
            {&R::CRRedeem, "CRRedeem"}, {&R::DBRedeem, "DBRedeem"}, {&R::CRAmount, "CRAmount"},
            {&R::DBAmount, "DBAmount"}, {&R::CRSecurityAmt, "CRSecurityAmt"}, {&R::DBGuarantee, "DBGuarantee"},
            {&R::CRInt, "CRInt"}, {&R::DBInt, "DBInt"}, {&R::Fee, "Fee"}};
}

Members<CResultAnyIOrder> ConditionalVerdict(const char* id, const char* date)
{
    using R = CResultAnyIOrder;
    return {{&R::Mode, mode}, {&R::IOID, id}, {&R::Date, date}, {&R::Code, "Code"}, {&R::CodeMsg, "CodeMsg"},
            {&R::ErrCode, "ErrCode"}, {&R::ErrMsg, "ErrMsg"}};
}

}  // namespace

RecordMaker StockOrderRecord()
{
    using D = CResultStockOrderDetail;
    return Making(StockOrder(), AnyDetail<D>() + Stock<D>() + Members<D>{
        {&D::BS, "BS"}, {&D::CreateTimeMs, createTimeMs}, {&D::ConfirmTimeMs, confirmTimeMs},
        {&D::MatchTimeMs, matchTimeMs}});
}

RecordMaker StockFillRecord()
{
    using R = CResultMatch;
    return Making(AnyFill<R>() + Stock<R>() + Members<R>{
        {&R::StockName, "StockName"}, {&R::Price, "Price"}, {&R::Qmatched, "Qmatched"}, {&R::Amt, "Amt"},
        {&R::MatchDate, "TDate"}, {&R::MatchTime, matchTime}, {&R::MatchTimeMs, matchTimeMs}});
}

RecordMaker ConditionalStockOrderRecord()
{
    using R = CResultIOrder;
    using D = CResultIOrderDetail;
    return Making(
        AnyConditional<R>() + Stock<R>() + Members<R>{{&R::PayType, "PayType"}, {&R::PromoteBroker, "PromoteBroker"}},
        AnyReleased<D>() + Members<D>{
            {&D::OT, "OT"}, {&D::Closed, "Closed"}, {&D::StockID, "StockID"}, {&D::Qnext, "Qnext"},
            {&D::PayType, "PayType"}, {&D::PromoteBroker, "PromoteBroker"}, {&D::AvgPrice, "AvgPrice"}});
}

RecordMaker SAOrderRecord()
{
    using R = CResultIOrder;
    using D = CResultIOrderDetail;
    const RecordMaker make = Making(
        OrderBase<R>() + Stock<R>() + Members<R>{
            {&R::SATDate, "TDate"}, {&R::IOID, "SAOID"}, {&R::Qoriginal, "Qtotal"}, {&R::Qexec, "Qexec"},
            {&R::RemainQty, {DiffInts, "Qexec", "Qmatched"}}, {&R::ExecDate, {DateOf, "ExecTime"}},
            {&R::ExecTime, {TimeOf, "ExecTime"}}, {&R::ActionFlags, {YFlag, "CanCancel"}}, {&R::PayType, "PayType"},
            {&R::PromoteBroker, "PromoteBroker"}, {&R::UpdateDate, updateDate}, {&R::UpdateTime, updateTime},
            {&R::StateFlag, {StateFlagB, "State"}}, {&R::TTime, "TTime"}, {&R::TQty, "TQty"}, {&R::TSec, "TSec"},
            {&R::ServerID, "ServerID"}, {&R::PID, "PID"}},
        AnyReleased<D>() + Members<D>{
            {&D::Action, {CheckStateCode2, "Action"}}, {&D::CreateDate, createDate}, {&D::CreateTime, createTime},
            {&D::Qexec, "Qexec"}});
    return [make](const CAnswerRow& row) {
        auto record = make(row);
        for (D& detail : static_cast<R&>(*record).DetailList)
            detail.BS = row["BS"];
        return record;
    };
}

RecordMaker FuturesOrderRecord()
{
    using D = CResultTfxOrderDetail;
    return Making(FuturesOrder(), AnyDetail<D>() + Contracts<D>() + Members<D>{
        {&D::SideCode, side}, {&D::PriceMatch, "PriceMatch"}, {&D::Offset, "Offset"}, {&D::Currency, "Currency"},
        {&D::SideCode2, side2}, {&D::PriceMatch2, "PriceMatch2"}, {&D::QtyMatch2, "QtyMatch2"},
        {&D::PriceBefore, "PriceBefore"}, {&D::PriceAfter, "PriceAfter"}, {&D::PriceType, "PriceType"},
        {&D::TimeInForce, timeInForce}, {&D::SessionCode, session}});
}

RecordMaker FuturesFillRecord()
{
    using R = CResultTfxMatch;
    return Making(AnyFill<R>() + Contracts<R>() + Members<R>{
        {&R::MatchTime, "MatchTime"}, {&R::PriceMatch, "PriceMatch"}, {&R::QtyMatch, "QtyMatch"}, {&R::Offset, "Offset"},
        {&R::Cond, "Cond"}, {&R::Currency, "Currency"}, {&R::SessionCode, session}, {&R::SideCode2, side2},
        {&R::PriceMatch2, "PriceMatch2"}, {&R::QtyMatch2, "QtyMatch2"}});
}

RecordMaker ConditionalFuturesOrderRecord()
{
    using R = CResultTfxIOrder;
    using D = CResultTfxIOrderDetail;
    return Making(
        AnyConditional<R>() + Contracts<R>() + Members<R>{
            {&R::SideCode2, side2}, {&R::Offset, "Offset"}, {&R::TimeInForce, timeInForce}, {&R::PreOrderFlag, preOrder}},
        AnyReleased<D>() + Contracts<D>() + Members<D>{
            {&D::BS2, "BS2"}, {&D::Cond, "Cond"}, {&D::Offset, "Offset"}, {&D::OrgID, "OrgID"}});
}

RecordMaker PositionRecord()
{
    using R = CResultTfxPosition;
    return Making(PricedPosition<R>() + Members<R>{
        {&R::TDate, "TDate"}, {&R::PreTDate, "PreTDate"}, {&R::Cost, "Cost"}, {&R::Cost2, "Cost2"}, {&R::Symb, "Symb"},
        {&R::Symb2, "Symb2"}, {&R::BQty, "BQty"}, {&R::SQty, "SQty"}, {&R::BMQty, "BMQty"}, {&R::SMQty, "SMQty"},
        {&R::RealPrice, "RealPrice"}, {&R::Offset, "Offset"}, {&R::OrderNo, "OrderNo"}, {&R::OrderNo2, "OrderNo2"},
        {&R::TradeType, "TradeType"}, {&R::Price, "Price"}, {&R::Price2, "Price2"}});
}

RecordMaker OldPositionRecord()
{
    using R = CResultTfxOldPosition;
    return Making(PricedPosition<R>() + Members<R>{
        {&R::CommLongName, "CommLongName"}, {&R::CommLongName2, "CommLongName2"}, {&R::SortKey, "SortKey"}});
}

RecordMaker PositionSumRecord()
{
    using R = CResultTfxPositionSum;
    return Making(AnyPosition<R>() + Members<R>{
        {&R::QtyPreB, "QtyPreB"}, {&R::QtyPreS, "QtyPreS"}, {&R::QtyOrderB, "QtyOrderB"}, {&R::QtyOrderS, "QtyOrderS"},
        {&R::QtyMatchB, "QtyMatchB"}, {&R::QtyMatchS, "QtyMatchS"}, {&R::AvgCost, "AvgCost"}, {&R::AvgCost2, "AvgCost2"},
        {&R::CurPrice, "CurPrice"}, {&R::MPrice1, "MPrice1"}, {&R::MPrice2, "MPrice2"}});
}

RecordMaker OverseasOrderRecord()
{
    return Making(OverseasOrder());
}

RecordMaker OverseasFillRecord()
{
    using R = CResultHKMatch;
    return Making(Stock<R>() + Members<R>{
        {&R::AccountId, "AID"}, {&R::TDate, "TDate"}, {&R::SideCode, side}, {&R::Price, "Price"},
        {&R::Qmatched, "Qmatched"}, {&R::Amt, fillAmount}, {&R::OrderNo, "OrderNo"}, {&R::MatchDate, "TDate"},
        {&R::MatchTime, matchTime}, {&R::CID, "CID"}, {&R::Fee, "Fee"}, {&R::OID, "OID"}, {&R::Session, "Session"},
        {&R::Currency, "Currency"}, {&R::Source, "Source"}, {&R::PriceType, "PriceType"},
        {&R::UpdateDate, updateDate}, {&R::UpdateTime, updateTime}, {&R::UBID, "UBID"}, {&R::OMID, "OMID"},
        {&R::SettleCurrency, "SettleCurrency"}});
}

RecordMaker OverseasHoldingRecord()
{
    using R = CResultHKHolding;
    return Making(Members<R>{
        {&R::StockID, "StockID"}, {&R::StockName, "StockName"}, {&R::TT, "TT"}, {&R::QtyInfo1, "QtyInfo1"},
        {&R::NetQty, netQuantity}, {&R::QtyInfo2, "QtyInfo2"}, {&R::QtyInfo3, "QtyInfo3"},
        {&R::QtyInfo4, "QtyInfo4"}, {&R::QtyInfo5, "QtyInfo5"}, {&R::Currency, "Currency"},
        {&R::SettleCurrency, "SettleCurrency"}, {&R::StopQty, "StopQty"}, {&R::Cost, "Cost"},
        {&R::UseQty, "UseQty"}});
}

RecordMaker OverseasBalanceRecord()
{
    using R = CResultHKBankBanlance;
    return Making(Members<R>{
        {&R::AID, "AID"}, {&R::Currency, "Currency"}, {&R::Balance, "Balance"}, {&R::BuyingPower, "BuyingPower"},
        {&R::TWD1, "TWD1"}, {&R::TWD2, "TWD2"}, {&R::TWD3, "TWD3"}, {&R::BalanceTWD, "BalanceTWD"}});
}

// clang-format on

CString NetQuantity(View yesterday, View bought, View sold)
{
    return std::to_string(std::int64_t{ToInt(yesterday)} + ToInt(bought) - ToInt(sold));
}

Row BuildWithdrawal(Row row, const RowContext& context)
{
    context.records.push_back(std::make_unique<CResultWithdrawal>());
    return row;
}

RecordMaker SAVerdictRecord()
{
    return [](const CAnswerRow& row) {
        auto record = std::make_unique<CResultIOrder>();
        CompleteSAOrder(*record, row);
        record->isAnswered = true;
        return record;
    };
}

RecordMaker HoldingRecord(Balances balances)
{
    return [balances, members = Holding()](const CAnswerRow& row) {
        auto record = std::make_unique<CResultHolding>();
        Fill(*record, members, row);
        for (int group = 0; group < std::ssize(record->Qty); ++group)
            record->Qty[group] = HoldingGroupOf(row, group, balances);
        return record;
    };
}

CResultHolding::Group HoldingGroupOf(const CAnswerRow& row, int group, Balances balances)
{
    enum { Custody, Margin, Short, Odd };
    enum { Yesterday = 1, BuyOrdered, SellOrdered, Bought, Sold, Adjustment };
    const bool isMerged = balances == Balances::OddSharesInCustody;
    if (isMerged && group == Odd)
        return {};

    const auto received = [&](int ofGroup, int info) {
        const char name[] = {'Q', 't', 'y', static_cast<char>('0' + ofGroup), 'I',
                             'n', 'f', 'o', static_cast<char>('0' + info),    '\0'};
        return row[name];
    };
    const auto given = [&](int ofGroup, int info) -> std::int64_t { return ToInt(received(ofGroup, info)); };
    const auto count = [&](int info) {
        return given(group, info) + (isMerged && group == Custody ? given(Odd, info) : 0);
    };

    // Margin purchases and short sales of one day cancel out.
    std::int64_t balance = count(Yesterday) + (balances == Balances::Adjusted ? count(Adjustment) : 0);
    if (group == Margin)
        balance += std::max<std::int64_t>(count(Bought) - given(Short, Sold), 0) - count(Sold);
    else if (group == Short)
        balance += std::max<std::int64_t>(count(Sold) - given(Margin, Bought), 0) - count(Bought);
    else
        balance += count(Bought) - count(Sold);

    const auto text = [&](int info) {
        return isMerged && group == Custody ? CString(std::to_string(count(info))) : CString(received(group, info));
    };
    return {text(Yesterday),
            std::to_string(balance),
            text(BuyOrdered),
            text(Bought),
            text(SellOrdered),
            text(Sold),
            isMerged ? CString() : text(Adjustment)};
}

void CompleteStockOrder(CResultOrderBase& order, const CAnswerRow& row)
{
    static const Members<CResultOrder> verdict = Verdict<CResultOrder>()
                                                 + Members<CResultOrder>{{&CResultOrder::ROID, "ROID"},
                                                                         {&CResultOrder::CreateTimeMs, createTimeMs},
                                                                         {&CResultOrder::UpdateTimeMs, updateTimeMs}};
    static const Members<CResultOrder> state = StockOrder();
    CompleteOrder(order, verdict, state, row);
}

void CompleteFuturesOrder(CResultOrderBase& order, const CAnswerRow& row)
{
    static const Members<CResultTfxOrder> verdict =
        Verdict<CResultTfxOrder>() + Members<CResultTfxOrder>{{&CResultTfxOrder::SessionCode, session}};
    static const Members<CResultTfxOrder> state = FuturesOrder();
    CompleteOrder(order, verdict, state, row);
}

void CompleteOverseasOrder(CResultOrderBase& order, const CAnswerRow& row)
{
    static const Members<CResultHKOrder> verdict = Verdict<CResultHKOrder>();
    Complete(order, verdict, row);
}

void CompleteWithdrawal(CResultOrderBase& order, const CAnswerRow& row)
{
    using R = CResultWithdrawal;
    Complete(order, Members<R>{{&R::OID, "OID"}, {&R::Code, "Code"}, {&R::CodeMsg, "Msg"}}, row);
}

void CompleteConditionalOrder(CResultOrderBase& order, const CAnswerRow& row)
{
    Complete(order, ConditionalVerdict("IOID", "Date"), row);
}

void CompleteSAOrder(CResultOrderBase& order, const CAnswerRow& row)
{
    Complete(order, ConditionalVerdict("SAOID", row.Has("TDate") ? "TDate" : "Date"), row);
}

}  // namespace Ts
