#include "trade/helpers/KeloLook.h"

#include "app/MainFrameInterface.h"
#include "app/settings/SysParam.h"
#include "platform/resources/StyleColors.h"
#include "ui/grid/FieldColors.h"
#include "ui/style/ColorSet.h"
#include "ui/style/FontMgr.h"

namespace {

constexpr const char* showsAlertHistory = "m_bShowAlertHistDlg";

std::optional<CColorSet> ColorsOf(int style)
{
    auto* host = dynamic_cast<IColorSetHost*>(GetMainFrame());
    if (!host || style < IKeloColorSet::currentStyle || style >= colorStyleCount)
        return std::nullopt;
    CColorSet colors = *host->GetColorSet();
    if (style != IKeloColorSet::currentStyle)
        colors.SetStyleOverride(style);
    return colors;
}

}  // namespace

int IKeloColorSet::GetStyle() const
{
    const auto colors = ColorsOf(currentStyle);
    return colors ? colors->GetStyle() : 0;
}

COLORREF IKeloColorSet::GetColorOfStyle(int index, int style) const
{
    const auto colors = ColorsOf(style);
    return colors ? colors->GetColor(index) : 0;
}

COLORREF IKeloColorSet::GetSymbolTextColorOfStyle(cstr symbol, int style) const
{
    const auto colors = ColorsOf(style);
    return colors && !symbol.empty() ? GetSymbolNameColor(symbol, &*colors) : 0;
}

bool IKeloColorSet::AddSink(IKeloColorSetEvent* sink)
{
    return m_sinks.Add(sink);
}

bool IKeloColorSet::RemoveSink(IKeloColorSetEvent* sink)
{
    return m_sinks.Remove(sink);
}

void IKeloColorSet::NotifyStyleChanged() const
{
    m_sinks.Call(&IKeloColorSetEvent::OnColorSetChanged);
}

LOGFONT IKeloFontMgr::GetFont(int kind, int size, cstr face) const
{
    const FontKind known = kind == Digits       ? FontKind::Digits
                           : kind == BoldDigits ? FontKind::BoldDigits
                                                : FontKind::Text;
    return ::GetFontMgr().GetFont(known, size, face).GetFont().GetLogFont();
}

int IKeloFontMgr::StepFontSize(int size, int steps) const
{
    return CFontMgr2::StepFontSize(size, steps);
}

CString IKeloUitl::GetSettingValue(cstr name) const
{
    return name != showsAlertHistory ? "" : GetSysParam().AlertHistDlgShow ? "TRUE" : "FALSE";
}

bool IKeloUitl::SetSettingValue(cstr name, int value)
{
    if (name == showsAlertHistory)
        GetSysParam().AlertHistDlgShow = value != 0;
    return name == showsAlertHistory;
}
