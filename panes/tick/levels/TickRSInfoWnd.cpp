/*
 * Draws a two-column table of price levels and their names below a heading. A new symbol first
 * asks for its database block, then the base class composes the list. Compose reads the levels
 * afresh each time, and PlaceRows of the base class decides which of them are in view. The only
 * state kept between two compositions is the scrolling state of the base class.
 */
#include "modules/quotes/History.h"
#include "modules/records/StockKey.h"
#include "panes/tick/levels/PriceLevels.h"
#include "panes/tick/levels/PriceListWnd.h"
#include "platform/resources/Resources.h"
#include "ui/numbers/NumberTexts.h"
#include "ui/style/ColorSet.h"

namespace {

constexpr UINT IDS_PRICE = 39002;                   // 價位
constexpr UINT IDS_SUPPORT_AND_RESISTANCE = 39056;  // 支撐壓力
constexpr int NAME_GAP = 14;

// Formats a price level. A market index has no decimals.
CString FormatLevel(const CStockKey& symbol, int price)
{
    return symbol.GetSymbolType() == SymbolType::MarketIndex ? FormatFixed(symbol.PriceToDouble(price), 0)
                                                             : symbol.GetPriceString(price);
}

// A list of the prices of support and resistance, with the current price among them.
class CTickRSInfoWnd : public CPriceListWnd {
public:
    void OnSymbolChanged() override
    {
        // Asks for the data before the base class composes the rows of the new symbol.
        if (CStockKey* symbol = GetStockKey())
            symbol->UpdateDBData(DBBlock::SupportAndResistance);
        CPriceListWnd::OnSymbolChanged();
    }

    void OnNyDDataNotify(int event, const NyDNotify& notice, bool changed) override
    {
        // The levels can change without a new quote, so this event counts as a change even if
        // `changed` is false.
        CPriceListWnd::OnNyDDataNotify(event, notice, changed || event == NyDEvent::InfoDataChange);
    }

    bool IsWaiting() const override
    {
        return NyDLacksDBData(GetStockKey()->GetBaseAttr().handle, DBBlock::SupportAndResistance);
    }

private:
    // The button only brings the list back to the current price. To leave it, the user scrolls.
    bool CanStopFollowing() const override { return false; }
    CString GetWithheldNotice(const CStockKey&) const override { return {}; }

    void Compose(CBoard& board, const CStockKey& symbol) override
    {
        const std::vector<PriceLevel> levels = ReadPriceLevels(symbol);
        // The price column is as wide as its widest text, heading or price. Each is measured in
        // the font it is drawn with.
        int priceWidth = GetTextFont().CalcTextSize(LoadString(IDS_PRICE)).cx;
        for (const PriceLevel& level : levels)
            priceWidth = std::max(priceWidth, GetDigitFont().CalcTextSize(FormatLevel(symbol, level.price)).cx);

        const CRect content = GetContentRect();
        CRect price(content.left, content.top, content.left + priceWidth, content.top + GetRowHeight());
        CRect name(price.right + NAME_GAP, price.top, content.right, price.bottom);
        board.AddText(price, LoadString(IDS_PRICE), GetColor(Color::RSTitle), GetTextFont(), DT_RIGHT);
        board.AddText(name, LoadString(IDS_SUPPORT_AND_RESISTANCE), GetColor(Color::RSTitle), GetTextFont());

        const int count = static_cast<int>(levels.size());
        // One row goes to the heading: a height of 80 with rows of 16 leaves 80 / 16 - 1 = 4. The
        // minimum of 1 keeps a row in a very low window.
        const int rowsInView = std::max(content.Height() / GetRowHeight() - 1, 1);
        // If no level is current, this is the end of the list, and the index passed on equals
        // `count`.
        const auto current = std::ranges::find(levels, true, &PriceLevel::isCurrent);
        const int top = PlaceRows(count, rowsInView, static_cast<int>(current - levels.begin()));
        // Both rectangles start on the heading, so they move down before each row is drawn. The
        // top row in view shows its price even if the row scrolled out above it has the same one.
        for (int row = top; row < std::min(top + rowsInView, count); ++row) {
            price.OffsetRect(0, GetRowHeight());
            name.OffsetRect(0, GetRowHeight());
            // A price with several names is shown only once.
            if (row == top || levels[row].price != levels[row - 1].price)
                board.AddFigure(price, MakeLevelCell(symbol, levels[row].price), GetDigitFont());
            board.AddText(name, levels[row].name, GetColor(Color::PriceNormal), GetTextFont());
        }
    }

    // Starts from the ordinary price cell, then replaces its text so that an index has no
    // decimals. The current price gets a colour of its own and loses its background, whatever the
    // price bounds gave it.
    QuoteCell MakeLevelCell(const CStockKey& symbol, int price) const
    {
        QuoteCell cell = MakePriceCell(symbol, price, GetPriceBounds(symbol), GetColors());
        cell.text = FormatLevel(symbol, price);
        if (price == symbol.GetQuote().LastOrReference()) {
            cell.color = GetColor(Color::RSCurrentPrice);
            cell.ground.reset();
        }
        return cell;
    }
};

const TickView<CTickRSInfoWnd> view{TickKind::SupportAndResistance};

}  // namespace
