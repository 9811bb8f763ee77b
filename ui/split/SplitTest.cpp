/*
 * Checks the arithmetic of areas on plain rectangles, and then the window that shows them, by
 * dragging bars and comparing where the panes end up. Both halves start from `three`. The fixture
 * ShownArea puts it into a window of the same size, 400 x 200, so that its rectangles come out
 * unscaled.
 */
#include "platform/testing/WindowTesting.h"
#include "tests/support/Testing.h"
#include "ui/split/VELSplitWnd.h"

namespace {

// An area with one pane at the left and two at the right.
const CArea three({400, 200}, {{1, 1, 199, 199}, {201, 1, 399, 99}, {201, 101, 399, 199}});

struct ShownArea {
    ShownArea()
    {
        split.Create(nullptr, "", WS_CHILD | WS_VISIBLE, {0, 0, 400, 200}, &host, 1);
        CVELSplitWnd::Panes windows;
        for (CWnd*& pane : panes) {
            pane = windows.emplace_back(std::make_unique<CWnd>()).get();
            pane->Create(nullptr, "", WS_CHILD, {}, &split, 1);
        }
        split.SetPanes(three, std::move(windows));
    }

    // Members are destroyed in reverse order, so the parent window is declared before its child.
    CTestWindow host;
    CVELSplitWnd split;
    CWnd* panes[3] = {};
};

}  // namespace

TEST_CASE("an area is valid when its panes are not empty, lie inside and do not overlap")
{
    CHECK(three.IsValid());
    CHECK_FALSE(CArea({10, 10}, {}).IsValid());
    CHECK_FALSE(CArea({10, 10}, {CRect()}).IsValid());
    CHECK_FALSE(CArea({10, 10}, {{1, 1, 11, 9}}).IsValid());
    CHECK_FALSE(CArea({10, 10}, {{1, 1, 6, 9}, {5, 1, 9, 9}}).IsValid());
}

TEST_CASE("what is split off can be merged back, in any size")
{
    for (const SplitKind kind :
         {SplitKind::TwoRows, SplitKind::TwoColumns, SplitKind::ThreeRows, SplitKind::ThreeColumns}) {
        CArea area = three;
        REQUIRE(area.Split(0, kind));
        area = area.Scaled({1237, 733});
        CHECK(area.IsValid());
        const bool isRows = kind == SplitKind::TwoRows || kind == SplitKind::ThreeRows;
        // Split added the new parts at the end, so removing the last pane each time undoes it part
        // by part.
        while (area.GetPaneCount() > 3)
            REQUIRE(area.Merge(area.GetPaneCount() - 1, isRows ? MergeSide::Above : MergeSide::Left));
        CHECK(area == three.Scaled({1237, 733}));
    }
}

TEST_CASE("only neighbours that span a pane's edge take its place")
{
    CArea area = three;
    // Pane 0 reaches from 1 to 199, beyond the edge 1..99 of pane 1.
    CHECK_FALSE(area.CanMerge(1, MergeSide::Left));
    CHECK_FALSE(area.CanMerge(0, MergeSide::Left));
    REQUIRE(area.Merge(0, MergeSide::Right));
    CHECK(area.GetPaneRects() == std::vector<CRect>{{1, 1, 399, 99}, {1, 101, 399, 199}});
}

TEST_CASE_FIXTURE(ShownArea, "a dragged bar moves all panes along it, as far as they allow")
{
    Drag(split, {200, 50}, {300, 50});
    CHECK(panes[0]->GetRectInParent() == CRect(1, 1, 299, 199));
    CHECK(panes[2]->GetRectInParent() == CRect(301, 101, 399, 199));

    Drag(split, {350, 98}, {350, 500});  // grabs the bar where it borders on pane 1
    // The bar stops at 196, as pane 2 must keep a height of 1; with the bar's width, its top is
    // 198.
    CHECK(panes[2]->GetRectInParent() == CRect(301, 198, 399, 199));
}

TEST_CASE_FIXTURE(ShownArea, "ten drags can be undone")
{
    // These are eleven drags, from 200 to 250, and the history keeps the last ten. The first one
    // therefore stays, with the bar moved from 199 to 204, and the eleventh Undo does nothing.
    for (int x = 200; x < 255; x += 5)
        Drag(split, {x, 50}, {x + 5, 50});
    for (int step = 0; step < 11; ++step)
        split.Undo();
    CHECK(panes[0]->GetRectInParent().right == 204);
}

TEST_CASE_FIXTURE(ShownArea, "shrinking and zooming lose no proportion")
{
    split.MoveWindow({0, 0, 7, 5});
    split.ZoomPane(panes[1]);
    split.MoveWindow({0, 0, 400, 200});
    CHECK(panes[1]->GetRectInParent() == CRect(1, 1, 399, 199));
    CHECK_FALSE(panes[0]->IsWindowVisible());
    split.ZoomPane(nullptr);
    CHECK(panes[1]->GetRectInParent() == three.GetPaneRect(1));
}
