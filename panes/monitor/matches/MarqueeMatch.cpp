/*
 * Turns incoming trades into the items of a scrolling ticker. AddMatches and Clear change the
 * rotation in m_buffer, and NextItem takes the next record from it and wraps it in an item that
 * composes its own coloured pieces. When the rotation has nothing to give, a notice item takes its
 * place. The way back from the screen to a symbol leads through the item under the mouse, not
 * through the rotation.
 */
#include "panes/monitor/matches/MarqueeMatch.h"

#include "app/FrameMgrInterface.h"
#include "app/symbols/SymbolText.h"
#include "modules/records/StockAttr.h"
#include "panekit/framework/PaneWnd.h"
#include "panes/monitor/matches/MatchCell.h"
#include "platform/resources/Resources.h"
#include "services/Session.h"
#include "ui/style/ColorSet.h"

namespace {

constexpr UINT IDS_NO_TRADES = 47247;      // 尚無成交資料
constexpr UINT IDS_NOT_CONNECTED = 47248;  // 尚未連線
constexpr int ITEM_GAP = 50, PIECE_GAP = 8;

class CMarqueeMatchItem : public CMarqueeItem {
public:
    explicit CMarqueeMatchItem(MatchRecord match)
        : m_match(std::move(match))
    {
    }

    cstr GetSymbol() const { return m_match.attr->id; }

private:
    std::vector<Piece> Compose(const CColorSet& colors) const override
    {
        // The wide gap stands before the name and so separates this trade from the one before it;
        // the figures follow at the small gap.
        std::vector<Piece> pieces{
            {.text = m_match.attr->name, .color = colors.GetColor(Color::Text), .gapBefore = ITEM_GAP, .isHot = true}};
        for (const int field : {Field::Time, Field::Last, Field::Change}) {
            const QuoteCell cell = MakeMatchCell(m_match, field, colors, {});
            const bool isUp = cell.mark == QuoteCell::Mark::Up, isDown = cell.mark == QuoteCell::Mark::Down;
            // MakeMatchCell keeps the mark apart from cell.text, so here it becomes a character in
            // front of the text.
            pieces.push_back({.text = (isUp ? "▲" : (isDown ? "▼" : "")) + cell.text,
                              .color = cell.color,
                              .gapBefore = PIECE_GAP,
                              .font = FontKind::Digits,
                              .ground = cell.ground});
        }
        return pieces;
    }

    bool IsLink() const override { return true; }

    CString GetToolTipText() const override
    {
        return m_match.attr->name + " " + CStockAttr(m_match.attr).GetPriceString(m_match.trade.price);
    }

    void OnClick(CWnd& ticker, bool isDouble) override
    {
        // Outside a pane there is no page to switch, and the click does nothing.
        if (auto* pane = ticker.FindAncestor<CPaneWnd>())
            pane->SetPageSymbol(GetSymbol(), isDouble, TRUE);
    }

    // The item owns its record, so it can go on showing this trade after AddMatches has replaced
    // it in the rotation.
    const MatchRecord m_match;
};

// The text in the ticker while there are no trades: nothing was traded yet, or there is no connection.
class CNoMatchItem : public CMarqueeItem {
    std::vector<Piece> Compose(const CColorSet& colors) const override
    {
        const CString text =
            IsLoggedIn() ? GetFrameMgr()->GetServerTime().Format("%Y/%m/%d %H:%M:%S ") + LoadString(IDS_NO_TRADES)
                         : LoadString(IDS_NOT_CONNECTED);
        return {{text, colors.GetColor(Color::Text), ITEM_GAP}};
    }
};

}  // namespace

void CMarqueeMatch::AddMatches(const std::vector<MatchRecord>& matches)
{
    // This must be tested before the loop, which fills the buffer. An empty `matches` leaves the
    // notice in place.
    if (!matches.empty() && m_buffer.GetLatest().empty())
        Reset();  // removes the notice that there are no trades
    for (const MatchRecord& match : matches) {
        // Keeps one trade for each symbol, also within one batch: A, B, A leaves B and the second
        // A.
        m_buffer.RemoveIf([&](const MatchRecord& old) { return old.attr->handle == match.attr->handle; });
        m_buffer.Add(match);
    }
}

void CMarqueeMatch::Clear()
{
    // The buffer is emptied first, so that items requested from then on are notices.
    m_buffer = {};
    Reset();
}

CString CMarqueeMatch::GetSymbolAt(CPoint screenPoint) const
{
    ScreenToClient(&screenPoint);
    // The cast gives null for the notice as well as for a place without an item; both yield an
    // empty symbol.
    const auto item = std::dynamic_pointer_cast<CMarqueeMatchItem>(GetItemAt(screenPoint));
    return item ? item->GetSymbol() : CString();
}

std::vector<CString> CMarqueeMatch::GetSymbolList() const
{
    std::vector<CString> symbols;
    for (const MatchRecord& match : m_buffer.GetLatest())
        symbols.push_back(match.attr->id);
    return symbols;
}

std::unique_ptr<CMarqueeItem> CMarqueeMatch::NextItem()
{
    if (std::optional<MatchRecord> match = m_buffer.Next())
        return std::make_unique<CMarqueeMatchItem>(std::move(*match));
    return std::make_unique<CNoMatchItem>();
}
