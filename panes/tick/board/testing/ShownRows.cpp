/*
 * Rebuilds rows from the texts a view has painted, so that tests can look up the value beside a
 * label. Texts are sorted by height, grouped into rows and then sorted from left to right.
 */
#include "panes/tick/board/testing/ShownRows.h"

std::vector<ShownRow> GetShownRows(CWnd& view)
{
    std::vector<PaintedText> texts = GetPaintedTexts(view);
    std::ranges::stable_sort(texts, {}, [](const PaintedText& text) { return text.rect.top; });
    std::vector<ShownRow> rows;
    for (const PaintedText& text : texts) {
        // A text starts a new row once its top reaches the middle of the row's first text. If that
        // spans 10 to 30, a top of 14 still joins it and a top of 20 doesn't.
        if (rows.empty() || text.rect.top >= rows.back().front().rect.CenterPoint().y)
            rows.emplace_back();
        rows.back().push_back(text);
    }
    for (ShownRow& row : rows)
        std::ranges::sort(row, {}, [](const PaintedText& text) { return text.rect.left; });
    return rows;
}

CString Join(const ShownRow& row)
{
    CString joined;
    for (const PaintedText& text : row)
        joined += (joined.empty() ? "" : " ") + text.text;
    return joined;
}

PaintedText GetValueOf(CWnd& view, cstr label)
{
    for (const ShownRow& row : GetShownRows(view)) {
        // A label at the end of its row has no value, so the search goes on in the rows below.
        if (const auto found = std::ranges::find(row, label, &PaintedText::text); row.end() - found > 1)
            return found[1];
    }
    return {};
}

CString TimeText(int seconds)
{
    return Format("%02d:%02d:%02d", seconds / 3600, seconds / 60 % 60, seconds % 60);
}

void RunToTheClose(CTestMarket& market, CWnd& pane)
{
    for (int step = 0; step < 58; ++step) {
        market.Do("step 300");
        // Paints pending changes at once, so the pane goes through each step and not just the
        // final state.
        pane.UpdateWindow();
    }
}
