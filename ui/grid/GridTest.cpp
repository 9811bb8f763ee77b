/*
 * Drives a CGrid through its window, with a host as parent that records each notification as four
 * numbers, and compares layouts and notifications with tables of expected values. All expected
 * numbers follow from the columns that the host's constructor adds. The host only records what the
 * grid asks for and changes nothing, so the layout stays the same from one mouse case to the next.
 */
#include "ui/grid/Grid.h"

#include "platform/testing/WindowTesting.h"
#include "platform/windows/SeenPicture.h"
#include "tests/support/Testing.h"

namespace {

class CPlainGrid : public CGrid {
public:
    // A fixed height keeps the row positions independent of fonts.
    int GetTextHeight() const override { return 20; }
    void DrawCell(int, int, const CRect&, CDC*) override {}
    // The key depends on firstItem, so changing that one number makes all rows show something
    // else, as turning a page does.
    CString GetRowKey(int row) const override { return fmt::to_string(firstItem + row); }

    int firstItem = 0;
};

// A grid 300 pixels wide, with a fixed column of 50 pixels and five scrolling ones of 100.
struct GridHost : CTestWindow {
    using Notices = std::vector<std::array<int, 4>>;  // code, row, column and value of each notification

    GridHost()
    {
        // At the start, column 0 covers x 0 to 50, column 1 50 to 150, column 2 150 to 250, and
        // column 3 is cut off at 300.
        grid.Create(this, {0, 0, 300, 200}, 1);
        grid.SetFixedColumnCount(1);
        for (const int width : {50, 100, 100, 100, 100, 100})
            grid.AddColumn("", width);
        grid.UpdateLayout();
    }

    BOOL OnNotify(WPARAM, LPARAM record, LRESULT*) override
    {
        const auto& notice = *FromParam<const GridNotify>(record);
        notices.push_back({notice.hdr.code, notice.row, notice.column, notice.value});
        return TRUE;
    }

    LRESULT WindowProc(UINT message, WPARAM wParam, LPARAM lParam) override
    {
        menus += message == WM_CONTEXTMENU;
        return CTestWindow::WindowProc(message, wParam, lParam);
    }

    std::vector<int> ShownWidths() const
    {
        // Counts only the visible part of a column: 0 if it is out of view, 50 if half of it is
        // cut off.
        std::vector<int> widths;
        for (int column = 0; column < grid.GetColumnCount(); ++column)
            widths.push_back(grid.GetColumn(column).rect.Width());
        return widths;
    }

    CPlainGrid grid;
    Notices notices;
    int menus = 0;
};

}  // namespace

TEST_CASE_FIXTURE(GridHost, "each step sideways brings one more column wholly into view, until there is none")
{
    using enum CGrid::Step;
    const struct {
        CGrid::Step step;
        bool scrolls;
        std::vector<int> widths;
    } steps[] = {
        {Left, false, {50, 100, 100, 50, 0, 0}},  {Right, true, {50, 50, 100, 100, 0, 0}},
        {Right, true, {50, 0, 50, 100, 100, 0}},  {Right, true, {50, 0, 0, 50, 100, 100}},
        {Right, false, {50, 0, 0, 50, 100, 100}}, {Left, true, {50, 0, 0, 100, 100, 50}},
        {Left, true, {50, 0, 100, 100, 50, 0}},
    };
    // Each step starts where the one before ended. The first step to the right finds 50 of column
    // 3's 100 pixels in view, so it scrolls by 50, which cuts column 1 to 50.
    for (const auto& [step, scrolls, widths] : steps) {
        CHECK(static_cast<bool>(grid.ScrollColumns(step)) == scrolls);
        CHECK(ShownWidths() == widths);
    }
    while (grid.ScrollColumns(Right)) {
    }
    // Column 3 is cut here, so GetFirstScrollColumn returns 4. Columns 4 and 5 fill only 200 of
    // the 250 scrolling pixels, so going back to 4 must again show half of column 3.
    grid.ReturnToColumn(grid.GetFirstScrollColumn());
    CHECK(ShownWidths() == std::vector{50, 0, 0, 50, 100, 100});
    // All columns together need 550 pixels, so nothing may stay scrolled away.
    grid.MoveWindow(0, 0, 600, 200);
    CHECK(ShownWidths() == std::vector{50, 100, 100, 100, 100, 100});
}

TEST_CASE_FIXTURE(GridHost, "the mouse sizes, moves and clicks columns, and picks rows")
{
    grid.EnableColumnMoving(TRUE);
    const int rowTop = grid.GetRowRect(1).top;
    // The border at x 150 belongs to column 1: dragging it by 30 gives a width of 130, and
    // dragging it past the column's left edge gives MIN_COLUMN_WIDTH. A move of one pixel is still
    // a click. A column dropped on the fixed one gets index 1, the first place after it.
    const struct {
        const char* what;
        CPoint from, to;
        Notices told;
    } cases[] = {
        {"wider",
         {150, 5},
         {180, 5},
         {{CGrid::SIZING, -1, 1, 1}, {CGrid::SIZING, -1, 1, 0}, {CGrid::COLUMN_SIZED, -1, 1, 130}}},
        {"past its left edge",
         {150, 5},
         {5, 5},
         {{CGrid::SIZING, -1, 1, 1}, {CGrid::SIZING, -1, 1, 0}, {CGrid::COLUMN_SIZED, -1, 1, 10}}},
        {"head clicked", {100, 5}, {101, 6}, {{CGrid::HEADER_CLICKED, -1, 1, 0}}},
        {"head left before the release", {100, 5}, {100, 90}, {}},
        {"head moved", {100, 5}, {280, 5}, {{CGrid::COLUMN_MOVED, -1, 1, 3}}},
        {"not into the fixed block", {200, 5}, {10, 5}, {{CGrid::COLUMN_MOVED, -1, 2, 1}}},
        {"top line of a row", {200, rowTop}, {200, rowTop}, {{CGrid::ROW_CLICKED, 1, 2, 0}}},
        {"below the last whole row", {200, 199}, {200, 199}, {{CGrid::ROW_CLICKED, -1, -1, 0}}},
    };
    for (const auto& c : cases) {
        INFO(c.what);
        notices.clear();
        Drag(grid, c.from, c.to);
        CHECK(notices == c.told);
    }
}

TEST_CASE_FIXTURE(GridHost, "a page that turns after a click takes no press for half a second")
{
    const CPoint cell = grid.GetRowRect(1).CenterPoint();
    grid.UpdateWindow();
    Click(grid, cell);
    // Taken before the repaint, so a press 500 ms later comes less than half a second after the
    // new rows appeared.
    const auto beforeTurn = std::chrono::steady_clock::now();
    grid.firstItem = 10;
    grid.Invalidate();
    grid.UpdateWindow();
    for (const auto& [wait, told] : {std::pair{500, 0}, {5000, 1}}) {
        const auto pressed = beforeTurn + std::chrono::milliseconds(wait);
        const CSeenPicture picture(pressed, pressed);
        notices.clear();
        Click(grid, cell);
        CHECK(notices.size() == told);
        PressMouse(grid, cell, MouseButton::Right);
        ReleaseMouse(grid, cell, MouseButton::Right);
        // Unlike the notices, this count is not reset between passes: it is 0 after the early
        // press and 1 after the late one.
        CHECK(menus == told);
    }
}

TEST_CASE_FIXTURE(GridHost, "a sizing that loses the mouse ends without a new width")
{
    PressMouse(grid, {150, 5});
    MoveMouse(grid, {190, 5});
    // Ends the drag before the button comes up, so the release at 190 must not report a width of
    // 140.
    ReleaseCapture();
    ReleaseMouse(grid, {190, 5});
    CHECK(notices == Notices{{CGrid::SIZING, -1, 1, 1}, {CGrid::SIZING, -1, 1, 0}});
}
