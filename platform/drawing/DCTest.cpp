#include "platform/drawing/FontFaces.h"
#include "platform/drawing/Icon.h"
#include "platform/drawing/ImageList.h"
#include "platform/drawing/PaintedText.h"
#include "platform/drawing/Scoped.h"
#include "platform/drawing/Theme.h"
#include "platform/drawing/internal/Surface.h"
#include "tests/support/Testing.h"

namespace {

constexpr COLORREF BLACK = RGB(0, 0, 0), RED = RGB(255, 0, 0), BLUE = RGB(0, 0, 255);

struct Sheet {
    Sheet()
    {
        RecordPaintedTexts();
        dc.SetPen({PS_SOLID, 1, RED});
        dc.SetBrush(CBrush(BLUE));
        dc.SetFont(GetThemeFont(ThemeFont::Text));
    }

    // The rectangle around all pixels that are not black.
    CRect Touched() const
    {
        CRect bounds;
        for (int y = 0; y < 100; ++y)
            for (int x = 0; x < 100; ++x)
                if (dc.GetBitmap().GetPixel({x, y}) != BLACK)
                    bounds |= CRect(x, y, x + 1, y + 1);
        return bounds;
    }

    std::vector<CString> Texts() const
    {
        std::vector<CString> texts;
        for (const PaintedText& text : GetPaintedTexts(dc.GetBitmap()))
            texts.push_back(text.text);
        return texts;
    }

    CBitmapDC dc{CSize(100, 100)};
};

}  // namespace

TEST_CASE("shapes leave out their right and bottom edges, lines their last pixel")
{
    const struct {
        const char* what;
        void (*draw)(CDC&);
        CRect touched;
    } cases[] = {
        {"line to the right",
         [](CDC& dc) {
             dc.DrawLine({10, 5}, {20, 5});
         },
         {10, 5, 20, 6}},
        {"line upwards",
         [](CDC& dc) {
             dc.DrawLine({5, 20}, {5, 10});
         },
         {5, 11, 6, 21}},
        {"slanted line",
         [](CDC& dc) {
             dc.DrawLine({10, 10}, {20, 20});
         },
         {10, 10, 20, 20}},
        {"rectangle", [](CDC& dc) { dc.Rectangle(10, 10, 20, 30); }, {10, 10, 20, 30}},
        {"flat rectangle", [](CDC& dc) { dc.Rectangle(10, 10, 20, 11); }, {10, 10, 20, 11}},
        {"ellipse", [](CDC& dc) { dc.Ellipse(10, 10, 21, 31); }, {10, 10, 21, 31}},
        {"clipped fill",
         [](CDC& dc) {
             dc.IntersectClipRect({5, 5, 8, 9}), dc.FillSolidRect(0, 0, 50, 50, RED);
         },
         {5, 5, 8, 9}},
        {"scaled fill",
         [](CDC& dc) {
             dc.SetMapMode(MM_ANISOTROPIC);
             dc.SetViewportExt(3, 3);
             dc.SetViewportOrg(1, 2);
             dc.FillSolidRect(10, 10, 5, 5, RED);
         },
         {31, 32, 46, 47}},
    };
    for (const auto& c : cases) {
        INFO(std::string(c.what));
        Sheet sheet;
        c.draw(sheet.dc);
        CHECK(sheet.Touched() == c.touched);
    }
}

TEST_CASE_FIXTURE(Sheet, "what is inverted twice is gone")
{
    const CPoint points[] = {{5, 5}, {50, 80}, {90, 10}};
    for (const CPen pen : {CPen(PS_SOLID, 1, RED), CPen(PS_DOT, 1, RED), CPen(PS_SOLID, 3, RED)}) {
        const ScopedPen selected(dc, pen);
        const ScopedROP2 mode(dc, R2_XORPEN);
        for (const bool shows : {true, false}) {
            dc.DrawCurve(points);
            dc.DrawLine({0, 50}, {99, 50});
            CHECK(Touched().IsRectEmpty() != shows);
        }
    }
}

TEST_CASE("a curve that is painted strip by strip has no seams")
{
    constexpr int STRIP = 7;
    const CPoint points[] = {{5, 5}, {30, 80}, {50, 20}, {52, 90}, {95, 60}};
    for (const int width : {1, 2, 3}) {
        Sheet whole, strips;
        for (Sheet* sheet : {&whole, &strips})
            sheet->dc.SetPen({PS_SOLID, width, RED});
        whole.dc.DrawCurve(points);
        for (int left = 0; left < 100; left += STRIP) {
            const ScopedClip clip(strips.dc, {left, 0, left + STRIP, 100});
            strips.dc.DrawCurve(points);
        }
        int different = 0;
        for (int pixel = 0; pixel < 100 * 100; ++pixel) {
            const CPoint point(pixel % 100, pixel / 100);
            different += whole.dc.GetPixel(point) != strips.dc.GetPixel(point);
        }
        CAPTURE(width);
        CHECK(different == 0);
    }
}

TEST_CASE("a picture with finer pixels shows the same")
{
    const CRect all(0, 0, 60, 50);
    const auto draw = [&](int fineness) {
        const auto surface = std::make_shared<CSurface>(CSize(60, 40), CSurface::Alpha::Opaque, BLUE, fineness);
        CBitmapDC dc{CBitmap(surface)};
        dc.FillSolidRect(5, 5, 20, 10, RED);
        dc.SetPen({PS_SOLID, 1, RED});
        dc.SetBrush(CBrush(BLACK));
        dc.Rectangle(40, 5, 51, 16);
        surface->Scroll({0, 0, 45, 30}, {3, 7});
        surface->Scroll({10, 0, 60, 30}, {-2, -1});
        dc.SetROP2(R2_NOT);
        dc.DrawLine({0, 12}, {50, 12});
        dc.DrawBitmap(dc.GetBitmap(), {35, 20, 55, 40}, {5, 5, 25, 25});
        surface->Resize(all.Size());

        CBitmapDC shown(all.Size());
        shown.DrawBitmap(CBitmap(surface), {0, 0});
        std::vector<COLORREF> pixels;
        for (int i = 0; i < all.Width() * all.Height(); ++i)
            pixels.push_back(shown.GetPixel({i % all.Width(), i / all.Width()}));
        return pixels;
    };
    CHECK(draw(2) == draw(1));
}

TEST_CASE_FIXTURE(Sheet, "two device contexts on one surface keep their own clipping")
{
    CBitmapDC other(dc.GetBitmap());
    dc.IntersectClipRect({0, 0, 10, 10});
    dc.FillSolidRect(0, 0, 5, 5, RED);
    other.FillSolidRect(40, 40, 10, 10, RED);
    dc.FillSolidRect(0, 0, 100, 100, RED);
    CHECK(Touched() == CRect(0, 0, 50, 50));
}

TEST_CASE("stored face names give Latin letters half as wide as Chinese ones")
{
    for (const int weight : {FW_NORMAL, FW_BOLD}) {
        const CFont font("新細明體", 16, weight);
        CHECK(font.GetTextWidth("0W") == 16);
        CHECK(font.GetTextWidth("國") == 16);
    }
    CHECK(CFont(LOGFONT{.lfHeight = 20}).GetTextWidth("國") == 16);
}

TEST_CASE("a face is known by its names in all languages, and listed by one")
{
    for (const auto& [chinese, english] :
         {std::pair{"文泉驛正黑", FACE_INTERFACE}, {"文泉驛等寬正黑", FACE_FIGURES}, {"no such face", FACE_FIGURES}}) {
        CHECK(GetDrawnFace(chinese) == GetDrawnFace(english));
        CHECK(std::ranges::count(ListFontFaces(), GetDrawnFace(chinese)) == 1);
    }
}

TEST_CASE("text is broken and shortened at whole characters")
{
    const struct {
        const char* text;
        UINT format;
        std::vector<CString> lines;
    } cases[] = {
        {"ab cdefg hi", DT_WORDBREAK, {"ab", "cdefg", "hi"}},
        {"台積電，漲停", DT_WORDBREAK, {"台積", "電，漲", "停"}},
        {"abcdefgh", DT_WORDBREAK, {"abcdef", "gh"}},
        {"a\r\nb", 0, {"a", "b"}},
        {"台積電漲停", DT_SINGLELINE | DT_END_ELLIPSIS, {"台..."}},
        {"台積電 5C", DT_SINGLELINE | DT_END_ELLIPSIS, {"...5C"}},
        {"台積電 5C(TX5L)", DT_SINGLELINE | DT_END_ELLIPSIS, {"...5C"}},
        {"(&F)&&", DT_SINGLELINE, {"(F)&"}},
    };
    for (const auto& c : cases) {
        INFO(std::string(c.text));
        Sheet sheet;
        sheet.dc.DrawText(c.text, {0, 0, 48, 100}, c.format);
        CHECK(Join(sheet.Texts(), "|") == Join(c.lines, "|"));
    }
}

TEST_CASE_FIXTURE(Sheet, "texts go with a copied picture and vanish under a fill")
{
    CBitmapDC buffer(CSize(60, 30));
    buffer.TextOut(0, 0, "2330");
    dc.DrawBitmap(buffer.GetBitmap(), {20, 40});
    CHECK(GetPaintedTexts(dc.GetBitmap()).at(0).rect.TopLeft() == CPoint(20, 40));
    dc.FillSolidRect(0, 0, 100, 100, RED);
    CHECK(Texts().empty());
}

TEST_CASE_FIXTURE(Sheet, "an image list leaves its mask colour out")
{
    CBitmapDC strip(CSize(32, 16));
    strip.FillSolidRect(0, 0, 32, 16, BLUE);
    strip.FillSolidRect(20, 4, 2, 2, RED);
    CImageList images;
    images.Create(16, 16);
    images.Add(&strip.GetBitmap(), BLUE);
    CHECK(images.Draw(&dc, 1, {10, 10}));
    CHECK(!images.Draw(&dc, 2, {10, 10}));
    CHECK(Touched() == CRect(14, 14, 16, 16));
}

TEST_CASE_FIXTURE(Sheet, "an unknown resource number draws nothing")
{
    constexpr UINT unknown = 64999;
    CHECK(!CBitmap().LoadBitmap(unknown));
    CHECK(!CImageList().Create(unknown, 16, 0, CLR_NONE));
    CHECK(!DrawIconPicture(dc, unknown, {0, 0, 30, 30}, 16, RED));
    CHECK(Touched().IsRectEmpty());
}
