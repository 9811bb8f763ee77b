#include "ui/report/ButtonCells.h"

#include "ui/report/VeltReportCtrl.h"

namespace {

const CFont& GetButtonFont()
{
    return GetThemeFont(ThemeFont::PageTab);
}

}  // namespace

int CVeltRecItemButton::GetIdealWidth(const XTP_REPORTRECORDITEM_METRICS&) const
{
    int widest = 0;
    for (const CArgs& action : m_actions)
        widest = std::max(widest, GetButtonFont().GetTextWidth(action.text));
    return GetCount() * (widest + 2 * Measure::cellPadding);
}

void CVeltRecItemButton::DrawContent(XTP_REPORTRECORDITEM_DRAWARGS& cell, XTP_REPORTRECORDITEM_METRICS&)
{
    CDC& dc = *cell.pDC;
    dc.SetFont(GetButtonFont());
    for (int index = 0; index < GetCount(); ++index) {
        const CRect face = GetButtonRect(cell.rcItem, index);
        dc.SetTextColor(DrawButtonFace(dc, face, {.enabled = IsEnabled() && m_actions[index].enabled}));
        dc.DrawText(m_actions[index].text, face, DT_CELL | DT_CENTER);
    }
}

// As with any button, the press must have been on it too.
void CVeltRecItemButton::OnEnabledClick(const XTP_REPORTRECORDITEM_CLICKARGS& cell)
{
    const auto* report = dynamic_cast<const CVeltReportCtrl*>(cell.pControl);
    for (int index = 0; report && index < GetCount(); ++index) {
        const CRect face = GetButtonRect(cell.rcItem, index);
        if (m_actions[index].enabled && face.PtInRect(cell.ptClient) && face.PtInRect(report->GetPressPoint()))
            return report->NotifyOfButton(m_actions[index].command, cell);
    }
}
