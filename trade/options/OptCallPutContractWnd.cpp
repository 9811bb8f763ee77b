/*
 * Paints a table of computed option figures for a call, a put or both. SetContracts subscribes to
 * the options and their underlyings in a quote pool, and quote events that concern the pool cause
 * a repaint. No figure is stored: each paint computes all of them from the pool's current records.
 */
#include "trade/options/OptCallPutContractWnd.h"

#include "app/MainFrameInterface.h"
#include "platform/resources/Resources.h"
#include "platform/windows/WindowDC.h"
#include "trade/options/DataTable.h"
#include "trade/options/OptionCells.h"
#include "ui/style/ColorSet.h"

namespace {

// stands for a row with the last price minus the theoretical price, which is no quote field
constexpr int ABOVE_THEORETICAL = 0;

// Labels, values and the needed height all follow this array, so a new row needs only an entry
// here.
constexpr struct {
    UINT labelId;
    int field;
    int decimals = 2;
} ROWS[] = {
    {39267, Field::Delta},
    {39268, Field::Gamma, 4},
    {39269, Field::Theta},
    {39270, Field::Vega},
    {39274, Field::Rho},
    {39272, Field::ImpliedVolatility},  // 隱含波動率%
    {39273, Field::TheoreticalPrice},   // 理論價
    {39280, ABOVE_THEORETICAL},         // 理論價差
    {43344, Field::IntrinsicValue},     // 內含值
    {39278, Field::TimeValue},          // 時間價值
};

// Computes one figure, or nothing if it is unknown. Example: a last price of 120 and a theoretical
// price of 112.5 give 7.5 for ABOVE_THEORETICAL.
Points GetRowValue(const CStockKey* option, int field, const CStockKey* underlying)
{
    if (field != ABOVE_THEORETICAL)
        return GetOptionValue(option, field, underlying);
    const Points theoretical = GetOptionValue(option, Field::TheoreticalPrice, underlying);
    // The option may be null, so it is used only after a theoretical price has come back. Without
    // a trade there is no last price to compare.
    if (!theoretical || !option->GetQuote().HasTraded())
        return std::nullopt;
    return option->PriceToDouble(option->GetQuote().last) - *theoretical;
}

}  // namespace

const MessageMap COptCallPutContractWnd::s_messages{&CWnd::s_messages,
                                                    {
                                                        {WM_PAINT, &COptCallPutContractWnd::OnPaint},
                                                        {WM_SIZE, &COptCallPutContractWnd::OnLookChanged},
                                                        {WM_COLOR_SET_CHANGED, &COptCallPutContractWnd::OnLookChanged},
                                                    }};

void COptCallPutContractWnd::SetLayout(OptionDisplay display, const CFontSize& font)
{
    m_display = display;
    m_font = font;
    Invalidate();
}

int COptCallPutContractWnd::GetNeededHeight() const
{
    const int row = CDataTable::MeasureRow({&m_font.GetFont(FontKind::Text), &m_font.GetFont(FontKind::BoldDigits)});
    // CDataTable::Draw leaves out a row that touches the bottom edge, hence the extra pixel: ten
    // rows of 20 need 201.
    return static_cast<int>(std::size(ROWS)) * row + 1;
}

void COptCallPutContractWnd::SetContracts(cstr call, cstr put)
{
    m_call = call;
    m_put = put;
    // The underlyings are followed too, because the figures are computed from their records;
    // ReloadSymbols uses the same list again.
    m_followed = Join({call, put, CStaticKey(call).GetSpotID(), CStaticKey(put).GetSpotID()}, ",");
    m_pool.UpdateQuoteListWithData(m_list, m_followed);
    Invalidate();
}

void COptCallPutContractWnd::ReloadSymbols()
{
    m_pool.UpdateStocksData(m_followed);
    Invalidate();
}

void COptCallPutContractWnd::OnQuoteEvent(int event, const NyDNotify* notice)
{
    // Events that touch none of the pool's records cause no repaint.
    if (m_pool.DoNyDSDataNotify(event, notice) > 0)
        Invalidate();
}

void COptCallPutContractWnd::OnPaint()
{
    CPaintDC dc(this);
    const CColorSet& colors = *GetFrameColorSet(this);
    dc.FillSolidRect(GetClientRect(), colors.GetColor(Color::BG));
    dc.SetBkMode(TRANSPARENT);

    // The columns keep pointers to these fonts, which belong to m_font and so outlive the
    // temporary tables below.
    CDataTable::Column labels{&m_font.GetFont(FontKind::Text), {}, colors.GetColor(Color::QuoteTitle)};
    for (const auto& row : ROWS)
        labels.texts.push_back(LoadString(row.labelId));
    const auto valuesOf = [&](cstr symbol) {
        return CDataTable::Column{&m_font.GetFont(FontKind::BoldDigits), GetValueTexts(symbol),
                                  colors.GetColor(Color::Text)};
    };
    // The last argument is the position of the label column: 1 between calls and puts, 0 in front
    // of a single side.
    if (m_display == OptionDisplay::Both)
        COptDataTable({valuesOf(m_call), labels, valuesOf(m_put)}, 1).Draw(dc, GetClientRect());
    else
        COptDataTable({labels, valuesOf(m_display == OptionDisplay::Calls ? m_call : m_put)}, 0)
            .Draw(dc, GetClientRect());
}

std::vector<CString> COptCallPutContractWnd::GetValueTexts(cstr symbol) const
{
    const CStockKey* option = m_pool.GetPoolStockKey(symbol);
    // Without an option there is no underlying to look up. Null is passed on, and the row still
    // gets a text, so that values stay level with their labels.
    const CStockKey* underlying = option ? m_pool.GetPoolStockKey(option->GetSpotID()) : nullptr;
    std::vector<CString> texts;
    for (const auto& row : ROWS)
        texts.push_back(FormatPoints(GetRowValue(option, row.field, underlying), row.decimals));
    return texts;
}
