// The day's fills of stocks, summed up by symbol.
#pragma once

#include "trade/queries/QueryCells.h"
#include "ui/report/ReportHeaders.h"

struct MatchSum {
    struct Side {
        std::array<std::int64_t, 3> shares{};  // number of shares traded for cash, on margin and by short selling
        double amount = 0;

        std::int64_t GetShares() const { return shares[0] + shares[1] + shares[2]; }
    };

    COrder firstFill;
    Side bought, sold;
};

std::vector<PelmFieldReport> GetMatchSumColumns();
// adds up the fills of each symbol; the symbols are in the order of their first fills
std::vector<MatchSum> SumFills(const std::vector<COrder>& fills);

struct CModeViewStockMatchSumRec : CQueryRow {
    explicit CModeViewStockMatchSumRec(const MatchSum& sum);

protected:
    // A row contains purchases and sales, so it has the colour of neither.
    COLORREF BuySellMode() const override { return CLR_NONE; }
};
