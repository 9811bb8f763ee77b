// The pages that tell about a securities account.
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

Message CombinedQuery(int command, const char* page, unsigned flags, Balances balances)
{
    Message message{.marketType = Market::Securities,
                    .commands = {command},
                    .page = page,
                    .flags = flags,
                    .form = AnswerForm::Sections};
    message.sections = {{.record = StockOrderRecord()},
                        {.record = StockFillRecord()},
                        {.record = HoldingRecord(balances), .order = ByStock}};
    return message;
}

// clang-format off

std::vector<Message> Orders()
{
    const Columns step{action, createDate, createTime, "Qcancel", "Qcurrent", "Price"};
    return {
        {Market::Securities, {3, 11, 14, 15, 46, 47, 48}, "eQueryAll", liveQuery, {
            {"TDate", "TT", "StockID", side, "OT", "PriceType", "Price", "Qoriginal", "OrderNo", preOrder,
             "Qmatched", stockCancelled, stockActions, createDate, createTime, stateClass, "StateMsg", "OID", "Source", "CodeMsg",
             "OID", "AID", "Qcurrent", "PayType", "AvgPrice", updateDate, updateTime, "Code", "PromoteBroker", "Amt",
             "CID", confirmDate, confirmTime, "ROID", timeInForce, createTimeMs, updateTimeMs, confirmTimeMs},
            step + Columns{"QtyMatch", "CID", "Source", confirmDate, confirmTime, matchTime} + Columns(9)
                 + Columns{createTimeMs, confirmTimeMs, matchTimeMs},
            StockOrderRecord()},
         BuildOrderQuery},

        {Market::Securities, {8}, "eQueryHisOrder", 0, {
            .columns = {"TDate", "TT", "StockID", side, "OT", "PriceType", "Price", "Qoriginal", "OrderNo", "Qmatched",
                        cancelled, "Source", createDate, createTime, stateClass, "StateMsg", "MatchPrice", "CodeMsg", "Code", "PayType"},
            .order = NewestFirst}},

        {Market::Securities, {33, 34}, "eQueryHisOrder", 0, {
            {"OID", "AID", "TDate", createDate, createTime, "TT", "OT", side, "StockID", "Qoriginal",
             "Price", "PriceType", "OrderNo", cancelled, "Qmatched", "MatchPrice", confirmDate, confirmTime, "Code", "CodeMsg",
             stateClass, "StateMsg", "Source", "PayType", "StockName", updateDate, updateTime, "CID"},
            step + Columns{"Qmatched", "CID", "Source", confirmDate, confirmTime},
            nullptr, NewestFirst}},

        {Market::Securities, {29, 30}, "eIQuery", liveQuery, {
            {"EndDate", "TT", "StockID", side, "OT", "PriceType", "Price", "Qoriginal", "IOID", "FromDate",
             "Qmatched", "Qcancel", conditionalActions, createDate, createTime, {StateFlagA, "State"}, "StateMsg", "IOID", "Source", "CodeMsg",
             "IOID", "AID", "Qcurrent", "PayType", "AvgPrice", "UpdateDate", "UpdateTime", "Code", "PromoteBroker", "TTime",
             {ReachFlag, "ReachType"}, "ComparePrice", "CompareQty", "TQty", "TSec", "Exch", "Date", "Qfail", "State", "TargetTime"},
            {"AID", "CreateTime", "TDate", "TT", "OT", "Closed", "BS", "StockID", "Qoriginal", "Price",
             "PriceType", "OrderNo", "Qcurrent", "Qnext", "Qmatched", "ConfirmTime", "Code", "CodeMsg", "Source", "PayType",
             "PromoteBroker", "AvgPrice", "UpdateTime", "State", "LastStatus", "StateMsg"},
            ConditionalStockOrderRecord(), NewestFirst}},

        {Market::Securities, {57, 58}, "eSAQuery", liveQuery, {
            {"AID", "TDate", "SAOID", createDate, createTime, {DateOf, "ExecTime"}, {TimeOf, "ExecTime"}, "TT", "OT", side,
             "StockID", "Qtotal", "Price", "PriceType", "Qexec", "Qmatched", "AvgPrice", "Code", "CodeMsg", {YFlag, "CanCancel"},
             "Source", "PayType", "PromoteBroker", updateDate, updateTime, "State", "StateMsg", "TTime", "TQty", "TSec",
             "ServerID", "PID"},
            {{CheckStateCode2, "Action"}, createDate, createTime, updateDate, updateTime, "Qexec", "OrderNo", "Code", "CodeMsg"},
            SAOrderRecord(), NewestFirst},
         BuildSAQuery},

        CombinedQuery(22, "eQueryTrade", StatusQuery, Balances::Adjusted),
        CombinedQuery(50, "eQueryTrade2", liveQuery, Balances::OddSharesInCustody),
    };
}

std::vector<Message> Fills()
{
    return {
        {Market::Securities, {4, 23}, "eMatch", liveQuery, {
            .columns = {"TDate", "TT", "StockID", side, "OT", "Price", "Qmatched", "Amt", "OrderNo", "TDate",
                        matchTime, "Fee", "Tax", "AID", "OID", "OMID", "StockName", "Source", "CID", matchTimeMs},
            .record = StockFillRecord()}},

        {Market::Securities, {53}, "eMatchSum", liveQuery, {
            .columns = {"OMID", "OID", "OrderNo", "AID", createDate, createTime, "TT", "OT", side, "StockID",
                        "StockName", "Price", "Qty", "MatchPrice", "Qmatched", "TDate", "MatchTime", "CID", "Source", "Amount"},
            .order = NewestFirst}},

        {Market::Securities, {5}, "eTrans", 0, {
            {"TDate", {}, "StockID", "TT", side, "OT", "Qty", "Price", "F2", "F3",
             "F1", "Net", "F8", "F6", {SumOfThree, "F7", "F9", "F11"}, "F5", "F10", "F13", "StockName", "ChargeNo",
             "F4", "PayDate", "PayDate2", "CID", "EraseDate", "EraseSeqNo", "SID", "OrgTDate", "TakeDate", "DayTradeGain",
             "InAmt", "OutAmt", "Source", "Cost", "Benefit"}}},
    };
}

std::vector<Message> Holdings()
{
    return {
        {Market::Securities, {6}, "eRtPosition", StatusQuery, {
            .columns = {"TT", "StockID",
                        "Qty0Info1", BalanceOf(0), "Qty0Info2", "Qty0Info4", "Qty0Info3", "Qty0Info5", "Qty0Info6",
                        "Qty1Info1", BalanceOf(1), "Qty1Info2", "Qty1Info4", "Qty1Info3", "Qty1Info5", "Qty1Info6",
                        "Qty2Info1", BalanceOf(2), "Qty2Info2", "Qty2Info4", "Qty2Info3", "Qty2Info5", "Qty2Info6",
                        "Qty3Info1", BalanceOf(3), "Qty3Info2", "Qty3Info4", "Qty3Info3", "Qty3Info5", "Qty3Info6",
                        CValue([](const CAnswerRow&) { return "0"; }),
                        "Cost", "StockName", "RefPrice", "AMT", "Restricted", "Remit", "CRSellOut", "DBSellOut", "CRRedeem",
                        "DBRedeem", "Payment", "CRAmount", "DBAmount", "CRSecurityAmt", "DBGuarantee", "CRInt", "DBInt", "Fee"},
            .record = HoldingRecord(Balances::Adjusted), .order = ByStock}},

        {Market::Securities, {18}, "eRtPosition", StatusQuery, {
            .columns = {"TT", "StockID", "StockName"}, .record = HoldingRecord(Balances::Plain), .order = ByStock}},

        {.marketType = Market::Securities, .commands = {7, 37}, .page = "eCredit",
         .rows = {{"Info0", "Info1", "Info2", "Info3", "Info4"}}, .form = AnswerForm::Summary},

        {Market::Securities, {7, 37, 38, 39}, "ePositionlist", 0, {
            {"Type", "TDate", "StockID", "StockName", "Price", "Qty", "UnQty", "Rent", "UnRent", "fee1",
             "fee2", "unfee1", "unfee2", "Retio", "refPrice", "ExpectTax", "FuturePoint", "OrderNo", "SeqNo", "PayDate",
             "ExpireDate", "MargincallDate", "MaturityDate", "DifferAmt", "ExpectInt", "MarginInt", "AssureInt", "DepositValue"}}},

        {Market::Securities, {43}, "ePositionList", 0, {
            {"TDate", "AID", "Type", "StockID", "StockName", "MatchQty", "Price", "Ratio", "TotalRatio", "CRAmount",
             "DBAmount", "DBGuarantee", "Qty", "CRQty", "DBQty"}}},

        {Market::Securities, {24}, "eUnGains", 0, {
            {"TDate", "StockID", "StockName", "TT", "OT", side, "InfoQty", "Qty", "WQty", "avgCost",
             "Benefit", "CustName", "MachAcc", "Fee", "Tax", "SCost", "ModifyTime", "ModifyDate", "ModifyTime2", "ModifyCost",
             "Cramt", "Crrate", "Dnamt", "Gtamt", "Dnint", "Gtint", "Bcost", "Mrate", "Amt", "Price",
             "CmioAmt", "CRSelfAmt"}}},

        {.marketType = Market::Securities, .commands = {25}, .page = "eGainlist", .form = AnswerForm::Markup},
    };
}

std::vector<Message> Account()
{
    return {
        {Market::Securities, {13}, "eTransMoney", 0, {{"T", "BAcc", "BFee", "BNet", "SAcc", "SFee", "STax", "SNet"}}},

        {Market::Securities, {36}, "eTransMoney", 0, {
            {"TDate", "PayDate", "TakeDate", "BAcc", "BFee", "BNet", "SAcc", "SFee", "STax", "SNet",
             "Gains", "T", "Net"}}},

        {Market::Securities, {44}, "eTransMoney", 0, {
            {"TDate", "StockID", "StockName", "OT", "TT", side, "OrderNo", "Qty", "Price", "Fee",
             "BuyAMT", "SellAMT", "Tax", "Interest", "DBGuarantee", "CRDBAmount", "DBFee", "Net", "DayTradeAmount"}}},

        {Market::Securities, {45}, "ePayMoney", 0, {{"TDate", "PayDate", "NetPay"}}},

        {.marketType = Market::Account, .commands = {11}, .page = "eQueryAccountHtm", .form = AnswerForm::Text},

        {.marketType = Market::Mixed, .commands = {5, 6}, .flags = StatusQuery, .form = AnswerForm::Markup},
    };
}

// clang-format on

}  // namespace

// Columns stand ten to a line.
std::vector<Message> StockQueries()
{
    return Orders() + Fills() + Holdings() + Account();
}

}  // namespace Ts
