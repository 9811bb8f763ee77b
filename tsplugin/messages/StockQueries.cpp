// The pages that tell about a securities account. Columns stand ten to a line.
#include "tsplugin/messages/Records.h"

namespace Ts {
namespace {

constexpr unsigned liveQuery = StatusQuery | MultiAccount;

// The trade type goes as "1" for emerging stocks and empty for all others; a filter of 0 goes empty.
Row BuildOrderQuery(Row row, const RowContext&)
{
    constexpr int emerging = 5, secondEmerging = 6;
    constexpr std::size_t filter = 4;
    const int tradeType = ToInt(row.at(0));
    row[0] = tradeType == emerging || tradeType == secondEmerging ? "1" : "";
    if (row.size() > filter && ToInt(row[filter]) == 0)
        row[filter].clear();
    return row;
}

Row BuildSAQuery(Row row, const RowContext&)
{
    row.at(0) = "1";
    return row;
}

CString SumOfThree(View a, View b, View c)
{
    return std::to_string(std::int64_t{ToInt(a)} + ToInt(b) + ToInt(c));
}

CValue BalanceOf(int group)
{
    return CValue([group](const CAnswerRow& row) { return HoldingGroupOf(row, group, Balances::Adjusted).Balance; });
}

CXMLParser CombinedQuery(const char* page, unsigned flags, Balances balances)
{
    CXMLParser message{.page = page, .flags = flags, .form = AnswerForm::Sections};
    message.sections = {{.record = StockOrderRecord()},
                        {.record = StockFillRecord()},
                        {.record = HoldingRecord(balances), .order = ByStock}};
    return message;
}

// clang-format off

// Orders

const Columns step{action, createDate, createTime, "Qcancel", "Qcurrent", "Price"};

const CXMLParser CXMLParser_QueryAll{"eQueryAll", liveQuery, {
    {"TDate", "TT", "StockID", side, "OT", "PriceType", "Price", "Qoriginal", "OrderNo", preOrder,
     "Qmatched", stockCancelled, stockActions, createDate, createTime, stateClass, "StateMsg", "OID", "Source", "CodeMsg",
     "OID", "AID", "Qcurrent", "PayType", "AvgPrice", updateDate, updateTime, "Code", "PromoteBroker", "Amt",
     "CID", confirmDate, confirmTime, "ROID", timeInForce, createTimeMs, updateTimeMs, confirmTimeMs},
    step + Columns{"QtyMatch", "CID", "Source", confirmDate, confirmTime, matchTime} + Columns(9)
         + Columns{createTimeMs, confirmTimeMs, matchTimeMs},
    StockOrderRecord()},
    BuildOrderQuery};

const CXMLParser CXMLParser_QueryHisOrder{"eQueryHisOrder", 0, {
    .columns = {"TDate", "TT", "StockID", side, "OT", "PriceType", "Price", "Qoriginal", "OrderNo", "Qmatched",
                cancelled, "Source", createDate, createTime, stateClass, "StateMsg", "MatchPrice", "CodeMsg", "Code", "PayType"},
    .order = NewestFirst}};

const CXMLParser CXMLParser_QueryHisOrder2{"eQueryHisOrder", 0, {
    {"OID", "AID", "TDate", createDate, createTime, "TT", "OT", side, "StockID", "Qoriginal",
     "Price", "PriceType", "OrderNo", cancelled, "Qmatched", "MatchPrice", confirmDate, confirmTime, "Code", "CodeMsg",
     stateClass, "StateMsg", "Source", "PayType", "StockName", updateDate, updateTime, "CID"},
    step + Columns{"Qmatched", "CID", "Source", confirmDate, confirmTime},
    nullptr, NewestFirst}};

const CXMLParser CXMLParser_QueryIAll{"eIQuery", liveQuery, {
    {"EndDate", "TT", "StockID", side, "OT", "PriceType", "Price", "Qoriginal", "IOID", "FromDate",
     "Qmatched", "Qcancel", conditionalActions, createDate, createTime, {StateFlagA, "State"}, "StateMsg", "IOID", "Source", "CodeMsg",
     "IOID", "AID", "Qcurrent", "PayType", "AvgPrice", "UpdateDate", "UpdateTime", "Code", "PromoteBroker", "TTime",
     {ReachFlag, "ReachType"}, "ComparePrice", "CompareQty", "TQty", "TSec", "Exch", "Date", "Qfail", "State", "TargetTime"},
    {"AID", "CreateTime", "TDate", "TT", "OT", "Closed", "BS", "StockID", "Qoriginal", "Price",
     "PriceType", "OrderNo", "Qcurrent", "Qnext", "Qmatched", "ConfirmTime", "Code", "CodeMsg", "Source", "PayType",
     "PromoteBroker", "AvgPrice", "UpdateTime", "State", "LastStatus", "StateMsg"},
    ConditionalStockOrderRecord(), NewestFirst}};

const CXMLParser CXMLParser_QuerySAAll{"eSAQuery", liveQuery, {
    {"AID", "TDate", "SAOID", createDate, createTime, {DateOf, "ExecTime"}, {TimeOf, "ExecTime"}, "TT", "OT", side,
     "StockID", "Qtotal", "Price", "PriceType", "Qexec", "Qmatched", "AvgPrice", "Code", "CodeMsg", {YFlag, "CanCancel"},
     "Source", "PayType", "PromoteBroker", updateDate, updateTime, "State", "StateMsg", "TTime", "TQty", "TSec",
     "ServerID", "PID"},
    {{CheckStateCode2, "Action"}, createDate, createTime, updateDate, updateTime, "Qexec", "OrderNo", "Code", "CodeMsg"},
    SAOrderRecord(), NewestFirst},
    BuildSAQuery};

const CXMLParser CXMLParser_QueryTrade = CombinedQuery("eQueryTrade", StatusQuery, Balances::Adjusted);
const CXMLParser CXMLParser_QueryTrade2 = CombinedQuery("eQueryTrade2", liveQuery, Balances::OddSharesInCustody);

// Fills

const CXMLParser CXMLParser_Match{"eMatch", liveQuery, {
    .columns = {"TDate", "TT", "StockID", side, "OT", "Price", "Qmatched", "Amt", "OrderNo", "TDate",
                matchTime, "Fee", "Tax", "AID", "OID", "OMID", "StockName", "Source", "CID", matchTimeMs},
    .record = StockFillRecord()}};

const CXMLParser CXMLParser_MatchSum{"eMatchSum", liveQuery, {
    .columns = {"OMID", "OID", "OrderNo", "AID", createDate, createTime, "TT", "OT", side, "StockID",
                "StockName", "Price", "Qty", "MatchPrice", "Qmatched", "TDate", "MatchTime", "CID", "Source", "Amount"},
    .order = NewestFirst}};

const CXMLParser CXMLParser_Trans{"eTrans", 0, {
    {"TDate", {}, "StockID", "TT", side, "OT", "Qty", "Price", "F2", "F3",
     "F1", "Net", "F8", "F6", {SumOfThree, "F7", "F9", "F11"}, "F5", "F10", "F13", "StockName", "ChargeNo",
     "F4", "PayDate", "PayDate2", "CID", "EraseDate", "EraseSeqNo", "SID", "OrgTDate", "TakeDate", "DayTradeGain",
     "InAmt", "OutAmt", "Source", "Cost", "Benefit"}}};

// Holdings

const CXMLParser CXMLParser_RtPosition{"eRtPosition", StatusQuery, {
    .columns = {"TT", "StockID",
                "Qty0Info1", BalanceOf(0), "Qty0Info2", "Qty0Info4", "Qty0Info3", "Qty0Info5", "Qty0Info6",
                "Qty1Info1", BalanceOf(1), "Qty1Info2", "Qty1Info4", "Qty1Info3", "Qty1Info5", "Qty1Info6",
                "Qty2Info1", BalanceOf(2), "Qty2Info2", "Qty2Info4", "Qty2Info3", "Qty2Info5", "Qty2Info6",
                "Qty3Info1", BalanceOf(3), "Qty3Info2", "Qty3Info4", "Qty3Info3", "Qty3Info5", "Qty3Info6",
                CValue([](const CAnswerRow&) { return "0"; }),
                "Cost", "StockName", "RefPrice", "AMT", "Restricted", "Remit", "CRSellOut", "DBSellOut", "CRRedeem",
                "DBRedeem", "Payment", "CRAmount", "DBAmount", "CRSecurityAmt", "DBGuarantee", "CRInt", "DBInt", "Fee"},
    .record = HoldingRecord(Balances::Adjusted), .order = ByStock}};

const CXMLParser CXMLParser_RtPositionRecords{"eRtPosition", StatusQuery, {
    .columns = {"TT", "StockID", "StockName"}, .record = HoldingRecord(Balances::Plain), .order = ByStock}};

const CXMLParser CXMLParser_Credit{.page = "eCredit",
    .rows = {{"Info0", "Info1", "Info2", "Info3", "Info4"}}, .form = AnswerForm::Summary};

const CXMLParser CXMLParser_PositionList{"ePositionlist", 0, {
    {"Type", "TDate", "StockID", "StockName", "Price", "Qty", "UnQty", "Rent", "UnRent", "fee1",
     "fee2", "unfee1", "unfee2", "Retio", "refPrice", "ExpectTax", "FuturePoint", "OrderNo", "SeqNo", "PayDate",
     "ExpireDate", "MargincallDate", "MaturityDate", "DifferAmt", "ExpectInt", "MarginInt", "AssureInt", "DepositValue"}}};

const CXMLParser CXMLParser_PositionList2{"ePositionList", 0, {
    {"TDate", "AID", "Type", "StockID", "StockName", "MatchQty", "Price", "Ratio", "TotalRatio", "CRAmount",
     "DBAmount", "DBGuarantee", "Qty", "CRQty", "DBQty"}}};

const CXMLParser CXMLParser_UnGains{"eUnGains", 0, {
    {"TDate", "StockID", "StockName", "TT", "OT", side, "InfoQty", "Qty", "WQty", "avgCost",
     "Benefit", "CustName", "MachAcc", "Fee", "Tax", "SCost", "ModifyTime", "ModifyDate", "ModifyTime2", "ModifyCost",
     "Cramt", "Crrate", "Dnamt", "Gtamt", "Dnint", "Gtint", "Bcost", "Mrate", "Amt", "Price",
     "CmioAmt", "CRSelfAmt"}}};

const CXMLParser CXMLParser_UnGains_Detail{.page = "eGainlist", .form = AnswerForm::Markup};

const CXMLParser CXMLParser_QueryUnderwriting{"eQueryUnderwriting", StatusQuery, {
    {"StockID", "StockName", "StockType", "TDate", "OID", "Status", "Msg", "Memo", "CanOrder", "CanCancel",
     "Price", "Price2", "Qty1", "Qty2", "Qty3", "Date1", "Date2", "Date3", "Date4", "Date5",
     "Date6", "Date7", "Broker", "CancelQty"}}};

// Account

const CXMLParser CXMLParser_TransMoney{"eTransMoney", 0, {{"T", "BAcc", "BFee", "BNet", "SAcc", "SFee", "STax", "SNet"}}};

const CXMLParser CXMLParser_TransMoney2{"eTransMoney", 0, {
    {"TDate", "PayDate", "TakeDate", "BAcc", "BFee", "BNet", "SAcc", "SFee", "STax", "SNet",
     "Gains", "T", "Net"}}};

const CXMLParser CXMLParser_TransMoney3{"eTransMoney", 0, {
    {"TDate", "StockID", "StockName", "OT", "TT", side, "OrderNo", "Qty", "Price", "Fee",
     "BuyAMT", "SellAMT", "Tax", "Interest", "DBGuarantee", "CRDBAmount", "DBFee", "Net", "DayTradeAmount"}}};

const CXMLParser CXMLParser_PayMoney{"ePayMoney", 0, {{"TDate", "PayDate", "NetPay"}}};

const CXMLParser CXMLParser_QueryAccountHtm{.page = "eQueryAccountHtm", .form = AnswerForm::Text};

const CXMLParser CXMLParser_MixQueryData{.flags = StatusQuery, .form = AnswerForm::Markup};

// clang-format on

}  // namespace

std::vector<Command> StockQueries()
{
    return {
        {Market::Securities, {3, 11, 14, 15, 46, 47, 48}, &CXMLParser_QueryAll},
        {Market::Securities, {8}, &CXMLParser_QueryHisOrder},
        {Market::Securities, {33, 34}, &CXMLParser_QueryHisOrder2},
        {Market::Securities, {29, 30}, &CXMLParser_QueryIAll},
        {Market::Securities, {57, 58}, &CXMLParser_QuerySAAll},
        {Market::Securities, {22}, &CXMLParser_QueryTrade},
        {Market::Securities, {50}, &CXMLParser_QueryTrade2},
        {Market::Securities, {4, 23}, &CXMLParser_Match},
        {Market::Securities, {53}, &CXMLParser_MatchSum},
        {Market::Securities, {5}, &CXMLParser_Trans},
        {Market::Securities, {6}, &CXMLParser_RtPosition},
        {Market::Securities, {18}, &CXMLParser_RtPositionRecords},
        {Market::Securities, {7, 37}, &CXMLParser_Credit},
        {Market::Securities, {7, 37, 38, 39}, &CXMLParser_PositionList},
        {Market::Securities, {43}, &CXMLParser_PositionList2},
        {Market::Securities, {24}, &CXMLParser_UnGains},
        {Market::Securities, {25}, &CXMLParser_UnGains_Detail},
        {Market::Subscription, {1}, &CXMLParser_QueryUnderwriting},
        {Market::Securities, {13}, &CXMLParser_TransMoney},
        {Market::Securities, {36}, &CXMLParser_TransMoney2},
        {Market::Securities, {44}, &CXMLParser_TransMoney3},
        {Market::Securities, {45}, &CXMLParser_PayMoney},
        {Market::Account, {11}, &CXMLParser_QueryAccountHtm},
        {Market::Mixed, {5, 6}, &CXMLParser_MixQueryData},
    };
}

}  // namespace Ts
