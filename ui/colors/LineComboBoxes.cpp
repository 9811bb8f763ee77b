/*
 * Fills a combo box with five numbered entries when its window is attached, and draws each entry
 * as a line with the pen that the derived class supplies for its index.
 */
#include "ui/colors/LineComboBoxes.h"

#include "platform/drawing/Scoped.h"
#include "platform/drawing/Theme.h"

void CLineSampleComboBox::DrawChoice(CDC& dc, int index, const CRect& rect, UINT)
{
    constexpr int margin = 10;
    // A negative index stands for no entry, so no pen is requested.
    if (index < 0)
        return;
    const ScopedPen pen(dc, GetSamplePen(index, IsWindowEnabled() ? GetTheme().ink : GetTheme().faint));
    const int y = rect.CenterPoint().y;
    dc.DrawLine({rect.left + margin, y}, {rect.right - margin, y});
}

void CLineSampleComboBox::PreSubclassWindow()
{
    constexpr int sampleCount = 5;
    CComboBox::PreSubclassWindow();
    ResetContent();
    for (int number = 1; number <= sampleCount; ++number)
        AddString(std::to_string(number));
}
