#include "news/reports/MarqMatchReport.h"

#include "news/reports/MatchReportRowList.h"
#include "platform/resources/Resources.h"
#include "ui/style/ColorSet.h"

namespace {

using Row = CMatchReportShowItem;

constexpr UINT IDS_NO_REPORTS = 47461;  // 尚無警示回報資料
constexpr int ITEM_GAP = 50, PIECE_GAP = 5;

// CMarqMatchReportItem shows a match report or, without one, a text which says that there are no reports.
class CMarqMatchReportItem : public CMarqueeItem {
public:
    explicit CMarqMatchReportItem(std::optional<Row> row)
        : m_row(std::move(row))
    {
    }

private:
    std::vector<Piece> Compose(const CColorSet& colors) const override
    {
        if (!m_row)
            return {{LoadString(IDS_NO_REPORTS), colors.GetColor(Color::Text), ITEM_GAP}};
        const auto piece = [&](int column, FontKind font) {
            return Piece{m_row->texts[column], m_row->GetTextColor(colors.GetStyle(), column),
                         column == Row::Time ? ITEM_GAP : PIECE_GAP, font, column == Row::Product};
        };
        Piece price = piece(Row::Price, FontKind::Digits), times = price;
        times.text = price.text.empty() ? "" : "*";
        if (m_row->limit != Row::Limit::None) {
            price.ground =
                colors.GetColor(m_row->limit == Row::Limit::Up ? Color::PriceUpLimitBK : Color::PriceDownLimitBK);
            price.color = colors.GetColor(Color::UpLimitText);
        }
        return {piece(Row::Time, FontKind::Digits),
                piece(Row::Account, FontKind::Digits),
                piece(Row::Product, FontKind::Text),
                piece(Row::BuyOrSell, FontKind::Text),
                piece(Row::What, FontKind::Text),
                price,
                times,
                piece(Row::Quantity, FontKind::Digits)};
    }

    CString GetToolTipText() const override { return m_row ? m_row->symbolId : CString(); }

    const std::optional<Row> m_row;
};

}  // namespace

std::unique_ptr<CMarqueeItem> CMarqMatchReport::NextItem()
{
    return std::make_unique<CMarqMatchReportItem>(m_rows.NextTickerItem());
}
