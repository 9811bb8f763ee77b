// The pages that tell about an account of futures and options.
#include "tsplugin/messages/Records.h"

namespace Ts {
namespace {

// Neither Signed nor WithPassword is set, so these queries need a password only at level 1.
constexpr unsigned liveQuery = StatusQuery | MultiAccount;

// clang-format off

// Pages that list orders

const CValue formerTimeInForce{TimeInForceToCode, "OrgCond"};
// Starts at column 4 because each page puts its own keys in 0 to 3: CXMLParser_TfxQueryAll has
// TDate, AID, OID and OrderNo there, CXMLParser_TfxQueryIAll has Date, AID, IOID and FromDate. The
// columns that follow must start at 20.
const Columns head{
    {4, "ProductType"}, {5, "CommID"}, {6, "CommName"}, {7, side}, {8, "CommID2"}, {9, "CommName2"}, {10, side2},
    {11, "PriceType"}, {12, "Price"}, {13, createDate}, {14, createTime}, {15, timeInForce}, {16, "Offset"},
    {17, "Qoriginal"}, {18, "Qcurrent"}, {19, "Qmatched"}};
// Detail columns, which CXMLParser_TfxQueryAll and CXMLParser_TfxQueryHisOrder2 share. The first
// appends columns 18 to 20, the second uses them as they are.
const Columns step{
    {0, action}, {1, createDate}, {2, createTime}, {3, "Qcancel"}, {4, "Qcurrent"}, {5, "PriceMatch"},
    {6, "QtyMatch"}, {7, "PriceMatch2"}, {8, "QtyMatch2"}, {9, "Currency"}, {10, "CID"}, {11, "Source"},
    {12, confirmDate}, {13, confirmTime}, {14, "PriceBefore"}, {15, "PriceAfter"}, {16, "PriceType"},
    {17, timeInForce}};
// Columns 0 to 24 are the whole result for command 5 and the beginning of it for commands 36 and
// 37. Moving one changes the results of all three.
const Columns past{
    {0, "TDate"}, {1, "ProductType"}, {2, "CommID"}, {3, "CommName"}, {4, side}, {5, "PriceType"}, {6, "Price"},
    {7, "Qoriginal"}, {8, "Offset"}, {9, timeInForce}, {10, "CommID2"}, {11, "CommName2"}, {12, side2},
    {13, "OrderNo"}, {14, "Qmatched"}, {15, cancelled}, {16, "Source"}, {17, createDate}, {18, createTime},
    {19, stateClass}, {20, "StateMsg"}, {21, "MatchPrice"}, {22, "Code"}, {23, "CodeMsg"}, {24, "OID"}};

// The three parts of the table are given by position: columns, detail columns, record. Some
// attributes are read twice on purpose of the layout: OrderNo fills columns 3 and 29, and
// RejectFlag helps to form the state in column 21 and stands unchanged in 40.
const CXMLParser CXMLParser_TfxQueryAll{"efQueryAll", liveQuery, {
    Columns{{0, "TDate"}, {1, "AID"}, {2, "OID"}, {3, "OrderNo"}} + head + Columns{
        {20, cancelled}, {21, {StateFlagC, "State", "RejectFlag"}}, {22, "StateMsg"}, {23, "Source"},
        {24, "AvgPrice"}, {25, preOrder}, {26, "UpdateDate"}, {27, {FormatTimeMs, "UpdateTime"}},
        {28, futuresActions}, {29, "OrderNo"}, {30, "CodeMsg"}, {31, "Code"}, {32, "Amt"}, {33, "CID"},
        {34, confirmDate}, {35, confirmTime}, {36, "OrgPrice"}, {37, "OrgPriceType"}, {38, formerTimeInForce},
        {39, session}, {40, "RejectFlag"}, {41, "RejectPrice"}},
    step + Columns{{18, "MatchTime"}, {19, "Price"}, {20, session}},
    FuturesOrderRecord()}};

// Gives no records and no details, only rows, with the latest CreateTime first.
const CXMLParser CXMLParser_TfxQueryHisOrder{"efQueryHisOrder", 0, {.columns = past, .order = NewestFirst}};

// The same page as above with more columns and the details. The nullptr holds the place of the
// record maker, so that NewestFirst is taken as the row order.
const CXMLParser CXMLParser_TfxQueryHisOrder2{"efQueryHisOrder", 0, {
    past + Columns{
        {25, "CID"}, {26, "Currency"}, {27, "CommLongName"}, {28, "CommLongName2"}, {29, confirmDate},
        {30, confirmTime}, {31, "OrgPrice"}, {32, "OrgPriceType"}, {33, formerTimeInForce}},
    step, nullptr, NewestFirst}};

// State is used twice, converted by StateFlagA in column 21 and unchanged in column 41; FromDate
// fills both 3 and 29. UpdateTime is passed on unchanged, whereas CXMLParser_TfxQueryAll formats
// it with FormatTimeMs. The detail list is the page's own, not step, and it takes BS and BS2 as
// plain attributes.
const CXMLParser CXMLParser_TfxQueryIAll{"efIQuery", liveQuery, {
    Columns{{0, "Date"}, {1, "AID"}, {2, "IOID"}, {3, "FromDate"}} + head + Columns{
        {20, "Qcancel"}, {21, {StateFlagA, "State"}}, {22, "StateMsg"}, {23, "Source"}, {24, "AvgPrice"},
        {25, preOrder}, {26, "UpdateDate"}, {27, "UpdateTime"}, {28, conditionalActions}, {29, "FromDate"},
        {30, "CodeMsg"}, {31, "Code"}, {32, "EndDate"}, {33, "TTime"}, {34, {ReachFlag, "ReachType"}},
        {35, "ComparePrice"}, {36, "CompareQty"}, {37, "TQty"}, {38, "TSec"}, {39, "Exch"}, {40, "Qfail"},
        {41, "State"}, {42, "TargetTime"}},
    {{0, "AID"}, {1, "TDate"}, {2, "OrderNo"}, {3, "TT"}, {4, "ProductType"}, {5, "CommID"}, {6, "CommName"},
     {7, "BS"}, {8, "CommID2"}, {9, "CommName2"}, {10, "BS2"}, {11, "PriceType"}, {12, "Price"},
     {13, "CreateTime"}, {14, "Cond"}, {15, "Offset"}, {16, "Qoriginal"}, {17, "Qcurrent"}, {18, "Qmatched"},
     {19, "ConfirmTime"}, {20, "Code"}, {21, "CodeMsg"}, {22, "Source"}, {23, "OrgID"}, {24, "UpdateTime"},
     {25, "State"}, {26, "StateMsg"}, {27, "LastStatus"}},
    ConditionalFuturesOrderRecord(), NewestFirst}};

// One answer holds four kinds of rows, and each table serves one Type of Data element, so the
// order of the tables matters: orders, fills, positions, old positions. None has columns, since
// this form gives records only. Just the two position tables name a row order.
const CXMLParser CXMLParser_TfxQueryTrade{.page = "efQueryTrade", .flags = StatusQuery,
    .form = AnswerForm::Sections,
    .sections = {{.record = FuturesOrderRecord()},
              {.record = FuturesFillRecord()},
              {.record = PositionRecord(), .order = FuturesThenOptions},
              {.record = OldPositionRecord(), .order = FuturesThenOptions}}};

// Pages that list fills

const CXMLParser CXMLParser_TfxMatch{"efMatch", liveQuery, {
    .columns = {
        {0, "TDate"}, {1, "ProductType"}, {2, "CommID"}, {3, "CommName"}, {4, side}, {6, "PriceMatch"},
        {7, "QtyMatch"}, {8, "Offset"}, {9, "Cond"}, {10, "CommID2"}, {11, "CommName2"}, {12, side2},
        {13, "PriceMatch2"}, {14, "QtyMatch2"}, {15, "OrderNo"}, {16, "MatchTime"}, {17, "OMID"}, {18, "Fee"},
        {19, "Tax"}, {20, "AID"}, {21, "Currency"}, {22, "OID"}, {23, "Source"}, {24, "CID"}, {25, session}},
    .record = FuturesFillRecord()}};

// Column numbers differ from those of CXMLParser_TfxMatch, which leaves column 5 empty: PriceMatch
// is 5 here and 6 there. Sorting uses TDate before MatchTime, because this query can span several
// days and a time alone would mix them.
const CXMLParser CXMLParser_TfxHisMatch{"efHisMatch", 0, {
    .columns = {
        {0, "TDate"}, {1, "ProductType"}, {2, "CommID"}, {3, "CommName"}, {4, side}, {5, "PriceMatch"},
        {6, "QtyMatch"}, {7, "CommID2"}, {8, "CommName2"}, {9, side2}, {10, "PriceMatch2"}, {11, "QtyMatch2"},
        {12, "OrderNo"}, {13, "MatchTime"}, {14, "Fee"}, {15, "Tax"}, {16, "Currency"}, {17, "OMID"},
        {18, "Source"}, {19, "CID"}, {20, "Offset"}, {21, "AID"}, {22, "CommLongName"}, {23, "CommLongName2"}},
    .order = NewestFillFirst}};

// MatchTime holds date and time together and is split into columns 1 and 2. The second list
// describes the rows nested in each row, and converts both of their sides with SideToCode.
const CXMLParser CXMLParser_TfxClosedPosition{"efClosedPosition", 0, {
    {{0, "ProductType"}, {1, {DateOf, "MatchTime"}}, {2, {TimeOf, "MatchTime"}}, {3, "CommID"}, {4, side},
     {5, "Qty"}, {6, "AvgPrice"}, {7, "Currency"}, {8, "RefPrice"}, {9, "Fee"}, {10, "Tax"}, {11, "Gain"},
     {12, "BillPrice"}, {13, "CommName"}, {14, "OrderNo"}, {15, "OID"}, {16, "TDate"}, {17, "OffsetGain"},
     {18, "OffsetType"}, {19, "CommID2"}, {20, "CommName2"}, {21, side2}, {22, "CommLongName"},
     {23, "CommLongName2"}, {24, "TransNo"}, {25, "CID"}, {26, "Source"}, {27, "Offset"}},
    {{0, "OrgTDate"}, {1, "OrgTransNo"}, {2, "OrgOrderNo"}, {3, "OrgQty"}, {4, "OrgPrice"}, {5, "OrgCID"},
     {6, "OrgSource"}, {7, {SideToCode, "OrgBS"}}, {8, {SideToCode, "OrgBS2"}}, {9, "OrgCurrency"}, {10, "OrgFee"},
     {11, "OrgTax"}}}};

// Pages that list positions

const Columns position{
    {0, "ProductType"}, {1, "CommID"}, {2, "CommName"}, {3, side}, {4, "CommID2"}, {5, "CommName2"}, {6, side2},
    {7, "Qty"}, {8, "AvgPrice"}, {9, "Gain"}, {10, "RefPrice"}, {11, "Deposit"}, {12, "TDate"}, {13, "Qty2"},
    {14, "AvgPrice2"}, {15, "Gain2"}, {16, "RefPrice2"}, {17, "Deposit2"}, {18, "PreTDate"}, {19, "Cost"},
    {20, "Cost2"}, {21, "Currency"}, {22, "Symb"}, {23, "Symb2"}, {24, "BQty"}, {25, "SQty"}, {26, "BMQty"},
    {27, "SMQty"}, {28, "ChargeQty"}, {29, "MixQty"}, {30, "SetQty"}, {31, "CID"}, {32, "Source"}};

// Columns 33 to 39 continue the shared list, which ends at 32. The rows are sorted by product
// first, so futures stand before options whatever the order of the answer.
const CXMLParser CXMLParser_TfxPosition{"efPosition", StatusQuery, {
    .columns = position + Columns{
        {33, "RealPrice"}, {34, "Offset"}, {35, "OrderNo"}, {36, "OrderNo2"}, {37, "TradeType"}, {38, "Price"},
        {39, "Price2"}},
    .record = PositionRecord(), .order = FuturesThenOptions}};

// Builds the same records from the same page as CXMLParser_TfxPosition, but writes five columns.
// They are numbered afresh: CommID2 is column 3 here and 4 in the full list, so the two results
// cannot be read alike.
const CXMLParser CXMLParser_TfxPositionCompact{"efPosition", StatusQuery, {
    .columns = {{0, "ProductType"}, {1, "CommID"}, {2, "CommName"}, {3, "CommID2"}, {4, "CommName2"}},
    .record = PositionRecord(), .order = FuturesThenOptions}};

// Has no record maker, so command 43 gives rows without records. Column 33 is CurPrice, where
// CXMLParser_TfxPosition has RealPrice.
const CXMLParser CXMLParser_TfxPosition2{"efPosition", StatusQuery, {
    .columns = position + Columns{{33, "CurPrice"}, {34, "Offset"}, {35, "OrderNo"}, {36, "OrderNo2"}}, .order = FuturesThenOptions}};

// Each product has one row with counts for both sides, followed by the values of the second
// contract in columns 13 to 18. Unlike the other position pages it uses PositionSumRecord.
const CXMLParser CXMLParser_TfxPositionSum{"efPositionSum", StatusQuery, {
    .columns = {
        {0, "ProductType"}, {1, "CommID"}, {2, "CommName"}, {3, side}, {4, "QtyPreB"}, {5, "QtyPreS"},
        {6, "QtyOrderB"}, {7, "QtyOrderS"}, {8, "QtyMatchB"}, {9, "QtyMatchS"}, {10, "Qty"}, {11, "AvgCost"},
        {12, "Gain"}, {13, "CommID2"}, {14, "CommName2"}, {15, side2}, {16, "Qty2"}, {17, "AvgCost2"},
        {18, "Gain2"}, {19, "CurPrice"}, {20, "Currency"}, {21, "MPrice1"}, {22, "MPrice2"}},
    .record = PositionSumRecord(), .order = FuturesThenOptions}};

// Names no row order and no record maker: the rows stay as the broker sent them and are given as
// columns only.
const CXMLParser CXMLParser_TfxCoverCall{"efCoverCall", 0, {{
    {0, "StockID"}, {1, "StockName"}, {2, "Qty"}, {3, "CommID"}, {4, "SellCall"}, {5, "Cost"}}}};

const CXMLParser CXMLParser_TfxQueryMargin{"efQueryMargin", 0, {{
    {0, "CommID"}, {1, "CommName"}, {2, "Deposit"}, {3, "KeepDeposit"}}}};

// clang-format on

}  // namespace

// Numbers in one entry send exactly the same message and get the same layout. The page efPosition
// is behind three entries with different columns, so a number moved from one to another changes
// what its caller receives.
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
