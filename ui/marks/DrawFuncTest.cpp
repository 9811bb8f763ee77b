#include "ui/marks/DrawFunc.h"

#include "platform/drawing/DC.h"
#include "platform/testing/WindowTesting.h"
#include "tests/support/Testing.h"

TEST_CASE("a bar grows from its side, shows the smallest value and never leaves its rectangle")
{
    constexpr COLORREF red = RGB(255, 0, 0);
    const CTestWindow host;
    const struct {
        double maximum, value;
        CBar::From from;
        const char* pixels;
    } cases[] = {
        {100, 50, CBar::From::Left, ".##..."},
        {100, 1, CBar::From::Right, "....#."},
        {100, 900, CBar::From::Right, ".####."},
        {0, 5, CBar::From::Left, "......"},
    };
    for (const auto& c : cases) {
        CBitmapDC dc(CSize(6, 1));
        CBar::DrawBar(dc, {1, 0, 5, 1}, c.maximum, c.value, red, c.from);
        std::string pixels;
        for (int x = 0; x < 6; ++x)
            pixels += dc.GetPixel({x, 0}) == red ? '#' : '.';
        CHECK(pixels == c.pixels);
    }
}

TEST_CASE("times outside the session stand at its edges")
{
    const CRect plot(10, 0, 110, 50);
    CHECK(CDrawFunc::MapMinuteX(250, 200, 400, plot) == 35);
    CHECK(CDrawFunc::MapMinuteX(100, 200, 400, plot) == 10);
    CHECK(CDrawFunc::MapMinuteX(900, 200, 400, plot) == 110);
    CHECK(CDrawFunc::MapMinuteX(200, 200, 200, plot) == 10);
}

TEST_CASE("a status mark stands on its box and leaves the text colour as it was")
{
    constexpr COLORREF red = RGB(255, 0, 0), white = RGB(255, 255, 255), blue = RGB(0, 0, 255);
    const CTestWindow host;
    CBitmapDC dc(CSize(30, 24));
    dc.SetTextColor(blue);
    CDrawFunc::DrawTextICON(dc, {0, 0, 24, 24}, "■", white, red);
    CHECK(dc.GetPixel({0, 0}) == red);
    CHECK(dc.GetPixel({12, 12}) == white);
    CHECK(dc.GetPixel({24, 0}) != red);
    CHECK(dc.GetTextColor() == blue);
}
