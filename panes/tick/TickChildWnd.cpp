#include "panes/tick/TickChildWnd.h"

#include "modules/records/ExchAuthUtil.h"
#include "modules/records/StockKey.h"
#include "platform/drawing/Scoped.h"
#include "platform/resources/Resources.h"
#include "platform/windows/WindowDC.h"
#include "ui/style/ColorSet.h"

namespace {

constexpr UINT IDS_KIND_NOT_SUPPORTED = 62907;  // 本商品不支援%s頁面
constexpr UINT IDS_NOT_DURING_THE_DAY = 63391;  // 不提供當日資訊
constexpr UINT IDS_ONLY_AFTER_CLOSE = 63392;    // 收盤後提供

// Why the user does not get the symbol's day; 0: he does.
UINT WithheldReason(const CStockKey& symbol)
{
    const int entitlement = symbol.GetField(Field::Entitlement);
    if (CExchAuthUtil::IsEOD(symbol.GetExchID(), entitlement))
        return IDS_NOT_DURING_THE_DAY;
    const bool isTrading = CExchAuthUtil::IsInTradingTime(symbol.GetField(Field::State));
    return isTrading && CExchAuthUtil::IsTWClose(symbol.GetExchID(), entitlement) ? IDS_ONLY_AFTER_CLOSE : 0;
}

}  // namespace

bool RestartsSymbol(int event)
{
    return event == NyDEvent::ExchChange || event == NyDEvent::ExchSymbolChange || event == NyDEvent::Sunrise;
}

const MessageMap CTickChildWnd::s_messages{&CToolPaneBase::s_messages, {{WM_PAINT, &CTickChildWnd::OnPaint}}};

BOOL CTickChildWnd::CreateChild(CWnd* parent, int kind)
{
    return Create("TickChild", {}, WS_CHILD | WS_CLIPCHILDREN, {}, parent, kind);
}

void CTickChildWnd::PreSubclassWindow()
{
    CToolPaneBase::PreSubclassWindow();
    m_host = FindAncestor<ITickHost>();
}

void CTickChildWnd::OnShowContent(bool shown)
{
    if (shown)
        OnSymbolChanged();
}

void CTickChildWnd::OnNyDDataNotify(int /*event*/, const NyDNotify&, bool changed)
{
    if (changed)
        Invalidate();
}

void CTickChildWnd::OnPaint()
{
    CPaintDC dc(this);
    dc.FillSolidRect(GetClientRect(), GetColors().GetColor(Color::BG));
    dc.SetBkMode(TRANSPARENT);
    if (HasContent())
        Draw(dc);
    else if (GetStockKey())
        DrawNotice(dc, GetNotice());
}

bool CTickChildWnd::HasContent() const
{
    return GetStockKey() && GetNotice().empty();
}

CString CTickChildWnd::GetUnsupportedNotice() const
{
    return Format(LoadString(IDS_KIND_NOT_SUPPORTED), GetTickKindCaption(GetKind()));
}

CString CTickChildWnd::GetNotice() const
{
    if (!m_host->IsKindSupported(GetKind()))
        return GetUnsupportedNotice();
    // The quote panel says in its own way what is missing.
    return GetKind() == TickKind::Quote ? CString() : GetWithheldNotice(*GetStockKey());
}

CString CTickChildWnd::GetWithheldNotice(const CStockKey& symbol) const
{
    const UINT reason = WithheldReason(symbol);
    return reason ? CString(GetTickKindCaption(GetKind()) + LoadString(reason)) : CString();
}

void CTickChildWnd::DrawNotice(CDC& dc, cstr text) const
{
    const ScopedFont font(dc, GetModeData().GetFont(FontKind::Text).GetFont());
    const CColorText color(dc, GetColors().GetColor(Color::BATitle));
    dc.DrawText(text, GetClientRect(), DT_CENTER | DT_VCENTER | DT_SINGLELINE | DT_END_ELLIPSIS);
}
