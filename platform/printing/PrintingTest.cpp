#include "platform/printing/Printing.h"

#include "platform/resources/Resources.h"
#include "platform/testing/WindowTesting.h"
#include "tests/support/Testing.h"

namespace {

struct TwoPages : IPrintable {
    void OnBeginPrinting(CDC*, CPrintInfo* info) override { info->pageCount = 2; }
    void OnPrint(CDC* dc, CPrintInfo* info) override
    {
        pages.push_back(info->m_nCurPage);
        dc->FillSolidRect(info->m_rectDraw.Deflated(600, 600), RGB(200, 0, 0));
    }

    std::vector<int> pages;
};

}  // namespace

TEST_CASE("every page is printed, and a file that cannot be written is a failure")
{
    const CFreshDataFolder folder;
    TwoPages document;
    CPrintInfo info;
    info.settings.pdfFile = (folder / "out.pdf").string();
    CHECK(PrintPages(document, info));
    CHECK(document.pages == std::vector{1, 2});
    CHECK(ReadFile(folder / "out.pdf")->starts_with("%PDF"));

    info.settings.pdfFile = (folder / "missing" / "out.pdf").string();
    CHECK_FALSE(PrintPages(document, info));
}

TEST_CASE("the preview shows the pages and does not turn beyond the last")
{
    CTestWindow owner({900, 700});
    TwoPages document;
    WhenModal([](CWnd& preview) {
        CHECK(GetShownColor(preview, preview.GetClientRect().CenterPoint()) == RGB(200, 0, 0));
        KeepPicture(preview, "print-preview");
        for (const UINT key : {VK_NEXT, VK_NEXT, VK_ESCAPE})
            PressKey(key);
    });
    ShowPrintPreview(document, owner);
    CHECK(document.pages == std::vector{1, 2});
}
