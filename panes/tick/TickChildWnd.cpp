#include "panes/tick/TickChildWnd.h"

#include "app/CompanionInterface.h"
#include "app/settings/StepWatch.h"
#include "modules/records/ExchAuthUtil.h"
#include "modules/records/StockKey.h"
#include "platform/drawing/Scoped.h"
#include "platform/resources/Resources.h"
#include "platform/windows/WindowDC.h"
#include "ui/style/ColorSet.h"

namespace {

constexpr UINT IDS_LOADING = 40000;             // 資料讀取中..
constexpr UINT IDS_KIND_NOT_SUPPORTED = 62907;  // 本商品不支援%s頁面
constexpr UINT IDS_NOT_DURING_THE_DAY = 63391;  // 不提供當日資訊
constexpr UINT IDS_ONLY_AFTER_CLOSE = 63392;    // 收盤後提供
constexpr UINT IDS_OPEN_COMPANION = 63396;      // 開啟Kelo美股策士
constexpr UINT ID_COMPANION_LINK = 1139;

// WithheldReason returns the id of the text that tells the user why he may not see the symbol's day; 0: he may see it.
UINT WithheldReason(const CStockKey* symbol)
{
    if (!symbol || !CExchAuthUtil::IsInTradingTime(symbol->GetField(Field::State)))
        return 0;
    const int entitlement = symbol->GetField(Field::Entitlement);
    if (CExchAuthUtil::IsEOD(symbol->GetExchID(), entitlement))
        return IDS_NOT_DURING_THE_DAY;
    return CExchAuthUtil::IsTWClose(symbol->GetExchID(), entitlement) ? IDS_ONLY_AFTER_CLOSE : 0;
}

}  // namespace

bool RestartsSymbol(int event)
{
    return event == NyDEvent::ExchChange || event == NyDEvent::ExchSymbolChange || event == NyDEvent::Sunrise;
}

const MessageMap CTickChildWnd::s_messages{
    &CToolPaneBase::s_messages,
    {{WM_PAINT, &CTickChildWnd::OnPaint}, {CHyperlinkStatic::WM_LINK_CLICKED, &CTickChildWnd::OnCompanionLink}}};

BOOL CTickChildWnd::CreateChild(CWnd* parent, int kind)
{
    return Create("TickChild", {}, WS_CHILD | WS_CLIPCHILDREN, {}, parent, kind);
}

void CTickChildWnd::PreSubclassWindow()
{
    CToolPaneBase::PreSubclassWindow();
    m_host = FindAncestor<ITickHost>();
}

void CTickChildWnd::TakeQuoteEvent(int event, const NyDNotify& notice, bool changed)
{
    const UINT reason = WithheldReason(GetStockKey());
    if (std::exchange(m_withheldReason, reason) != reason)
        OnSymbolChanged();
    OnNyDDataNotify(event, notice, changed);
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
    m_withheldReason = WithheldReason(GetStockKey());
    if (HasContent()) {
        const CString symbol = GetStockKey() ? GetStockKey()->GetID() : CString();
        const CStepWatch watch(symbol, GetKind() == TickKind::Chart ? "TickChart" : "TickChildWnd");
        Draw(dc);
        if (IsWaiting()) {
            const CSize size = GetModeData().GetFont(FontKind::Text).CalcTextSize(LoadString(IDS_LOADING));
            dc.FillSolidRect(CRect(GetClientRect().CenterPoint(), CSize()).Inflated(size.cx / 2 + 4, size.cy / 2 + 2),
                             GetColors().GetColor(Color::BG));
            DrawNotice(dc, LoadString(IDS_LOADING));
        }
        watch.Check(fmt::format("Draw of kind {}", GetKind()), CStepWatch::PAINTING);
    } else if (GetStockKey()) {
        DrawNotice(dc, GetNotice());
    }
    // PostCall is needed, because no window may be created or moved while this one is painted.
    if (const bool offers = OffersCompanion(); offers != (m_companionLink && m_companionLink->IsWindowVisible()))
        PostCall(m_hWnd, [this, offers] { ShowCompanionLink(offers); });
}

bool CTickChildWnd::OffersCompanion() const
{
    return m_withheldReason && !HasContent() && GetCompanion() && GetCompanion()->IsOfferedFor(GetStockKey()->GetID());
}

void CTickChildWnd::ShowCompanionLink(bool show)
{
    if (!m_companionLink && show) {
        m_companionLink = std::make_unique<CHyperlinkStatic>();
        m_companionLink->Create(WS_CHILD, {}, this, ID_COMPANION_LINK);
        m_companionLink->SetLinkText(LoadString(IDS_OPEN_COMPANION));
    }
    if (!m_companionLink)
        return;
    const CFont& font = GetModeData().GetFont(FontKind::Text).GetFont();
    const CSize size(font.GetTextWidth(LoadString(IDS_OPEN_COMPANION)) + 4, font.GetHeight() + 4);
    const CPoint center = GetClientRect().CenterPoint();
    m_companionLink->SetFont(&font);
    m_companionLink->SetColors(GetColors().GetColor(Color::BG), GetColors().GetColor(Color::KeloUSLink));
    m_companionLink->MoveWindow(
        {center.x - size.cx / 2, center.y + size.cy, center.x + size.cx / 2, center.y + 2 * size.cy});
    m_companionLink->ShowWindow(show ? SW_SHOWNA : SW_HIDE);
}

void CTickChildWnd::OnCompanionLink()
{
    if (GetCompanion() && GetStockKey())
        GetCompanion()->ExecTick(GetStockKey()->GetID());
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
    // The quote panel shows its own notice about missing rights.
    return GetKind() == TickKind::Quote ? CString() : GetWithheldNotice(*GetStockKey());
}

CString CTickChildWnd::GetWithheldNotice(const CStockKey& symbol) const
{
    const UINT reason = WithheldReason(&symbol);
    return reason ? CString(GetTickKindCaption(GetKind()) + LoadString(reason)) : CString();
}

void CTickChildWnd::DrawNotice(CDC& dc, cstr text) const
{
    const ScopedFont font(dc, GetModeData().GetFont(FontKind::Text).GetFont());
    const CColorText color(dc, GetColors().GetColor(Color::BATitle));
    dc.DrawText(text, GetClientRect(), DT_CENTER | DT_VCENTER | DT_SINGLELINE | DT_END_ELLIPSIS);
}
