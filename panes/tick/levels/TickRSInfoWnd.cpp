#include "modules/records/StockKey.h"
#include "panes/tick/board/TickScrollWnd.h"
#include "platform/controls/ControlLook.h"
#include "platform/resources/Resources.h"
#include "ui/style/Colors.h"

namespace {

constexpr UINT IDS_PRICE = 39002;           // 價位
constexpr UINT IDS_CURRENT_PRICE = 39286;   // 現價
constexpr UINT IDS_PREVIOUS_CLOSE = 40008;  // 昨收
constexpr UINT IDS_AUTOMATIC = 43670;       // 自動
constexpr UINT IDB_VIEW_BUTTONS = 57;
constexpr int FOLLOW_PICTURE = 8;
constexpr UINT ID_FOLLOW = 7608;
constexpr int LABEL_GAP = 14;

struct PriceLevel {
    int price;
    CString key;
    CString label;
    bool isCurrent = false;
};

// The levels that the quote service names and the symbol's own price between them, highest first.
std::vector<PriceLevel> ReadPriceLevels(const CStockKey& symbol)
{
    std::vector<PriceLevel> levels;
    for (const DBItem& item : symbol.GetDBItems(DBBlock::SupportAndResistance)) {
        const auto value = item.texts.size() > 1 ? ParseNumber<double>(item.texts[1]) : std::nullopt;
        const int price = value ? symbol.PriceFromDouble(*value) : 0;
        if (price <= 0)
            continue;
        const TextRow* name = CStockKey::GetInfoStringArray(InfoTable::SupportAndResistanceKeys, item.texts[0]);
        levels.push_back({price, item.texts[0], name && name->size() > 1 ? (*name)[1] : item.texts[0]});
    }
    const Quote& quote = symbol.GetQuote();
    if (const int price = quote.LastOrReference(); price > 0)
        levels.push_back({price, {}, LoadString(quote.last > 0 ? IDS_CURRENT_PRICE : IDS_PREVIOUS_CLOSE), true});
    std::ranges::sort(levels, std::greater(),
                      [](const PriceLevel& level) { return std::pair(level.price, level.key); });
    return levels;
}

// Support and resistance. The list keeps the symbol's price in its middle until the user scrolls.
class CTickRSInfoWnd : public CTickScrollWnd {
public:
    void OnSymbolChanged() override
    {
        if (GetStockKey())
            GetStockKey()->UpdateDBData(DBBlock::SupportAndResistance);
        m_followsPrice = true;
        Recompose();
    }

protected:
    void Compose(CBoard& board, const CStockKey& symbol) override
    {
        const std::vector<PriceLevel> levels = ReadPriceLevels(symbol);
        const int count = static_cast<int>(levels.size());
        const int rowsInView = std::max(GetContentRect().Height() / GetRowHeight() - 1, 1);
        if (m_followsPrice) {
            const auto current = std::ranges::find(levels, true, &PriceLevel::isCurrent);
            m_firstRow = std::max(static_cast<int>(current - levels.begin()) - rowsInView / 2, 0);
        }
        m_firstRow = SetScrollState(count, rowsInView, m_firstRow);
        m_needsScrollBar = rowsInView < count;
        CheckButton(ID_FOLLOW, m_followsPrice);

        int priceWidth = GetTextFont().CalcTextSize(LoadString(IDS_PRICE)).cx;
        for (const PriceLevel& level : levels)
            priceWidth = std::max<int>(priceWidth, GetDigitFont().CalcTextSize(symbol.GetPriceString(level.price)).cx);

        CRect line = GetContentRect();
        line.bottom = line.top + GetRowHeight();
        const auto addRow = [&](auto addPrice, cstr label, int color) {
            CRect rest = line;
            addPrice(TakeLeft(rest, priceWidth));
            rest.left += LABEL_GAP;
            board.AddText(rest, label, GetColor(color), GetTextFont());
            line.OffsetRect(0, line.Height());
        };
        addRow(
            [&](const CRect& place) {
                board.AddText(place, LoadString(IDS_PRICE), GetColor(Color::RSTitle), GetTextFont(), DT_RIGHT);
            },
            GetTickKindCaption(TickKind::SupportAndResistance), Color::RSTitle);
        for (int row = m_firstRow; row < std::min(m_firstRow + rowsInView, count); ++row) {
            const PriceLevel& level = levels[row];
            const bool repeatsPrice = row > m_firstRow && levels[row - 1].price == level.price;
            QuoteCell cell = MakePriceCell(symbol, level.price, GetPriceBounds(symbol), GetColors());
            if (level.isCurrent) {
                cell.color = GetColor(Color::RSCurrentPrice);
                cell.ground.reset();
            }
            addRow(
                [&](const CRect& place) { board.AddFigure(place, repeatsPrice ? QuoteCell() : cell, GetDigitFont()); },
                level.label, Color::PriceNormal);
        }
    }

    void OnContentShown(bool shown) override { CTickScrollWnd::OnContentShown(shown && m_needsScrollBar); }
    void CreateButtons() override { AddButton(ID_FOLLOW, IDB_VIEW_BUTTONS, FOLLOW_PICTURE, IDS_AUTOMATIC); }

    void ScrollTo(int position) override
    {
        m_followsPrice = false;
        m_firstRow = position;
    }

    const MessageMap& Messages() const override { return s_messages; }
    static const MessageMap s_messages;

private:
    void OnFollow()
    {
        m_followsPrice = true;
        Recompose();
    }

    bool m_followsPrice = true;
    bool m_needsScrollBar = false;
    int m_firstRow = 0;
};

const MessageMap CTickRSInfoWnd::s_messages{&CTickScrollWnd::s_messages,
                                            {{Command{ID_FOLLOW}, &CTickRSInfoWnd::OnFollow}}};

const TickView<CTickRSInfoWnd> view{TickKind::SupportAndResistance};

}  // namespace
