/*
 * Tests the font sizes and the colours of the styles: steps along the size table, widths for
 * columns, contrast in each style, and the user's settings that replace colours. The contrast case
 * needs the colour resources, so it loads them first and stops if there are none.
 */
#include "app/settings/SysParam.h"
#include "platform/core/ScopeExit.h"
#include "platform/drawing/Theme.h"
#include "tests/support/Testing.h"
#include "ui/style/ChartStyle.h"
#include "ui/style/ColorSet.h"
#include "ui/style/FontSize.h"

TEST_CASE("a font size steps along the table and stops at its ends")
{
    // 30 is the last entry but one, so one step reaches 32 and the next is refused.
    CFontSize size(30);
    CHECK(size.Enlarge());
    CHECK(!size.CanEnlarge());
    CHECK(!size.Enlarge());
    // 12 is entry 2; five steps back would be entry -3, which is clamped to entry 0, size 10.
    CHECK(CFontMgr2::StepFontSize(12, -5) == 10);
    // 17 is not in the table, so there is no step down from it.
    CHECK(!CFontSize(17).CanShrink());
}

TEST_CASE("columns can be measured in digits: two are as wide as a Chinese character")
{
    const CFontSize size(16);
    const CFontRef& digits = size.GetFont(FontKind::Digits);
    CHECK(digits.GetDigitWidth() == 8);
    CHECK(size.GetFont(FontKind::Text).GetCjkWidth() == 8);
    // The same address is expected: the map's key holds boldness, not the kind, and digits of both
    // kinds are bold.
    CHECK(&digits == &size.GetFont(FontKind::BoldDigits));
    CHECK(size.GetFont(FontKind::Text).GetFont().GetLogFont().lfWeight == FW_NORMAL);
    // The size after 16 is 18, from which texts are bold.
    CHECK(size.GetLargerFont(FontKind::Text).GetFont().GetLogFont().lfWeight == FW_BOLD);
}

TEST_CASE("texts and prices can be read in every style")
{
    REQUIRE(LoadColorSets());
    for (int style = 0; style < colorStyleCount; ++style) {
        CColorSet colors;
        colors.ApplyStyle(style);
        INFO(style);
        const COLORREF ground = colors.GetColor(Color::BG);
        CHECK(ContrastRatio(ground, colors.GetColor(Color::Text)) >= 4.5);
        CHECK(ContrastRatio(ground, colors.GetColor(Color::PriceUp)) >= 3);
        CHECK(ContrastRatio(ground, colors.GetColor(Color::PriceDown)) >= 3);
        // A colour can't be read on itself, so this forces the fallback to the text colour.
        CHECK(colors.ReadableOn(ground, ground) == colors.GetColor(Color::Text));
        // Doubled braces are literal ones for fmt: a black ground gives
        // "ChartBackground:{R:0,G:0,B:0}".
        CHECK(GetChartStyleText(colors).Contains(fmt::format("ChartBackground:{{R:{},G:{},B:{}}}", GetRValue(ground),
                                                             GetGValue(ground), GetBValue(ground))));
    }
    CHECK(CColorSet::GetPalette(2).size() == 64);
}

TEST_CASE("the day's highest and lowest price take the colours that the user has for a rise and a fall")
{
    const CColorSet colors;
    for (const auto scheme : {SysParamValues::UpDownScheme::RedUp, SysParamValues::UpDownScheme::GreenUp}) {
        const ScopedValue chosen(GetSysParam().UpDownColors, scheme);
        CHECK(colors.GetColor(Color::TickChartMax) == colors.GetColor(Color::PriceUp));
        CHECK(colors.GetColor(Color::TickChartMin) == colors.GetColor(Color::PriceDown));
    }
}

TEST_CASE("a forced style hides the chosen one, with the user's colours for it")
{
    // Class 7 has a colour only in the third place, which belongs to style 2, STYLE_WHITE. Style 3
    // finds none there and falls back to the general colour for symbol names.
    const ScopedValue chosen(GetSysParam().SymbolColor, UserColors{{7, {std::nullopt, std::nullopt, RGB(1, 2, 3)}}});
    CColorSet colors;
    colors.ApplyStyle(3);
    colors.SetStyleOverride(CColorSet::STYLE_WHITE);
    CHECK(colors.GetSymbolClassColor(7) == RGB(1, 2, 3));
    colors.SetStyleOverride(std::nullopt);
    CHECK(colors.GetSymbolClassColor(7) == colors.GetColor(Color::SymbolIDName));
}
