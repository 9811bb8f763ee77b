/*
 * Shows the quote of a stock's odd lots in a panel of two columns, with the trial match as a
 * section of its own. The rows come from a constant table: the layout is built from it, the cells
 * are filled field by field, and the title is added after the base class has composed the panel.
 * The first row of the table is blank to leave room for that title.
 */
#include "app/symbols/SymbolText.h"
#include "modules/records/StockKey.h"
#include "panes/tick/board/Tables.h"
#include "panes/tick/odd/OddLots.h"
#include "panes/tick/quote/TickQuoteWnd.h"
#include "platform/resources/Resources.h"
#include "ui/style/Colors.h"

namespace {

// Takes the place of a field number in ROWS and is the key of its own label, so it must differ
// from the numbers of the fields shown there.
constexpr int TRIAL_MATCH_TITLE = 6002;

struct PanelRow {
    int left;
    UINT leftLabel;
    int right = NO_FIELD;
    UINT rightLabel = 0;
};

// clang-format off
constexpr PanelRow ROWS[] = {
    {NO_FIELD, 0},  // the title's row
    {Field::TradingDate, 41224,    Field::OddTime, 22862},          // 日期, 成交時間
    {Field::OddLast, 39001,        Field::OddChange, 40001},        // 成交, 漲跌
    {Field::OddVolume, 42108,      Field::OddChangePercent, 40002}, // 成交股數, 漲跌幅
    {Field::OddTotalVolume, 22860, Field::OddHigh, 40004},          // 總成交股數, 最高
    {Field::OddPriceGap, 63031,    Field::OddLow, 40005},           // 整零價差, 最低
    {Field::Last, 23271,           Field::OddReference, 40008},     // 整股成交, 昨收
    {TRIAL_MATCH_TITLE, 23272},                                     // 模擬撮合
    {Field::OddTrialPrice, 39026,  Field::OddTrialTime, 22847},     // 試撮價, 試撮時間
    {Field::OddTrialVolume, 39027},                                 // 試撮量
};
// clang-format on

// The quote of a stock's odd lots: last trade, trial match, share of inner and outer volume, and the best bids and
// asks.
class CTickOddQuoteWnd : public CTickQuoteWnd {
protected:
    Lot GetLot() const override { return Lot::Odd; }

    PanelLayout MakeLayout(const CStockKey&) const override
    {
        PanelLayout layout{.upper = {}, .hasInOutBar = true, .bookLevels = BOOK_LEVELS};
        layout.sectionTitles = {TRIAL_MATCH_TITLE};
        const auto add = [&](int field, UINT label) {
            layout.upper.push_back(field);
            layout.labels[field] = label ? LoadString(label) : CString();
        };
        // The list holds the 10 left entries, then the 10 right ones: counted from 0, entries 1
        // and 11 form the row of date and time. Rows without a right half still add NO_FIELD, or
        // the entries after them would move up.
        for (const PanelRow& row : ROWS)
            add(row.left, row.leftLabel);
        for (const PanelRow& row : ROWS)
            add(row.right, row.rightLabel);
        return layout;
    }

    QuoteCell MakeCell(const CStockKey& symbol, int field) const override
    {
        return MakeOddQuoteCell(symbol, field, GetColors());
    }

    void Compose(CBoard& board, const CStockKey& symbol) override
    {
        CTickQuoteWnd::Compose(board, symbol);
        const PanelGeometry& geometry = GetGeometry();
        CRect line = geometry.firstUpperRow;
        AddWords(board, line, GetSymbolDisplayText(symbol.GetID()) + " " + GetTickKindCaption(TickKind::OddQuote),
                 GetColor(Color::QuoteTitle), *geometry.textFont);
        AddStatusMark(board, line, symbol, Lot::Odd, {GetColors(), *geometry.textFont, *geometry.digitFont});
    }
};

const TickView<CTickOddQuoteWnd> view{TickKind::OddQuote, IsCommonStock};

}  // namespace
