// The pages that tell about the orders, fills and holdings of the sub-brokerage.
#include "tsplugin/messages/Records.h"

namespace Ts {
namespace {

// Set on the current orders and fills; the history pages below pass 0.
constexpr unsigned liveQuery = StatusQuery | MultiAccount;

// Gives "0" as the filled quantity when YFlag turns the second value into "1", whatever the answer
// says was filled. Otherwise a quantity such as "500" passes unchanged.
CString NoneOfPreOrder(View filled, View isPreOrder)
{
    return YFlag(isPreOrder) == "1" ? "0" : filled;
}

// clang-format off

const Columns order{
    {0, "TDate"}, {1, "TT"}, {2, "StockID"}, {3, side}, {4, "OT"}, {5, "PriceType"}, {6, "Price"},
    {7, "Qoriginal"}, {8, "OrderNo"}};
// Fills columns 0 to 7 of both CHKMatch and CHKHisMatch, so the columns they add must start at 8.
const Columns fill{
    {0, "TDate"}, {1, "TT"}, {2, "StockID"}, {3, side}, {4, "OT"}, {5, "Price"}, {6, "Qmatched"}, {7, fillAmount}};

// `order` takes columns 0 to 8, and the list goes on from 9. Column 22 is not set, and OID fills
// both 16 and 18.
const CXMLParser CHKQueryMergeOrder{"eHKQueryAll", liveQuery, {.columns = order + Columns{
    {9, "Qmatched"}, {10, overseasCancelled}, {11, overseasActions}, {12, createDate}, {13, createTime},
    {14, stateClass}, {15, "StateMsg"}, {16, "OID"}, {17, "Source"}, {18, "OID"}, {19, "Session"}, {20, "CodeMsg"},
    {21, "Currency"}, {23, "AvgPrice"}, {24, preOrder}, {25, "AID"}, {26, "StopPrice"}, {27, "Fee"},
    {28, "Qcurrent"}, {29, "Code"}, {30, "SettleCurrency"}, {31, "CID"}},
    .record = OverseasOrderRecord(), .order = NewestFirst}};

// Column 9 needs two attributes, since the filled quantity depends on IsPreOrder. Source fills
// columns 11 and 18. No order is set, unlike in CHKQueryMergeOrder.
const CXMLParser CHKQueryHisOrder{"eHKQueryHisOrder", 0, {order + Columns{
    {9, {NoneOfPreOrder, "Qmatched", "IsPreOrder"}}, {10, stockCancelled}, {11, "Source"}, {12, createDate},
    {13, createTime}, {14, stateClass}, {15, "OID"}, {16, "Session"}, {17, "CodeMsg"}, {18, "Source"},
    {19, "Currency"}, {20, "StateMsg"}, {21, "Code"}, {22, "SettleCurrency"}}}};

const CXMLParser CHKMatch{"eHKMatch", liveQuery, {.columns = fill + Columns{
    {8, "OrderNo"}, {9, "TDate"}, {10, matchTime}, {11, "CID"}, {12, "Fee"}, {13, "OID"}, {14, "Session"},
    {15, "Currency"}, {16, "Source"}, {17, "PriceType"}, {18, updateDate}, {19, updateTime}, {20, "OMID"},
    {21, "UBID"}, {22, "AID"}, {23, "SettleCurrency"}},
    .record = OverseasFillRecord(), .order = NewestFillFirst}};

// Shares `fill` and the order of CHKMatch but has no record. The added columns differ from the
// start: 8 is matchTime here and OrderNo there.
const CXMLParser CHKHisMatch{"eHKHisMatch", 0, {.columns = fill + Columns{
    {8, matchTime}, {9, "Session"}, {10, "Currency"}, {11, "Source"}, {12, createDate}, {13, createTime},
    {14, "PriceType"}, {15, "SettleCurrency"}},
    .order = NewestFillFirst}};

// Fee1 to Fee7 are not in one run: OtherFee and Net stand between Fee1 and Fee2, and Fee itself is
// column 22.
const CXMLParser CHKTrans{"eHKTrans", 0, {{
    {0, "AID"}, {1, "UBID"}, {2, "ExchangeID"}, {3, "TDate"}, {4, "AccDate"}, {5, "StockID"}, {6, side},
    {7, "Qty"}, {8, "Amount"}, {9, "Price"}, {10, "Currency"}, {11, "Fee1"}, {12, "OtherFee"}, {13, "Net"},
    {14, "Fee2"}, {15, "Fee3"}, {16, "Fee4"}, {17, "Fee5"}, {18, "Fee6"}, {19, "Fee7"}, {20, "Source"}, {21, "TT"},
    {22, "Fee"}, {23, "StockName"}, {24, "SettleCurrency"}}}};

// Column 2 is worked out by netQuantity, and QtyInfo4 comes before QtyInfo3, so the column order
// does not follow the attribute numbers.
const CXMLParser CHKRtPosition{"eHKRtPosition", StatusQuery, {.columns = {
    {0, "StockID"}, {1, "QtyInfo1"}, {2, netQuantity}, {3, "QtyInfo2"}, {4, "QtyInfo4"}, {5, "QtyInfo3"},
    {6, "QtyInfo5"}, {7, "Currency"}, {8, "StockName"}, {9, "TT"}, {10, "StopQty"}, {11, "SettleCurrency"},
    {12, "Cost"}, {13, "UseQty"}},
    .record = OverseasHoldingRecord(), .order = ByStock}};

// Takes the same page, record and order as CHKRtPosition; the shorter list of columns is the sole
// difference.
const CXMLParser CHKRtPositionRecords{"eHKRtPosition", StatusQuery, {.columns = {
    {0, "TT"}, {1, "StockID"}, {2, "StockName"}},
    .record = OverseasHoldingRecord(), .order = ByStock}};

// clang-format on

}  // namespace

// Makes the parsers of this file reachable by market and number. The two position entries, 7 and
// 25, lead to the same page with different columns.
std::vector<Command> SubBrokerageQueries()
{
    return {
        {Market::SubBrokerage, {24}, &CHKQueryMergeOrder},
        {Market::SubBrokerage, {8}, &CHKQueryHisOrder},
        {Market::SubBrokerage, {5}, &CHKMatch},
        {Market::SubBrokerage, {9}, &CHKHisMatch},
        {Market::SubBrokerage, {6}, &CHKTrans},
        {Market::SubBrokerage, {7}, &CHKRtPosition},
        {Market::SubBrokerage, {25}, &CHKRtPositionRecords},
    };
}

}  // namespace Ts
