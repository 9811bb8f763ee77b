/*
 * Lays out and draws a symbol's name with a status mark before it and an alert mark after it. The
 * constructor copies the symbol's two state fields and fixes the three rectangles; GetTip and Draw
 * just read them. A label must therefore be built again when the symbol's state, the font or the
 * row changes.
 */
#include "panes/effect/SymbolLabel.h"

#include "modules/records/StockKey.h"
#include "platform/controls/ToolTipCtrl.h"
#include "platform/drawing/Scoped.h"
#include "platform/resources/Resources.h"
#include "ui/alerts/AlertMarks.h"
#include "ui/marks/DrawFunc.h"
#include "ui/marks/TradeStatus.h"
#include "ui/style/ColorSet.h"

CSymbolLabel::CSymbolLabel(cstr id, const CStockKey* symbol, cstr name, const CFont& font, const CRect& row)
    : m_id(id)
    , m_name(name)
    , m_font(font)
    , m_state(symbol ? symbol->GetField(Field::State) : 0)
    , m_deferredMatch(symbol ? symbol->GetField(Field::DeferredMatch) : 0)
{
    constexpr int GAP = 2;
    const int height = font.GetHeight(), top = row.Centered({height, height}).top;
    // Without a status the mark has no width and the name moves left: for a font height of 16 the
    // name starts at 18 with a mark and at 2 without, counted from the row's left edge.
    m_statusMark = {CPoint(row.left, top), CSize(GetTradeStatus(m_state, m_deferredMatch) ? height : 0, height)};
    m_nameRect = {CPoint(m_statusMark.right + GAP, top), font.GetTextExtent(name)};
    m_alertMark = CRect(CPoint(m_nameRect.right, top), CSize(height, height)).Deflated(GAP, GAP);
}

bool CSymbolLabel::GetTip(const CWnd& window, CPoint point, TOOLINFO* info) const
{
    // A mark without width contains no point, so the status read below exists whenever this test
    // is passed.
    if (!m_statusMark.PtInRect(point))
        return false;
    *info = {window.GetSafeHwnd(), 1, m_statusMark, LoadString(GetTradeStatus(m_state, m_deferredMatch)->text)};
    return true;
}

void CSymbolLabel::Draw(CWnd& window, CDC& dc, const CColorSet& colors, COLORREF color, bool isUnderlined) const
{
    const ScopedFont font(dc, m_font);
    if (const auto status = GetTradeStatus(m_state, m_deferredMatch))
        CDrawFunc::DrawTextICON(dc, m_statusMark, LoadString(status->mark), colors.GetColor(status->ink),
                                colors.GetColor(status->ground));
    dc.SetTextColor(color);
    dc.TextOut(m_nameRect.left, m_nameRect.top, m_name);
    // The underline is the bottom pixel row of the name's own rectangle, so it needs no extra
    // height.
    if (isUnderlined)
        dc.FillSolidRect(m_nameRect.left, m_nameRect.bottom - 1, m_nameRect.Width(), 1, color);
    DrawAlertMark(window, dc, {m_id, m_alertMark});
}
