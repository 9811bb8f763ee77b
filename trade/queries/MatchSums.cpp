/*
 * Sums up fills into one row per symbol, with the shares split by order type and an average price
 * for each side. SumFills collects the totals, and CModeViewStockMatchSumRec turns each into
 * cells. Those cells must stay in the sequence of GetMatchSumColumns: the product, then bought and
 * sold for each group.
 */
#include "trade/queries/MatchSums.h"

namespace {

constexpr UINT IDS_PRODUCT = 59557;  // 商品
constexpr UINT IDS_CASH = 59558;     // 現股, then 融資, 融券 and 數量合計
constexpr UINT IDS_AVERAGE = 59562;  // 均價
constexpr UINT IDS_BOUGHT = 59563;   // 買進
constexpr UINT IDS_SOLD = 59564;     // 賣出

// Returns the index in MatchSum::Side::shares for an order type. A day trade that begins with a sale counts as cash,
// because the average price would otherwise be wrong.
std::size_t PlaceOf(int orderType)
{
    return orderType == NyT_OT::Margin ? 1 : orderType == NyT_OT::Short ? 2 : 0;
}

}  // namespace

std::vector<PelmFieldReport> GetMatchSumColumns()
{
    std::vector<PelmFieldReport> fields{{.item = 0, .captionId = IDS_PRODUCT}};
    // Relies on consecutive text numbers: five groups of two columns give the items 1 to 10.
    for (UINT group = IDS_CASH; group <= IDS_AVERAGE; ++group) {
        for (const UINT side : {IDS_BOUGHT, IDS_SOLD}) {
            fields.push_back({.item = static_cast<int>(fields.size()),
                              .captionId = side,
                              .alignment = DT_RIGHT,
                              .sortable = false,
                              .groupId = group});
        }
    }
    return fields;
}

std::vector<MatchSum> SumFills(const std::vector<COrder>& fills)
{
    std::vector<MatchSum> sums;
    std::unordered_map<CString, std::size_t> places;
    for (const COrder& fill : fills) {
        if (fill.vol <= 0)
            continue;
        // `sums.size()` is the index that a new entry is about to get, so it must be appended
        // before the next lookup. Indices stay valid when the vector grows; pointers would not.
        const auto [place, isNew] = places.try_emplace(fill.prodId, sums.size());
        if (isNew)
            sums.push_back({fill});
        MatchSum::Side& side = fill.bs == NyT_BS::Buy ? sums[place->second].bought : sums[place->second].sold;
        side.shares[PlaceOf(fill.orderType)] += fill.vol;
        side.amount += fill.amount;
    }
    return sums;
}

CModeViewStockMatchSumRec::CModeViewStockMatchSumRec(const MatchSum& sum)
    : CQueryRow(sum.firstFill)
{
    AddProductCell(*this, sum.firstFill);
    for (std::size_t kind = 0; kind < sum.bought.shares.size(); ++kind) {
        for (const MatchSum::Side& side : {sum.bought, sum.sold})
            AddQuantityCell(*this, static_cast<double>(side.shares[kind]));
    }
    for (const MatchSum::Side& side : {sum.bought, sum.sold})
        AddQuantityCell(*this, static_cast<double>(side.GetShares()));
    for (const MatchSum::Side& side : {sum.bought, sum.sold}) {
        const double shares = static_cast<double>(side.GetShares());
        // Amounts of 50000 and 52000 for 1000 shares each give 102000 / 2000 = 51.00. A side
        // without fills stays blank, which also avoids a division by zero.
        AddItem<CReportRecordItemNumber>(shares > 0 ? side.amount / shares : CReportRecordItemNumber::INVALID, 2)
            ->SetInvalidValueShowSpace(true);
    }
}
