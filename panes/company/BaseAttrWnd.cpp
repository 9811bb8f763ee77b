/*
 * Draws a one-line strip with a symbol's name and quote figures, and reacts to the mouse over the
 * name alone: a click puts the symbol in the main frame's symbol box, a right click opens its
 * menu. Painting and mouse handling agree on the name's place through GetSymbolCellRect. While the
 * owner's symbol is null, the strip stays blank. Apart from the strip, ShowBaseAttrHtml fills an
 * HTML view with a symbol's overview or a notice.
 */
#include "panes/company/BaseAttrWnd.h"

#include "app/MainFrameInterface.h"
#include "app/commands/PaneCommands.h"
#include "app/symbols/SymbolText.h"
#include "modules/quotes/History.h"
#include "modules/records/StockKey.h"
#include "pages/config/MenuConfig.h"
#include "panes/tick/TickKinds.h"
#include "platform/drawing/Scoped.h"
#include "platform/resources/Resources.h"
#include "platform/windows/WindowDC.h"
#include "ui/grid/FieldColors.h"
#include "ui/numbers/FieldTexts.h"
#include "ui/style/ColorSet.h"
#include "web/HtmlViewWnd.h"

namespace {

constexpr UINT IDS_LOADING = 40000;       // 資料讀取中..
constexpr UINT IDS_ADD_TO_LIST = 40031;   // 加入自選商品組合...
constexpr UINT IDS_CAPTION_BASE = 42061;  // 成交, and the four others
constexpr UINT IDS_NO_BASE_ATTR = 42068;  // 本商品不支援基本分析頁面！
constexpr int padding = 3, gap = 10;

// The order must follow the string resources: OnPaint counts up from IDS_CAPTION_BASE, so Last
// takes 42061 and TotalVolume 42065.
constexpr int captionedFields[] = {Field::Last, Field::Change, Field::ChangePercent, Field::Volume, Field::TotalVolume};

}  // namespace

const MessageMap CBaseAttrWnd::s_messages{&CWnd::s_messages,
                                          {
                                              {WM_PAINT, &CBaseAttrWnd::OnPaint},
                                              {WM_MOUSEMOVE, &CBaseAttrWnd::OnMouseMove},
                                              {WM_MOUSELEAVE, &CBaseAttrWnd::OnMouseLeave},
                                              {WM_LBUTTONDOWN, &CBaseAttrWnd::OnLButtonDown},
                                              {WM_CONTEXTMENU, &CBaseAttrWnd::OnContextMenu},
                                          }};

int CBaseAttrWnd::GetHeight(const CFontSize& font)
{
    return font.GetFont(FontKind::Text).GetHeight() + 2 * padding;
}

void CBaseAttrWnd::OnPaint()
{
    CPaintDC dc(this);
    const CColorSet& colors = *GetFrameColorSet(this);
    dc.FillSolidRect(GetClientRect(), colors.GetColor(Color::BG));
    if (!m_symbol)
        return;

    const CFontRef& font = m_font.GetFont(FontKind::Text);
    const ScopedFont selected(dc, font.GetFont());
    dc.SetBkMode(TRANSPARENT);
    int left = padding;
    // Each call draws at `left` and then moves it past the text and the gap. A ground reaches 3
    // pixels beyond the text on both sides, so two grounds in a row still leave 10 - 6 = 4 pixels
    // between them.
    const auto draw = [&](cstr text, COLORREF ink, std::optional<COLORREF> ground = {}) {
        CRect cell(left, 0, left + font.CalcTextSize(text).cx, GetClientRect().bottom);
        if (ground)
            dc.FillSolidRect(cell.Deflated(-padding, 1), *ground);
        dc.SetTextColor(ink);
        dc.DrawText(text, &cell, DT_SINGLELINE | DT_VCENTER | DT_NOPREFIX);
        left = cell.right + gap;
    };

    const COLORREF plain = colors.GetColor(Color::Text), name = GetSymbolNameColor(m_symbol->GetID(), &colors);
    draw(GetSymbolDisplayText(m_symbol->GetID(), ShownId::Yes), name);
    // Comes before the test for hidden figures, so that a strip with the name alone is underlined
    // too.
    if (const CRect cell = GetSymbolCellRect(); m_isHover)
        dc.FillSolidRect({cell.left, cell.bottom - padding, cell.right, cell.bottom - padding + 1}, name);
    if (m_figures == Figures::Hidden)
        return;
    draw(m_symbol->GetFieldText(Field::Time), plain);
    for (UINT caption = IDS_CAPTION_BASE; const int field : captionedFields) {
        const int value = m_symbol->GetField(field);
        draw(LoadString(caption++), plain);
        if (field == Field::Volume || field == Field::TotalVolume)
            draw(m_symbol->GetFieldText(field) + GetVolumeUnitText(*m_symbol), plain);
        else
            draw(m_symbol->GetFieldText(field),
                 GetQuoteFieldColor(colors, m_symbol.get(), field, value, UserFieldColors::Ignore),
                 GetLimitGround(colors, *m_symbol, field, value));
    }
}

void CBaseAttrWnd::OnMouseMove(UINT, CPoint point)
{
    // Windows drops the request for WM_MOUSELEAVE once it has sent that message, so each move asks
    // again; otherwise the underline would stay after a later exit.
    TrackMouseEvent();
    SetHover(GetSymbolCellRect().PtInRect(point));
}

void CBaseAttrWnd::OnLButtonDown(UINT, CPoint point)
{
    // Without a symbol the cell is empty and contains no point, so m_symbol is not read while it
    // is null.
    if (IMainFrame* frame = GetMainFrame(this); frame && GetSymbolCellRect().PtInRect(point))
        frame->SetSymbolBoxText(m_symbol->GetID(), TRUE, TRUE, -1);
}

void CBaseAttrWnd::OnContextMenu(CWnd*, CPoint screenPoint)
{
    // The message gives screen coordinates, so the cell is converted before the test. The menu
    // then opens at the cell's lower left corner.
    CRect cell = GetSymbolCellRect();
    ClientToScreen(&cell);
    if (cell.PtInRect(screenPoint))
        TrackSymbolMenu(*this, CString(m_symbol->GetID()), {cell.left, cell.bottom}, PaneCommand::AddToList,
                        LoadString(IDS_ADD_TO_LIST));
}

CRect CBaseAttrWnd::GetSymbolCellRect() const
{
    if (!m_symbol)
        return {};
    // Must use the same font, text and left edge as the first draw in OnPaint, or the underline
    // and the clicks would miss the name.
    const int width =
        m_font.GetFont(FontKind::Text).CalcTextSize(GetSymbolDisplayText(m_symbol->GetID(), ShownId::Yes)).cx;
    return {padding, 0, padding + width, GetClientRect().bottom};
}

void CBaseAttrWnd::SetHover(bool isOver)
{
    if (std::exchange(m_isHover, isOver) != isOver)
        Invalidate();
}

void ShowBaseAttrHtml(CHtmlViewWnd& view, CStockKey* symbol)
{
    if (!symbol)
        return view.ShowHtml("");
    if (std::ranges::count(GetMenuConfig().GetTickModeList(symbol->GetSymbolType(), symbol->GetSubType()),
                           QUICK_WATCH_KIND)
        == 0)
        return view.ShowNotice(IDS_NO_BASE_ATTR);
    // The loading notice needs both: the update returns false and the service lacks the block.
    // Callers run this function again on DBDataChange to replace the notice.
    if (!symbol->UpdateDBData(DBBlock::Overview) && NyDLacksDBData(symbol->GetBaseAttr().handle, DBBlock::Overview))
        return view.ShowNotice(IDS_LOADING);
    view.ShowHtml(symbol->GetDBBlockData(DBBlock::Overview));
}
