/*
 * Lays out a real link grid in many sizes and checks that the last link can be reached in each.
 */
#include "panes/navigation/VELLinkGridWnd.h"
#include "platform/testing/WindowTesting.h"

#include <doctest/doctest.h>

TEST_CASE("a page of links takes any size: all of them are shown, or can be scrolled to")
{
    for (const int links : {14, 34}) {
        CTestWindow host({900, 800});
        CVELLinkGridWnd grid;
        grid.Create(nullptr, "", WS_CHILD | WS_VISIBLE, host.GetClientRect(), &host, 1);
        std::vector<CVELLinkGridWnd::Item> items;
        for (int link = 0; link < links; ++link)
            items.push_back({fmt::format("類股{:02}", link), "page"});
        grid.SetItems("類股總覽", items, 4);
        for (int height = 200; height <= 700; height += 50) {
            for (int width = 900; width > 200; width -= 5) {
                CAPTURE(width);
                CAPTURE(height);
                grid.MoveWindow(0, 0, width, height);
                // A vertical scroll bar makes the client area narrower than the window.
                const bool scrolls = grid.GetClientRect().Width() < width;
                // The last caption stands for all before it. The inner parentheses are needed
                // because doctest can't take apart an expression with ||.
                CHECK((scrolls || ShowsText(grid, items.back().caption)));
            }
        }
    }
}
