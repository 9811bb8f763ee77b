// The pages that tell about an account of futures and options. Columns stand ten to a line.
#include "tsplugin/messages/Records.h"

namespace Ts {
namespace {

constexpr unsigned liveQuery = StatusQuery | MultiAccount;

// clang-format off

// Orders

const CValue formerTimeInForce{TimeInForceToCode, "OrgCond"};
const Columns head{"ProductType", "CommID", "CommName", side, "CommID2", "CommName2",
                   side2, "PriceType", "Price", createDate, createTime, timeInForce, "Offset", "Qoriginal", "Qcurrent", "Qmatched"};
const Columns step{action, createDate, createTime, "Qcancel", "Qcurrent", "PriceMatch", "QtyMatch", "PriceMatch2", "QtyMatch2", "Currency",
                   "CID", "Source", confirmDate, confirmTime, "PriceBefore", "PriceAfter", "PriceType", timeInForce};
const Columns past{"TDate", "ProductType", "CommID", "CommName", side, "PriceType", "Price", "Qoriginal", "Offset", timeInForce,
                   "CommID2", "CommName2", side2, "OrderNo", "Qmatched", cancelled, "Source", createDate, createTime, stateClass,
                   "StateMsg", "MatchPrice", "Code", "CodeMsg", "OID"};

const CXMLParser CXMLParser_TfxQueryAll{"efQueryAll", liveQuery, {
    Columns{"TDate", "AID", "OID", "OrderNo"} + head + Columns{
        cancelled, {StateFlagC, "State", "RejectFlag"}, "StateMsg", "Source", "AvgPrice", preOrder, "UpdateDate", {FormatTimeMs, "UpdateTime"}, futuresActions, "OrderNo",
        "CodeMsg", "Code", "Amt", "CID", confirmDate, confirmTime, "OrgPrice", "OrgPriceType", formerTimeInForce, session,
        "RejectFlag", "RejectPrice"},
    step + Columns{"MatchTime", "Price", session},
    FuturesOrderRecord()}};

const CXMLParser CXMLParser_TfxQueryHisOrder{"efQueryHisOrder", 0, {.columns = past, .order = NewestFirst}};

const CXMLParser CXMLParser_TfxQueryHisOrder2{"efQueryHisOrder", 0, {
    past + Columns{"CID", "Currency", "CommLongName", "CommLongName2", confirmDate,
                   confirmTime, "OrgPrice", "OrgPriceType", formerTimeInForce},
    step, nullptr, NewestFirst}};

const CXMLParser CXMLParser_TfxQueryIAll{"efIQuery", liveQuery, {
    Columns{"Date", "AID", "IOID", "FromDate"} + head + Columns{
        "Qcancel", {StateFlagA, "State"}, "StateMsg", "Source", "AvgPrice", preOrder, "UpdateDate", "UpdateTime", conditionalActions, "FromDate",
        "CodeMsg", "Code", "EndDate", "TTime", {ReachFlag, "ReachType"}, "ComparePrice", "CompareQty", "TQty", "TSec", "Exch",
        "Qfail", "State", "TargetTime"},
    {"AID", "TDate", "OrderNo", "TT", "ProductType", "CommID", "CommName", "BS", "CommID2", "CommName2",
     "BS2", "PriceType", "Price", "CreateTime", "Cond", "Offset", "Qoriginal", "Qcurrent", "Qmatched", "ConfirmTime",
     "Code", "CodeMsg", "Source", "OrgID", "UpdateTime", "State", "StateMsg", "LastStatus"},
    ConditionalFuturesOrderRecord(), NewestFirst}};

const CXMLParser CXMLParser_TfxQueryTrade{.page = "efQueryTrade", .flags = StatusQuery,
    .form = AnswerForm::Sections,
    .sections = {{.record = FuturesOrderRecord()},
              {.record = FuturesFillRecord()},
              {.record = PositionRecord(), .order = FuturesThenOptions},
              {.record = OldPositionRecord(), .order = FuturesThenOptions}}};

// Fills

const CXMLParser CXMLParser_TfxMatch{"efMatch", liveQuery, {
    .columns = {"TDate", "ProductType", "CommID", "CommName", side, {}, "PriceMatch", "QtyMatch", "Offset", "Cond",
                "CommID2", "CommName2", side2, "PriceMatch2", "QtyMatch2", "OrderNo", "MatchTime", "OMID", "Fee", "Tax",
                "AID", "Currency", "OID", "Source", "CID", session},
    .record = FuturesFillRecord()}};

const CXMLParser CXMLParser_TfxHisMatch{"efHisMatch", 0, {
    .columns = {"TDate", "ProductType", "CommID", "CommName", side, "PriceMatch", "QtyMatch", "CommID2", "CommName2", side2,
                "PriceMatch2", "QtyMatch2", "OrderNo", "MatchTime", "Fee", "Tax", "Currency", "OMID", "Source", "CID",
                "Offset", "AID", "CommLongName", "CommLongName2"},
    .order = NewestFillFirst}};

const CXMLParser CXMLParser_TfxClosedPosition{"efClosedPosition", 0, {
    {"ProductType", {DateOf, "MatchTime"}, {TimeOf, "MatchTime"}, "CommID", side, "Qty", "AvgPrice", "Currency", "RefPrice", "Fee",
     "Tax", "Gain", "BillPrice", "CommName", "OrderNo", "OID", "TDate", "OffsetGain", "OffsetType", "CommID2",
     "CommName2", side2, "CommLongName", "CommLongName2", "TransNo", "CID", "Source", "Offset"},
    {"OrgTDate", "OrgTransNo", "OrgOrderNo", "OrgQty", "OrgPrice", "OrgCID", "OrgSource", {SideToCode, "OrgBS"}, {SideToCode, "OrgBS2"}, "OrgCurrency",
     "OrgFee", "OrgTax"}}};

// Positions

const Columns position{"ProductType", "CommID", "CommName", side, "CommID2", "CommName2", side2, "Qty", "AvgPrice", "Gain",
                       "RefPrice", "Deposit", "TDate", "Qty2", "AvgPrice2", "Gain2", "RefPrice2", "Deposit2", "PreTDate", "Cost",
                       "Cost2", "Currency", "Symb", "Symb2", "BQty", "SQty", "BMQty", "SMQty", "ChargeQty", "MixQty",
                       "SetQty", "CID", "Source"};

const CXMLParser CXMLParser_TfxPosition{"efPosition", StatusQuery, {
    .columns = position + Columns{"RealPrice", "Offset", "OrderNo", "OrderNo2", "TradeType", "Price", "Price2"},
    .record = PositionRecord(), .order = FuturesThenOptions}};

const CXMLParser CXMLParser_TfxPositionCompact{"efPosition", StatusQuery, {
    .columns = {"ProductType", "CommID", "CommName", "CommID2", "CommName2"},
    .record = PositionRecord(), .order = FuturesThenOptions}};

const CXMLParser CXMLParser_TfxPosition2{"efPosition", StatusQuery, {
    .columns = position + Columns{"CurPrice", "Offset", "OrderNo", "OrderNo2"}, .order = FuturesThenOptions}};

const CXMLParser CXMLParser_TfxPositionSum{"efPositionSum", StatusQuery, {
    .columns = {"ProductType", "CommID", "CommName", side, "QtyPreB", "QtyPreS", "QtyOrderB", "QtyOrderS", "QtyMatchB", "QtyMatchS",
                "Qty", "AvgCost", "Gain", "CommID2", "CommName2", side2, "Qty2", "AvgCost2", "Gain2", "CurPrice",
                "Currency", "MPrice1", "MPrice2"},
    .record = PositionSumRecord(), .order = FuturesThenOptions}};

const CXMLParser CXMLParser_TfxCoverCall{"efCoverCall", 0, {{"StockID", "StockName", "Qty", "CommID", "SellCall", "Cost"}}};

const CXMLParser CXMLParser_TfxQueryMargin{"efQueryMargin", 0, {{"CommID", "CommName", "Deposit", "KeepDeposit"}}};

// clang-format on

}  // namespace

std::vector<Command> FuturesQueries()
{
    return {
        {Market::Futures, {3, 15, 16, 17, 44, 45, 46}, &CXMLParser_TfxQueryAll},
        {Market::Futures, {5}, &CXMLParser_TfxQueryHisOrder},
        {Market::Futures, {36, 37}, &CXMLParser_TfxQueryHisOrder2},
        {Market::Futures, {33, 34}, &CXMLParser_TfxQueryIAll},
        {Market::Futures, {30}, &CXMLParser_TfxQueryTrade},
        {Market::Futures, {4, 31}, &CXMLParser_TfxMatch},
        {Market::Futures, {6}, &CXMLParser_TfxHisMatch},
        {Market::Futures, {20, 21}, &CXMLParser_TfxClosedPosition},
        {Market::Futures, {7, 47, 52, 53}, &CXMLParser_TfxPosition},
        {Market::Futures, {26}, &CXMLParser_TfxPositionCompact},
        {Market::Futures, {43}, &CXMLParser_TfxPosition2},
        {Market::Futures, {51}, &CXMLParser_TfxPositionSum},
        {Market::Futures, {24}, &CXMLParser_TfxCoverCall},
        {Market::Futures, {41}, &CXMLParser_TfxQueryMargin},
    };
}

}  // namespace Ts
