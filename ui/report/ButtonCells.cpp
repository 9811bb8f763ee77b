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
    cell.pDC->SetFont(GetButtonFont());
    for (int index = 0; index < GetCount(); ++index)
        DrawButton(*cell.pDC, GetButtonRect(cell.rcItem, index), m_actions[index]);
}

void CVeltRecItemButton::DrawButton(CDC& dc, const CRect& face, const CArgs& action) const
{
    dc.SetTextColor(DrawButtonFace(dc, face, {.enabled = IsEnabled() && action.enabled}));
    dc.DrawText(action.text, face, DT_CELL | DT_CENTER);
}

// A click counts only if the mouse was pressed and released on the same button.
void CVeltRecItemButton::OnEnabledClick(const XTP_REPORTRECORDITEM_CLICKARGS& cell)
{
    const auto* report = dynamic_cast<const CVeltReportCtrl*>(cell.pControl);
    for (int index = 0; report && index < GetCount(); ++index) {
        const CRect face = GetButtonRect(cell.rcItem, index);
        if (m_actions[index].enabled && face.PtInRect(cell.ptClient) && face.PtInRect(report->GetPressPoint()))
            return report->NotifyOfButton(m_actions[index].command, cell);
    }
}
