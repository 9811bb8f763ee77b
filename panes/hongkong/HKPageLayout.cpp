#include "panes/hongkong/HKPageLayout.h"

namespace {

constexpr int GAP = 2;  // pixels between views, and above and below the rows of each
constexpr int MOST_NEWS_ROWS = 3;
constexpr int ROWS_FOR_EACH_NEWS = 8;  // the page shows a row of news for each 8 rows of its height
constexpr int TRADE_ROWS = 3;          // the least height of the trade list, in rows: title, heads and one trade
constexpr int BOOK_ROWS = 6;           // the height of the bids and asks, in rows: five levels and their heads
constexpr int LEAST_BOOK_ROWS = 3;
constexpr int FIGURE_ROWS = 22;
constexpr int TEXT_ROWS = 4;

}  // namespace

// Places the views. The figures get a quarter of the width, the trades, bids and asks a quarter, brokers and charts
// half.
std::array<CRect, 10> LayOutHKPage(CSize room, int rowHeight)
{
    const auto [width, height] = room;
    const int line = rowHeight + GAP;
    const int newsRows = std::clamp(height / (ROWS_FOR_EACH_NEWS * line), 1, MOST_NEWS_ROWS);
    const int newsTop = std::max(height - newsRows * line - GAP, 0);
    const int left = width / 4, middle = width / 2;

    // The bids and asks get the height that their rows need, and the trades above them the rest. On a low page the bids
    // and asks get less, so that at least one trade is shown.
    const int tabsTop = newsTop * 13 / 20;
    const int barHeight = std::min(newsTop / 10, line + GAP);
    const int bookHeight = std::min(newsTop * 6 / 20, BOOK_ROWS * rowHeight + 2 * GAP);
    const int bookTop = std::clamp(TRADE_ROWS * line + barHeight, tabsTop - bookHeight,
                                   tabsTop - std::min(bookHeight, LEAST_BOOK_ROWS * rowHeight + GAP));
    const int barTop = bookTop - barHeight;

    const int ratingsBottom = height < 4 * line ? 0 : line;
    const int queueBottom = ratingsBottom + (newsTop - ratingsBottom) / 2;
    // The stock's texts get the height that they need if the figures above leave it, and at least an eighth.
    const int infoHeight = std::min(newsTop - FIGURE_ROWS * rowHeight, TEXT_ROWS * rowHeight + 2 * GAP);
    const int infoTop = newsTop - std::max(infoHeight, newsTop / 8);

    const auto cell = [&](int x, int top, int right, int bottom) { return CRect(x, top + GAP, right, bottom); };
    return {cell(0, 0, left - GAP, infoTop),
            cell(0, infoTop, left - GAP, newsTop),
            cell(left, 0, middle - GAP, barTop),
            cell(left, barTop, middle - GAP, bookTop),
            cell(left, bookTop, middle - GAP, tabsTop),
            cell(left, tabsTop, middle - GAP, newsTop),
            cell(middle, 0, width, ratingsBottom),
            cell(middle, ratingsBottom, width, queueBottom),
            cell(middle, queueBottom, width, newsTop),
            cell(0, newsTop, width, height)};
}
