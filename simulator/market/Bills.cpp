/*
 * Works out each bill trade of a day from the date and its index alone, so nothing has to be
 * stored, and an amendment can repeat the fields of the trade it amends.
 */
#include "simulator/market/Bills.h"

#include "simulator/catalog/OtherMarkets.h"
#include "simulator/market/Random.h"

namespace {

// In every 40 bill trades one corrects and one cancels an earlier one.
constexpr int ROUND = 40;

struct Amendment {
    int remark;
    int place;
    int placeOfTrade;
};

constexpr Amendment AMENDMENTS[] = {{BillRemarkKind::Correction, 17, 12}, {BillRemarkKind::Cancellation, 33, 26}};

}  // namespace

Bill BillAt(int date, int index)
{
    constexpr int BUCKETS = std::ssize(BILL_RATE_MONTHS);
    Bill bill{index + 1};
    for (const auto& [remark, place, placeOfTrade] : AMENDMENTS) {
        // For index 57, 57 % 40 is 17, so the serial is 57 + 1 - 17 + 12 = 53: a correction of the
        // trade at index 52.
        if (index % ROUND == place)
            bill = {.serial = index + 1 - place + placeOfTrade,
                    .remark = remark,
                    .isFinal = remark == BillRemarkKind::Correction};
        if (index % ROUND == placeOfTrade)
            bill.isFinal = false;
    }
    // The seed has the serial, not the index, so that an amendment draws the same fields as its
    // trade.
    CRandom random(date, bill.serial);
    bill.category = 1 + random.Below(5);
    bill.tradeKind = 1 + random.Below(2);
    bill.bucket = random.Chance(0.3) ? 0 : random.Below(BUCKETS);
    bill.tenorDays = 30 * BILL_RATE_MONTHS[bill.bucket] - random.Below(20);
    return bill;
}
