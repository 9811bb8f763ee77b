/*
 * Supplies the ticker with one item at a time: the next signal in the rotation of `m_signals`, or
 * a message when there is none. An item keeps its signal and alert text, and composes its coloured
 * pieces from them when asked. The same item answers for the link, the tooltip and the click,
 * which passes the symbol to the pane around the ticker.
 */
#include "panes/signals/MarqSignal.h"

#include "app/FrameMgrInterface.h"
#include "app/symbols/SymbolText.h"
#include "panekit/framework/PaneWnd.h"
#include "panes/signals/SignalCells.h"
#include "panes/signals/SignalUIDataManager.h"
#include "platform/core/Calendar.h"
#include "platform/resources/Resources.h"
#include "services/Session.h"
#include "ui/style/ColorSet.h"

namespace {

constexpr UINT IDS_NO_SIGNALS = 47246;     // 尚無即時選股資料
constexpr UINT IDS_NOT_CONNECTED = 47248;  // 尚未連線
constexpr int ITEM_GAP = 50, PIECE_GAP = 5;

// A signal in the ticker. Without a signal it shows `message`, which says why there is none.
class CMarqSignalItem : public CMarqueeItem {
public:
    // `signal` may be null; then `message` is the whole item. Otherwise it is the alert text that
    // follows the price.
    CMarqSignalItem(SignalItemPtr signal, CString message)
        : m_signal(std::move(signal))
        , m_message(std::move(message))
    {
    }

    CString GetSymbol() const { return m_signal ? m_signal->symbol : CString(); }

private:
    std::vector<Piece> Compose(const CColorSet& colors) const override
    {
        if (!m_signal)
            return {{m_message, colors.GetColor(Color::Text), ITEM_GAP}};
        // The time is the first piece of a signal, so it takes the wide gap that sets it apart
        // from the item before; the other pieces follow closely.
        const auto piece = [&](int field, FontKind font) {
            const QuoteCell cell = MakeSignalCell(*m_signal, field, colors);
            return Piece{.text = GetTextWithMark(cell),
                         .color = cell.color,
                         .gapBefore = field == Field::Time ? ITEM_GAP : PIECE_GAP,
                         .font = font,
                         .isHot = field == Field::Name,
                         .ground = cell.ground};
        };
        return {piece(Field::Time, FontKind::Digits), piece(Field::Name, FontKind::Text),
                piece(Field::Last, FontKind::Digits), piece(Field::Change, FontKind::Digits),
                Piece{m_message, GetTrendColor(m_signal->alertKey, colors), PIECE_GAP}};
    }
    bool IsLink() const override { return m_signal != nullptr; }
    CString GetToolTipText() const override
    {
        return m_signal ? GetSymbolDisplayText(m_signal->symbol, ShownId::Yes) : CString();
    }
    // The pane is looked up at each click, and without a pane above the ticker the click does
    // nothing.
    void OnClick(CWnd& ticker, bool isDouble) override
    {
        if (auto* pane = ticker.FindAncestor<CPaneWnd>())
            pane->SetPageSymbol(GetSymbol(), isDouble, TRUE);
    }

    const SignalItemPtr m_signal;
    const CString m_message;
};

}  // namespace

CString CMarqSignal::GetSymbolAt(CPoint screenPoint) const
{
    // Converts the method's own copy of the point, because GetItemAt gets client coordinates.
    ScreenToClient(&screenPoint);
    const std::shared_ptr<CMarqueeItem> item = GetItemAt(screenPoint);
    // The cast holds because NextItem creates nothing but CMarqSignalItem; another kind of item
    // would need a check here.
    return item ? static_cast<const CMarqSignalItem&>(*item).GetSymbol() : CString();
}

std::unique_ptr<CMarqueeItem> CMarqSignal::NextItem()
{
    if (SignalItemPtr signal = m_signals.NextRotateItem()) {
        // The text must be fetched before `signal` is moved into the item, as the pointer is null
        // afterwards.
        CString message = m_signals.GetAlertText(signal->alertKey);
        return std::make_unique<CMarqSignalItem>(std::move(signal), std::move(message));
    }
    // The server time goes only before the message for a user who is logged in.
    const CString time = GetFrameMgr()->GetServerTime().Format("%Y/%m/%d %H:%M:%S ");
    return std::make_unique<CMarqSignalItem>(nullptr, IsLoggedIn() ? time + LoadString(IDS_NO_SIGNALS)
                                                                   : LoadString(IDS_NOT_CONNECTED));
}
