// The smaller views of the Hong Kong page: tick views with other columns, and texts.
#include "modules/records/StockKey.h"
#include "panes/hongkong/HKViews.h"
#include "panes/tick/board/Tables.h"
#include "panes/tick/orders/TickHKBrokerData.h"
#include "panes/tick/quote/BookLayout.h"
#include "panes/tick/quote/TickQuoteWnd.h"
#include "panes/tick/trades/DayTradeRows.h"
#include "panes/tick/trades/TickTSWnd.h"
#include "platform/controls/ControlLook.h"
#include "platform/resources/Resources.h"
#include "ui/style/ColorSet.h"

namespace {

constexpr UINT IDS_TREND = 42150;      // 走勢
constexpr UINT IDS_RATINGS = 42152;    // 評等：
constexpr UINT IDS_BID_PRICE = 42153;  // 買入價
constexpr UINT IDS_ASK_PRICE = 42154;  // 賣出價

class CTickSymbolInfoWnd : public CTickBoardWnd {
    static constexpr std::size_t LINES_OF_PAGE = 2;

    void OnSymbolChanged() override
    {
        if (GetStockKey())
            GetStockKey()->AddFixPage();
        Recompose();
    }

    // Lists the texts below each other. Those that don't fit go into a second column.
    void Compose(CBoard& board, const CStockKey& symbol) override
    {
        std::vector<CString> lines;
        for (const FixPage& page : symbol.GetFixPages())
            std::ranges::copy(std::span(page.lines).first(std::min(page.lines.size(), LINES_OF_PAGE)),
                              std::back_inserter(lines));
        const CRect area = GetClientRect().Deflated(SIDE_MARGIN, 1);
        const int rows = std::max(area.Height() / GetRowHeight(), 1);
        const int width = std::ssize(lines) > rows ? area.Width() / 2 : area.Width();
        for (int index = 0; index < std::ssize(lines); ++index) {
            const CPoint place = area.TopLeft() + CSize(index / rows * width, index % rows * GetRowHeight());
            board.AddText({place, CSize(width, GetRowHeight())}, lines[index], GetColor(Color::Text), GetTextFont());
        }
    }
};

// The trade list of the Hong Kong page: four columns, and times without seconds.
class CHKTradeRows : public CDayTradeRows {
public:
    using CDayTradeRows::CDayTradeRows;

    std::vector<TradeColumn> MakeColumns() const override
    {
        return MakeTradeColumns({Field::Time, Field::Last, Field::Volume, Field::TotalVolume},
                                SymbolType::ForeignStock);
    }

    QuoteCell MakeCell(int row, int field, const CColorSet& colors) const override
    {
        constexpr std::size_t MINUTE_DIGITS = 5;
        QuoteCell cell = CDayTradeRows::MakeCell(row, field, colors);
        if (field == Field::Time && cell.text.size() > MINUTE_DIGITS)
            cell.text.resize(MINUTE_DIGITS);
        return cell;
    }
};

class CTickTSHKModuleWnd : public CTickTSWnd {
    std::unique_ptr<CTradeRows> MakeRows(CStockKey& symbol) override { return std::make_unique<CHKTradeRows>(symbol); }

    CRect GetListRect() const override
    {
        CRect list = GetContentRect();
        list.top += GetRowHeight();
        return list;
    }

    void Compose(CBoard& board, const CStockKey& symbol) override
    {
        CRect line = GetContentRect();
        line.bottom = GetListRect().top;
        AddWords(board, line, LoadString(IDS_TREND), GetColor(Color::Text), GetTextFont());
        board.AddFigure(line, MakeQuoteCell(symbol.GetID(), &symbol, Field::Trend, GetColors()), GetDigitFont());
        CTickTSWnd::Compose(board, symbol);
    }
};

class CTickQuoteHKModuleWnd : public CTickQuoteWnd {
    PanelLayout MakeLayout(const CStockKey&) const override { return {.upper = {}, .hasInOutBar = true}; }
};

class CTickBidAskWnd : public CTickScrollWnd {
    // a view that is narrower than this many digits leaves out the number of orders at each price
    static constexpr int DIGITS_WITH_COUNTS = 32;

    void OnSymbolChanged() override
    {
        CTickHKBrokerData::FollowQueue(GetStockKey());
        m_firstLevel = 0;
        Recompose();
    }

    void Compose(CBoard& board, const CStockKey& symbol) override
    {
        CRect row = GetClientRect().Deflated(SIDE_MARGIN, 1);
        const int levelsInView = std::clamp(row.Height() / GetRowHeight() - 1, 1, BOOK_LEVELS);
        m_firstLevel = SetScrollState(BOOK_LEVELS, levelsInView, m_firstLevel);
        m_needsScrollBar = levelsInView < BOOK_LEVELS;
        if (m_needsScrollBar)
            row.right = GetContentRect().right;
        row.bottom = row.top + GetRowHeight();
        Book book = ReadBookFrom(symbol, m_firstLevel);
        if (row.Width() < DIGITS_WITH_COUNTS * GetDigitFont().GetDigitWidth())
            book.sides[Book::Bids].orderCounts = book.sides[Book::Asks].orderCounts = {};
        CBookLayout layout(board, symbol, std::move(book), {GetColors(), GetTextFont(), GetDigitFont()});
        layout.SetHeads(IDS_BID_PRICE, IDS_ASK_PRICE);
        layout.AddSideBySide(row, levelsInView);
    }

    void OnContentShown(bool shown) override { CTickScrollWnd::OnContentShown(shown && m_needsScrollBar); }
    void CreateButtons() override {}
    void ScrollTo(int position) override { m_firstLevel = position; }

    static Book ReadBookFrom(const CStockKey& symbol, int firstLevel)
    {
        CTickHKBrokerData queue;
        const bool hasQueue = queue.Load(symbol);
        Book book = ReadBook(symbol);
        for (int side = 0; side < std::ssize(book.sides); ++side) {
            auto& [levels, oddParts, total, orderCounts, fields] = book.sides[side];
            std::shift_left(levels.begin(), levels.end(), firstLevel);
            fields.price += fields.price ? firstLevel : 0;
            fields.volume += fields.volume ? firstLevel : 0;
            for (int level = firstLevel; hasQueue && level < BOOK_LEVELS; ++level)
                orderCounts.push_back(queue.GetOrderCount(level, side));
        }
        return book;
    }

    int m_firstLevel = 0;
    bool m_needsScrollBar = false;
};

// The latest credit rating. If several agencies rated the stock on that day, the view shows them in turn.
class CTickCreditRateWnd : public CTickBoardWnd {
    static constexpr UINT_PTR ROTATION = 1;
    static constexpr UINT ROTATION_MS = 5000;

    void OnSymbolChanged() override
    {
        if (GetStockKey())
            GetStockKey()->UpdateDBData(DBBlock::Ratings);
        m_turn = 0;
        SetTimer(ROTATION, ROTATION_MS);
        Recompose();
    }

    // Leaves out the last of a rating's texts if there are more than two: it is a code for programs.
    void Compose(CBoard& board, const CStockKey& symbol) override
    {
        CRect line = GetClientRect().Deflated(SIDE_MARGIN, 1);
        AddWords(board, line, LoadString(IDS_RATINGS), GetColor(Color::QuoteTitle), GetTextFont());
        std::vector<const DBItem*> latest;
        for (const DBItem& item : symbol.GetDBItems(DBBlock::Ratings)) {
            if (item.date == symbol.GetDBDataDate(DBBlock::Ratings))
                latest.push_back(&item);
        }
        if (latest.empty())
            return AddWords(board, line, NO_VALUE_TEXT, GetColor(Color::Text), GetTextFont());
        const DBItem& item = *latest[m_turn % latest.size()];
        AddWords(board, line, symbol.FormatField(Field::TickDate, item.date), GetColor(Color::Text), GetDigitFont());
        for (std::size_t index = 0; index < item.texts.size() - (item.texts.size() > 2); ++index)
            AddWords(board, line, item.texts[index], GetColor(Color::Text), GetTextFont());
    }

    const MessageMap& Messages() const override { return s_messages; }
    static const MessageMap s_messages;

    void OnTimer(UINT_PTR)
    {
        ++m_turn;
        Recompose();
    }

    std::size_t m_turn = 0;
};

const MessageMap CTickCreditRateWnd::s_messages{&CTickBoardWnd::s_messages, {{WM_TIMER, &CTickCreditRateWnd::OnTimer}}};

}  // namespace

std::unique_ptr<CTickChildWnd> MakeHKSymbolInfo()
{
    return std::make_unique<CTickSymbolInfoWnd>();
}

std::unique_ptr<CTickChildWnd> MakeHKTrades()
{
    return std::make_unique<CTickTSHKModuleWnd>();
}

std::unique_ptr<CTickChildWnd> MakeHKInOutPanel()
{
    return std::make_unique<CTickQuoteHKModuleWnd>();
}

std::unique_ptr<CTickChildWnd> MakeHKBidAsk()
{
    return std::make_unique<CTickBidAskWnd>();
}

std::unique_ptr<CTickChildWnd> MakeHKRatings()
{
    return std::make_unique<CTickCreditRateWnd>();
}
