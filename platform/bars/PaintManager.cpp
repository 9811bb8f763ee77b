#include "platform/bars/PaintManager.h"

#include "platform/drawing/DC.h"

namespace {

// Disabled icons are paler than disabled texts: an icon fills more pixels, and would look usable in the same colour.
constexpr int disabledIconPercent = 50;

}  // namespace

void CXTPPaintManager::SetMeasures(int iconSize, int controlHeight)
{
    m_iconSize = iconSize;
    m_controlHeight = controlHeight;
}

COLORREF CXTPPaintManager::GetBarColor() const
{
    return m_backColor.value_or(GetTheme().panel);
}

COLORREF CXTPPaintManager::GetControlEditBackColor() const
{
    return m_backColor.value_or(GetTheme().field);
}

COLORREF CXTPPaintManager::GetTextColor(State state) const
{
    return state.enabled ? m_textColor.value_or(GetTheme().ink) : GetTheme().faint;
}

COLORREF CXTPPaintManager::GetIconColor(State state) const
{
    const Theme& theme = GetTheme();
    if (!state.enabled)
        return MixColors(GetBarColor(), theme.faint, disabledIconPercent);
    return state.pressed || state.checked ? theme.accent
                                          : m_textColor.value_or(state.selected ? theme.ink : theme.label);
}

void CXTPPaintManager::FillCommandBarEntry(CDC* dc, const CRect& bar)
{
    dc->FillSolidRect(bar, GetBarColor());
}

void CXTPPaintManager::DrawRectangle(CDC* dc, const CRect& rect, State state)
{
    const Theme& theme = GetTheme();
    if (state.enabled && (state.pressed || state.checked)) {
        dc->FillSolidRect(rect, theme.select);
        dc->FrameSolidRect(rect, theme.accent);
    } else if (state.enabled && state.selected) {
        dc->FillSolidRect(rect, theme.raised);
    }
}

void CXTPPaintManager::DrawField(CDC* dc, const CRect& rect, State state)
{
    const Theme& theme = GetTheme();
    dc->FillSolidRect(rect, state.enabled ? GetControlEditBackColor() : GetBarColor());
    dc->FrameSolidRect(rect, !state.enabled   ? theme.line
                             : state.pressed  ? theme.accent
                             : state.selected ? theme.label
                                              : theme.line);
}

void CXTPPaintManager::DrawSeparator(CDC* dc, const CRect& gap, bool uprightBar)
{
    const CSize line = uprightBar ? CSize(m_iconSize, 1) : CSize(1, m_iconSize);
    dc->FillSolidRect(gap.Centered(line), GetTheme().line);
}

CXTPPaintManager* XTPPaintManager()
{
    static CXTPPaintManager common;
    return &common;
}
