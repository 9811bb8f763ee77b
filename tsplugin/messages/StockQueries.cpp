// The pages that tell about a securities account.
#include "tsplugin/messages/Records.h"

namespace Ts {
namespace {

// Both flags are set together on the order and fill pages that pass this constant.
// CXMLParser_QueryTrade passes StatusQuery alone, and the history pages pass 0.
constexpr unsigned liveQuery = StatusQuery | MultiAccount;

// Makes the row of a query for orders. The trade type is sent as "1" for emerging stocks and empty for all others; a
// filter of 0 is sent empty.
Row BuildOrderQuery(Row row, const RowContext&)
{
    // With these values a first cell of "5" or "6" turns into "1", while "0" or "3" turns into an
    // empty cell.
    constexpr int emerging = 5, secondEmerging = 6;
    constexpr std::size_t filter = 4;
    // The type has to be read before the next statement, which writes the "1" or the empty text
    // into the same cell.
    const int tradeType = ToInt(row.at(0));
    row[0] = tradeType == emerging || tradeType == secondEmerging ? "1" : "";
    // The filter is the fifth cell, so the size is tested first: a row of four cells or fewer has
    // no filter and passes unchanged. A filter of "0" is emptied, and "3" stays as it is.
    if (row.size() > filter && ToInt(row[filter]) == 0)
        row[filter].clear();
    return row;
}

// Puts "1" into the first cell whatever the caller had there and leaves the other cells alone. The
// row must have at least one cell. CXMLParser_QuerySAAll uses this; CXMLParser_QuerySAHisOrder
// does not, so its first cell goes out as given.
Row BuildSAQuery(Row row, const RowContext&)
{
    row.at(0) = "1";
    return row;
}

// Feeds column 14 of CXMLParser_Trans, which has one column for the three attributes F7, F9 and
// F11. With "3", "4" and "5" it gives "12".
CString SumOfThree(View a, View b, View c)
{
    // Widening the first operand makes both additions run in 64 bits. 2000000000 + 2000000000 + 0
    // then gives 4000000000, which a 32-bit int cannot hold.
    return std::to_string(std::int64_t{ToInt(a)} + ToInt(b) + ToInt(c));
}

// Makes a column that is worked out from the whole answer row instead of being read from one
// attribute. CXMLParser_RtPosition uses it for groups 0 to 3. Each group takes seven columns
// starting at 2 + 7 * group, and the balance is the second of them: columns 3, 10, 17 and 24.
CValue BalanceOf(int group)
{
    // The group is captured by value because the lambda runs later, when the parameter no longer
    // exists. Balances::Adjusted matches the record that CXMLParser_RtPosition gives to
    // HoldingRecord, so the column and the record follow the same rule; change both together.
    return CValue([group](const CAnswerRow& row) { return HoldingGroupOf(row, group, Balances::Adjusted).Balance; });
}

// Builds the parser for a page that answers with orders, fills and holdings at once. The three
// sections reuse the records of the single pages, so a change to one of those records shows up
// here too. `balances` affects the holdings alone.
CXMLParser CombinedQuery(const char* page, unsigned flags, Balances balances)
{
    CXMLParser message{.page = page, .flags = flags, .form = AnswerForm::Sections};
    // The sections stand in the order orders, fills, holdings. The holdings are sorted by stock,
    // while the first two leave their order at its default.
    message.sections = {{.record = StockOrderRecord()},
                        {.record = StockFillRecord()},
                        {.record = HoldingRecord(balances), .order = ByStock}};
    return message;
}

// clang-format off

// Pages that list orders

const Columns step{{0, action}, {1, createDate}, {2, createTime}, {3, "Qcancel"}, {4, "Qcurrent"}, {5, "Price"}};

// The first list gives the columns of an order, the second those of its detail rows. The details
// begin with `step`, which fills columns 0 to 5, so the added ones start at 6; they stop at 11 and
// go on at 21, leaving 12 to 20 unset. OID is given out twice, as columns 17 and 20.
// BuildOrderQuery rewrites the request row before it is sent.
const CXMLParser CXMLParser_QueryAll{"eQueryAll", liveQuery, {
    {{0, "TDate"}, {1, "TT"}, {2, "StockID"}, {3, side}, {4, "OT"}, {5, "PriceType"}, {6, "Price"},
     {7, "Qoriginal"}, {8, "OrderNo"}, {9, preOrder}, {10, "Qmatched"}, {11, stockCancelled}, {12, stockActions},
     {13, createDate}, {14, createTime}, {15, stateClass}, {16, "StateMsg"}, {17, "OID"}, {18, "Source"},
     {19, "CodeMsg"}, {20, "OID"}, {21, "AID"}, {22, "Qcurrent"}, {23, "PayType"}, {24, "AvgPrice"},
     {25, updateDate}, {26, updateTime}, {27, "Code"}, {28, "PromoteBroker"}, {29, "Amt"}, {30, "CID"},
     {31, confirmDate}, {32, confirmTime}, {33, "ROID"}, {34, timeInForce}, {35, createTimeMs}, {36, updateTimeMs},
     {37, confirmTimeMs}},
    step + Columns{{6, "QtyMatch"}, {7, "CID"}, {8, "Source"}, {9, confirmDate}, {10, confirmTime}, {11, matchTime}} +
    Columns{{21, createTimeMs}, {22, confirmTimeMs}, {23, matchTimeMs}},
    StockOrderRecord()},
    BuildOrderQuery};

// Reads the same page as CXMLParser_QueryHisOrder2 but lays the columns out differently and has no
// detail rows. OrderNo, for example, is column 8 here and column 12 there, so the two cannot stand
// in for each other.
const CXMLParser CXMLParser_QueryHisOrder{"eQueryHisOrder", 0, {
    .columns = {
        {0, "TDate"}, {1, "TT"}, {2, "StockID"}, {3, side}, {4, "OT"}, {5, "PriceType"}, {6, "Price"},
        {7, "Qoriginal"}, {8, "OrderNo"}, {9, "Qmatched"}, {10, cancelled}, {11, "Source"}, {12, createDate},
        {13, createTime}, {14, stateClass}, {15, "StateMsg"}, {16, "MatchPrice"}, {17, "CodeMsg"}, {18, "Code"},
        {19, "PayType"}},
    .order = NewestFirst}};

// The table is initialised by position: columns, detail columns, record, order. The nullptr says
// that there is no record and is needed to reach the order behind it. The details share `step`
// with CXMLParser_QueryAll, but column 6 reads Qmatched here and QtyMatch there.
const CXMLParser CXMLParser_QueryHisOrder2{"eQueryHisOrder", 0, {
    {{0, "OID"}, {1, "AID"}, {2, "TDate"}, {3, createDate}, {4, createTime}, {5, "TT"}, {6, "OT"}, {7, side},
     {8, "StockID"}, {9, "Qoriginal"}, {10, "Price"}, {11, "PriceType"}, {12, "OrderNo"}, {13, cancelled},
     {14, "Qmatched"}, {15, "MatchPrice"}, {16, confirmDate}, {17, confirmTime}, {18, "Code"}, {19, "CodeMsg"},
     {20, stateClass}, {21, "StateMsg"}, {22, "Source"}, {23, "PayType"}, {24, "StockName"}, {25, updateDate},
     {26, updateTime}, {27, "CID"}},
    step + Columns{{6, "Qmatched"}, {7, "CID"}, {8, "Source"}, {9, confirmDate}, {10, confirmTime}},
    nullptr, NewestFirst}};

// State is used twice: column 15 passes it through StateFlagA, and column 38 hands it on
// unchanged. IOID fills columns 8, 17 and 20. The detail rows have a layout of their own and do
// not start with `step`, so a change to `step` does not reach this page.
const CXMLParser CXMLParser_QueryIAll{"eIQuery", liveQuery, {
    {{0, "EndDate"}, {1, "TT"}, {2, "StockID"}, {3, side}, {4, "OT"}, {5, "PriceType"}, {6, "Price"},
     {7, "Qoriginal"}, {8, "IOID"}, {9, "FromDate"}, {10, "Qmatched"}, {11, "Qcancel"}, {12, conditionalActions},
     {13, createDate}, {14, createTime}, {15, {StateFlagA, "State"}}, {16, "StateMsg"}, {17, "IOID"},
     {18, "Source"}, {19, "CodeMsg"}, {20, "IOID"}, {21, "AID"}, {22, "Qcurrent"}, {23, "PayType"},
     {24, "AvgPrice"}, {25, "UpdateDate"}, {26, "UpdateTime"}, {27, "Code"}, {28, "PromoteBroker"}, {29, "TTime"},
     {30, {ReachFlag, "ReachType"}}, {31, "ComparePrice"}, {32, "CompareQty"}, {33, "TQty"}, {34, "TSec"},
     {35, "Exch"}, {36, "Date"}, {37, "Qfail"}, {38, "State"}, {39, "TargetTime"}},
    {{0, "AID"}, {1, "CreateTime"}, {2, "TDate"}, {3, "TT"}, {4, "OT"}, {5, "Closed"}, {6, "BS"}, {7, "StockID"},
     {8, "Qoriginal"}, {9, "Price"}, {10, "PriceType"}, {11, "OrderNo"}, {12, "Qcurrent"}, {13, "Qnext"},
     {14, "Qmatched"}, {15, "ConfirmTime"}, {16, "Code"}, {17, "CodeMsg"}, {18, "Source"}, {19, "PayType"},
     {20, "PromoteBroker"}, {21, "AvgPrice"}, {22, "UpdateTime"}, {23, "State"}, {24, "LastStatus"},
     {25, "StateMsg"}},
    ConditionalStockOrderRecord(), NewestFirst}};

// Detail columns shared by CXMLParser_QuerySAAll and CXMLParser_QuerySAHisOrder, so an edit here
// changes both pages. Action is converted by CheckStateCode2 on its way into column 0.
const Columns slice{
    {0, {CheckStateCode2, "Action"}}, {1, createDate}, {2, createTime}, {3, updateDate}, {4, updateTime},
     {5, "Qexec"}, {6, "OrderNo"}, {7, "Code"}, {8, "CodeMsg"}};

// One attribute, ExecTime, supplies two columns: DateOf takes column 5 from it and TimeOf column
// 6. CanCancel goes through YFlag, whereas State and StateMsg are passed on as they come.
const CXMLParser CXMLParser_QuerySAAll{"eSAQuery", liveQuery, {
    {{0, "AID"}, {1, "TDate"}, {2, "SAOID"}, {3, createDate}, {4, createTime}, {5, {DateOf, "ExecTime"}},
     {6, {TimeOf, "ExecTime"}}, {7, "TT"}, {8, "OT"}, {9, side}, {10, "StockID"}, {11, "Qtotal"}, {12, "Price"},
     {13, "PriceType"}, {14, "Qexec"}, {15, "Qmatched"}, {16, "AvgPrice"}, {17, "Code"}, {18, "CodeMsg"},
     {19, {YFlag, "CanCancel"}}, {20, "Source"}, {21, "PayType"}, {22, "PromoteBroker"}, {23, updateDate},
     {24, updateTime}, {25, "State"}, {26, "StateMsg"}, {27, "TTime"}, {28, "TQty"}, {29, "TSec"},
     {30, "ServerID"}, {31, "PID"}},
    slice,
    SAOrderRecord(), NewestFirst},
    BuildSAQuery};

// Agrees with CXMLParser_QuerySAAll up to column 14. Qmatched, AvgPrice and CanCancel are absent
// here, so the later columns move down: Code is 15 instead of 17, Source 17 instead of 20 and PID
// 28 instead of 31. A column added to one page must not be copied to the other by number.
const CXMLParser CXMLParser_QuerySAHisOrder{"eSAHisQuery", 0, {.columns = {
    {0, "AID"}, {1, "TDate"}, {2, "SAOID"}, {3, createDate}, {4, createTime}, {5, {DateOf, "ExecTime"}},
    {6, {TimeOf, "ExecTime"}}, {7, "TT"}, {8, "OT"}, {9, side}, {10, "StockID"}, {11, "Qtotal"}, {12, "Price"},
    {13, "PriceType"}, {14, "Qexec"}, {15, "Code"}, {16, "CodeMsg"}, {17, "Source"}, {18, "PayType"},
    {19, "PromoteBroker"}, {20, updateDate}, {21, updateTime}, {22, "State"}, {23, "StateMsg"}, {24, "TTime"},
    {25, "TQty"}, {26, "TSec"}, {27, "ServerID"}, {28, "PID"}},
    .detailColumns = slice, .order = NewestFirst}};

// Differs from CXMLParser_QueryTrade2 in three things: the page, the missing MultiAccount flag and
// the way balances are worked out for the holdings.
const CXMLParser CXMLParser_QueryTrade = CombinedQuery("eQueryTrade", StatusQuery, Balances::Adjusted);
// Balances::OddSharesInCustody goes to the holdings section, so the same holding may show another
// balance here than in CXMLParser_QueryTrade.
const CXMLParser CXMLParser_QueryTrade2 = CombinedQuery("eQueryTrade2", liveQuery, Balances::OddSharesInCustody);

// Pages that list fills

const CXMLParser CXMLParser_Match{"eMatch", liveQuery, {
    .columns = {
        {0, "TDate"}, {1, "TT"}, {2, "StockID"}, {3, side}, {4, "OT"}, {5, "Price"}, {6, "Qmatched"}, {7, "Amt"},
        {8, "OrderNo"}, {9, "TDate"}, {10, matchTime}, {11, "Fee"}, {12, "Tax"}, {13, "AID"}, {14, "OID"},
        {15, "OMID"}, {16, "StockName"}, {17, "Source"}, {18, "CID"}, {19, matchTimeMs}},
    .record = StockFillRecord()}};

// Has no record, unlike CXMLParser_Match, and sorts with NewestFirst, not with the NewestFillFirst
// of CXMLParser_QueryHisMatch. MatchTime is read straight from the attribute instead of through
// the shared matchTime column.
const CXMLParser CXMLParser_MatchSum{"eMatchSum", liveQuery, {
    .columns = {
        {0, "OMID"}, {1, "OID"}, {2, "OrderNo"}, {3, "AID"}, {4, createDate}, {5, createTime}, {6, "TT"},
        {7, "OT"}, {8, side}, {9, "StockID"}, {10, "StockName"}, {11, "Price"}, {12, "Qty"}, {13, "MatchPrice"},
        {14, "Qmatched"}, {15, "TDate"}, {16, "MatchTime"}, {17, "CID"}, {18, "Source"}, {19, "Amount"}},
    .order = NewestFirst}};

// Column 1 is left out on purpose of the numbering: the list goes from 0 to 2. The numbers of the
// F attributes are unrelated to the column numbers, for example F2 is column 8 and F1 is column
// 10, so check each pair when editing.
const CXMLParser CXMLParser_Trans{"eTrans", 0, {
    {{0, "TDate"}, {2, "StockID"}, {3, "TT"}, {4, side}, {5, "OT"}, {6, "Qty"}, {7, "Price"}, {8, "F2"}, {9, "F3"},
     {10, "F1"}, {11, "Net"}, {12, "F8"}, {13, "F6"}, {14, {SumOfThree, "F7", "F9", "F11"}}, {15, "F5"},
     {16, "F10"}, {17, "F13"}, {18, "StockName"}, {19, "ChargeNo"}, {20, "F4"}, {21, "PayDate"}, {22, "PayDate2"},
     {23, "CID"}, {24, "EraseDate"}, {25, "EraseSeqNo"}, {26, "SID"}, {27, "OrgTDate"}, {28, "TakeDate"},
     {29, "DayTradeGain"}, {30, "InAmt"}, {31, "OutAmt"}, {32, "Source"}, {33, "Cost"}, {34, "Benefit"}}}};

// Column 7 comes from fillAmount, where CXMLParser_Match reads the attribute Amt into the same
// column.
const CXMLParser CXMLParser_QueryHisMatch{"eHisMatch", 0, {.columns = {
    {0, "TDate"}, {1, "TT"}, {2, "StockID"}, {3, side}, {4, "OT"}, {5, "Price"}, {6, "Qmatched"}, {7, fillAmount},
    {8, matchTime}, {9, "Source"}, {10, "CID"}, {11, "OMID"}, {12, "OID"}, {13, "OrderNo"}, {14, "AID"}},
    .order = NewestFillFirst}};

// F1 to F13 lie in order in columns 10 to 22, so Fn is column n + 9. F14 to F16 come after five
// other columns, in 29 to 31. F7, F9 and F11 keep a column each here, while CXMLParser_Trans adds
// them up.
const CXMLParser CXMLParser_RtTrans{"eRtTrans", 0, {{
    {0, "TDate"}, {1, "Action"}, {2, "StockID"}, {3, "StockName"}, {4, "OT"}, {5, "TT"}, {6, side}, {7, "Price"},
    {8, "Qty"}, {9, "Net"}, {10, "F1"}, {11, "F2"}, {12, "F3"}, {13, "F4"}, {14, "F5"}, {15, "F6"}, {16, "F7"},
    {17, "F8"}, {18, "F9"}, {19, "F10"}, {20, "F11"}, {21, "F12"}, {22, "F13"}, {23, "DateTradeNet"},
    {24, "OrderNo"}, {25, "CID"}, {26, "TTime"}, {27, "Source"}, {28, "TotalNet"}, {29, "F14"}, {30, "F15"},
    {31, "F16"}}}};

// XML names are case-sensitive, so Custname here and CustName in CXMLParser_UnGains are two
// different attributes. Keep the spelling of each page when copying columns.
const CXMLParser CXMLParser_Gains{"eGains", 0, {{
    {0, "TDate"}, {1, "AID"}, {2, "StockID"}, {3, "StockName"}, {4, "OrderNo"}, {5, "TT"}, {6, "OT"}, {7, side},
    {8, "Qty"}, {9, "Price"}, {10, "Fee"}, {11, "Tax"}, {12, "Bcost"}, {13, "Scost"}, {14, "Benefit"},
    {15, "Custname"}}}};

// Pages that list holdings

const CXMLParser CXMLParser_RtPosition{"eRtPosition", StatusQuery, {
    .columns = {
        {0, "TT"}, {1, "StockID"}, {2, "Qty0Info1"}, {3, BalanceOf(0)}, {4, "Qty0Info2"}, {5, "Qty0Info4"},
        {6, "Qty0Info3"}, {7, "Qty0Info5"}, {8, "Qty0Info6"}, {9, "Qty1Info1"}, {10, BalanceOf(1)},
        {11, "Qty1Info2"}, {12, "Qty1Info4"}, {13, "Qty1Info3"}, {14, "Qty1Info5"}, {15, "Qty1Info6"},
        {16, "Qty2Info1"}, {17, BalanceOf(2)}, {18, "Qty2Info2"}, {19, "Qty2Info4"}, {20, "Qty2Info3"},
        {21, "Qty2Info5"}, {22, "Qty2Info6"}, {23, "Qty3Info1"}, {24, BalanceOf(3)}, {25, "Qty3Info2"},
        {26, "Qty3Info4"}, {27, "Qty3Info3"}, {28, "Qty3Info5"}, {29, "Qty3Info6"},
        {30, CValue([](const CAnswerRow&) { return "0"; })}, {31, "Cost"}, {32, "StockName"}, {33, "RefPrice"},
        {34, "AMT"}, {35, "Restricted"}, {36, "Remit"}, {37, "CRSellOut"}, {38, "DBSellOut"}, {39, "CRRedeem"},
        {40, "DBRedeem"}, {41, "Payment"}, {42, "CRAmount"}, {43, "DBAmount"}, {44, "CRSecurityAmt"},
        {45, "DBGuarantee"}, {46, "CRInt"}, {47, "DBInt"}, {48, "Fee"}},
    .record = HoldingRecord(Balances::Adjusted), .order = ByStock}};

// Asks the same page as CXMLParser_RtPosition but gives out three columns, and its record is built
// with Balances::Plain instead of Balances::Adjusted.
const CXMLParser CXMLParser_RtPositionRecords{"eRtPosition", StatusQuery, {
    .columns = {{0, "TT"}, {1, "StockID"}, {2, "StockName"}}, .record = HoldingRecord(Balances::Plain), .order = ByStock}};

// Its commands, 7 and 37, are listed for CXMLParser_PositionList as well. The form sets the two
// apart: this one is a Summary of five values.
const CXMLParser CXMLParser_Credit{.page = "eCredit",
    .rows = {{{0, "Info0"}, {1, "Info1"}, {2, "Info2"}, {3, "Info3"}, {4, "Info4"}}}, .form = AnswerForm::Summary};

// The page name ends in a small "list", while CXMLParser_PositionList2 asks for ePositionList. The
// columns differ too: Type is column 0 here and column 2 there.
const CXMLParser CXMLParser_PositionList{"ePositionlist", 0, {
    {{0, "Type"}, {1, "TDate"}, {2, "StockID"}, {3, "StockName"}, {4, "Price"}, {5, "Qty"}, {6, "UnQty"},
     {7, "Rent"}, {8, "UnRent"}, {9, "fee1"}, {10, "fee2"}, {11, "unfee1"}, {12, "unfee2"}, {13, "Retio"},
     {14, "refPrice"}, {15, "ExpectTax"}, {16, "FuturePoint"}, {17, "OrderNo"}, {18, "SeqNo"}, {19, "PayDate"},
     {20, "ExpireDate"}, {21, "MargincallDate"}, {22, "MaturityDate"}, {23, "DifferAmt"}, {24, "ExpectInt"},
     {25, "MarginInt"}, {26, "AssureInt"}, {27, "DepositValue"}}}};

const CXMLParser CXMLParser_PositionList2{"ePositionList", 0, {
    {{0, "TDate"}, {1, "AID"}, {2, "Type"}, {3, "StockID"}, {4, "StockName"}, {5, "MatchQty"}, {6, "Price"},
     {7, "Ratio"}, {8, "TotalRatio"}, {9, "CRAmount"}, {10, "DBAmount"}, {11, "DBGuarantee"}, {12, "Qty"},
     {13, "CRQty"}, {14, "DBQty"}}}};

const CXMLParser CXMLParser_UnGains{"eUnGains", 0, {
    {{0, "TDate"}, {1, "StockID"}, {2, "StockName"}, {3, "TT"}, {4, "OT"}, {5, side}, {6, "InfoQty"}, {7, "Qty"},
     {8, "WQty"}, {9, "avgCost"}, {10, "Benefit"}, {11, "CustName"}, {12, "MachAcc"}, {13, "Fee"}, {14, "Tax"},
     {15, "SCost"}, {16, "ModifyTime"}, {17, "ModifyDate"}, {18, "ModifyTime2"}, {19, "ModifyCost"}, {20, "Cramt"},
     {21, "Crrate"}, {22, "Dnamt"}, {23, "Gtamt"}, {24, "Dnint"}, {25, "Gtint"}, {26, "Bcost"}, {27, "Mrate"},
     {28, "Amt"}, {29, "Price"}, {30, "CmioAmt"}, {31, "CRSelfAmt"}}}};

// Has no columns, because the answer is taken as Markup and not as a table of rows.
const CXMLParser CXMLParser_UnGains_Detail{.page = "eGainlist", .form = AnswerForm::Markup};

// Carries the application's own fields, such as OID, Status and CanCancel, between the stock and
// its prices. CXMLParser_ListUnderwriting lacks them.
const CXMLParser CXMLParser_QueryUnderwriting{"eQueryUnderwriting", StatusQuery, {
    {{0, "StockID"}, {1, "StockName"}, {2, "StockType"}, {3, "TDate"}, {4, "OID"}, {5, "Status"}, {6, "Msg"},
     {7, "Memo"}, {8, "CanOrder"}, {9, "CanCancel"}, {10, "Price"}, {11, "Price2"}, {12, "Qty1"}, {13, "Qty2"},
     {14, "Qty3"}, {15, "Date1"}, {16, "Date2"}, {17, "Date3"}, {18, "Date4"}, {19, "Date5"}, {20, "Date6"},
     {21, "Date7"}, {22, "Broker"}, {23, "CancelQty"}}}};

// Without the seven fields from TDate to CanCancel, Price moves from column 10 to 3 and Date1 from
// 15 to 8. Date7 is absent as well, so Broker moves by eight, from 22 to 14.
const CXMLParser CXMLParser_ListUnderwriting{"eListUnderwriting", StatusQuery, {{
    {0, "StockID"}, {1, "StockName"}, {2, "StockType"}, {3, "Price"}, {4, "Price2"}, {5, "Qty1"}, {6, "Qty2"},
    {7, "Qty3"}, {8, "Date1"}, {9, "Date2"}, {10, "Date3"}, {11, "Date4"}, {12, "Date5"}, {13, "Date6"},
    {14, "Broker"}, {15, "CancelQty"}}}};

// Pages about amounts to pay, balances and limits

const CXMLParser CXMLParser_TransMoney{"eTransMoney", 0, {{
    {0, "T"}, {1, "BAcc"}, {2, "BFee"}, {3, "BNet"}, {4, "SAcc"}, {5, "SFee"}, {6, "STax"}, {7, "SNet"}}}};

// Three parsers read eTransMoney, each with its own layout. The run from BAcc to SNet is in
// columns 1 to 7 of CXMLParser_TransMoney and in 3 to 9 here, and T moves from column 0 to 11.
const CXMLParser CXMLParser_TransMoney2{"eTransMoney", 0, {
    {{0, "TDate"}, {1, "PayDate"}, {2, "TakeDate"}, {3, "BAcc"}, {4, "BFee"}, {5, "BNet"}, {6, "SAcc"},
     {7, "SFee"}, {8, "STax"}, {9, "SNet"}, {10, "Gains"}, {11, "T"}, {12, "Net"}}}};

// Lists single trades, with stock, side and order number, where the other two parsers of this page
// give totals for buying and selling.
const CXMLParser CXMLParser_TransMoney3{"eTransMoney", 0, {
    {{0, "TDate"}, {1, "StockID"}, {2, "StockName"}, {3, "OT"}, {4, "TT"}, {5, side}, {6, "OrderNo"}, {7, "Qty"},
     {8, "Price"}, {9, "Fee"}, {10, "BuyAMT"}, {11, "SellAMT"}, {12, "Tax"}, {13, "Interest"}, {14, "DBGuarantee"},
     {15, "CRDBAmount"}, {16, "DBFee"}, {17, "Net"}, {18, "DayTradeAmount"}}}};

const CXMLParser CXMLParser_PayMoney{"ePayMoney", 0, {{{0, "TDate"}, {1, "PayDate"}, {2, "NetPay"}}}};

const CXMLParser CXMLParser_QueryAccountHtm{.page = "eQueryAccountHtm", .form = AnswerForm::Text};

// Sets no page, unlike the other parsers of this table, so that field keeps its default.
const CXMLParser CXMLParser_MixQueryData{.flags = StatusQuery, .form = AnswerForm::Markup};

// clang-format on

}  // namespace

// The parsers above are local to this file and are reached through this list, so a new one needs
// an entry here. The entries hold pointers, which stay valid because the parsers live as long as
// the program.
std::vector<Command> StockQueries()
{
    // A number has a meaning only within its market: 4 is CXMLParser_Match for Securities and
    // CXMLParser_ListUnderwriting for Subscription. Even within Securities, 7 and 37 occur twice,
    // for CXMLParser_Credit and CXMLParser_PositionList, so a lookup cannot assume one parser for
    // each number.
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
        {Market::Securities, {59, 60}, &CXMLParser_QuerySAHisOrder},
        {Market::Securities, {9, 42}, &CXMLParser_QueryHisMatch},
        {Market::Securities, {40}, &CXMLParser_RtTrans},
        {Market::Securities, {26}, &CXMLParser_Gains},
        {Market::Subscription, {4}, &CXMLParser_ListUnderwriting},
        {Market::Mixed, {5, 6}, &CXMLParser_MixQueryData},
    };
}

}  // namespace Ts
