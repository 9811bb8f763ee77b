/*
 * Exercises printing, the preview and the print dialog as a whole, with PDF files in a fresh
 * folder and real windows. Functions that open a modal window return only after it has closed, so
 * a test first hands WhenModal the steps to take inside, and these steps must end by closing the
 * window. The documents are small IPrintable classes; TwoPages notes the page numbers it is asked
 * for, and the tests compare that list.
 */
#include "platform/printing/Printing.h"

#include "platform/controls/ComboBox.h"
#include "platform/printing/PrintDialog.h"
#include "platform/printing/PrintedTable.h"
#include "platform/resources/Resources.h"
#include "platform/testing/WindowTesting.h"
#include "tests/support/Testing.h"

#include <csignal>
#include <sys/resource.h>
#include <thread>

namespace {

struct TwoPages : IPrintable {
    // The count starts at 1, so page 2 is reached only if the caller reads it after
    // OnBeginPrinting.
    void OnBeginPrinting(CDC*, CPrintInfo* info) override { info->pageCount = 2; }
    void OnPrint(CDC* dc, CPrintInfo* info) override
    {
        pages.push_back(info->m_nCurPage);
        // The red area begins 600 dots inside the edges, so the middle of a sheet is red; the
        // preview test looks for that color.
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

    // Nothing creates the folder "missing", so the file can't be opened.
    info.settings.pdfFile = (folder / "missing" / "out.pdf").string();
    CHECK_FALSE(PrintPages(document, info));
}

TEST_CASE("a long print shows how far it is, and leaves nothing behind when it is cancelled")
{
    struct ManyPages : IPrintable {
        // 100,000 pages of at least 1 ms each take 100 seconds or more, far beyond the half second
        // after which the dialog appears. The test therefore ends early only by cancelling.
        void OnBeginPrinting(CDC*, CPrintInfo* info) override { info->pageCount = 100'000; }
        void OnPrint(CDC*, CPrintInfo*) override { std::this_thread::sleep_for(std::chrono::milliseconds(1)); }
    } document;
    const CFreshDataFolder folder;
    CTestWindow owner;
    CPrintInfo info;
    info.settings.pdfFile = (folder / "out.pdf").string();
    WhenModal([&](CWnd& dialog) {
        CHECK(ShowsText(dialog, "目前進度: "));
        const int shownAt = info.m_nCurPage;
        // The page number must rise while the dialog is open, which shows that printing goes on
        // behind it.
        CHECK(PumpUntil([&] { return info.m_nCurPage > shownAt; }));
        dialog.SendMessage(WM_COMMAND, IDCANCEL);
    });
    const Result<> printed = PrintPages(document, info);
    REQUIRE_FALSE(printed);
    CHECK(printed.error().textId == 0);
    CHECK(std::filesystem::is_empty(folder.GetPath()));
}

// The test limits the size of files in place of a full disk.
TEST_CASE("a file that the disk has no room for is a failure, and leaves the one before as it was")
{
    const CFreshDataFolder folder;
    const Path file = folder / "out.pdf";
    REQUIRE(WriteFileAtomically(file, "before"));
    TwoPages document;
    CPrintInfo info;
    info.settings.pdfFile = file.string();

    rlimit limit{};
    REQUIRE(getrlimit(RLIMIT_FSIZE, &limit) == 0);
    // Only the soft limit drops to 100 bytes. The hard limit stays, because a process without
    // privileges could not raise it again afterwards.
    const rlimit full{100, limit.rlim_max};
    // By default SIGXFSZ ends the process. When it is ignored, the write that goes beyond the
    // limit fails with an error instead, and PrintPages can report it.
    const auto handler = std::signal(SIGXFSZ, SIG_IGN);
    setrlimit(RLIMIT_FSIZE, &full);
    const Result<> printed = PrintPages(document, info);
    // The limit is lifted before the checks, so that it can't affect files written later, such as
    // a test log.
    setrlimit(RLIMIT_FSIZE, &limit);
    std::signal(SIGXFSZ, handler);
    CHECK_FALSE(printed);
    CHECK(*ReadFile(file) == "before");
    // One entry means that no half-written file lies beside the old one.
    CHECK(std::distance(std::filesystem::directory_iterator(folder.GetPath()), {}) == 1);
}

TEST_CASE("the preview shows the pages as large as wanted, and does not turn beyond the last")
{
    CTestWindow owner({900, 700});
    TwoPages document;
    WhenModal([](CWnd& preview) {
        CHECK(GetShownColor(preview, preview.GetClientRect().CenterPoint()) == RGB(200, 0, 0));
        KeepPicture(preview, "print-preview");
        // The first key leads from page 1 to page 2, the second must have no effect. The button
        // then leads back to page 1; had the second key turned further, it would not.
        for (const UINT key : {VK_NEXT, VK_NEXT})
            PressKey(key);
        REQUIRE(ClickText(preview, "上一頁"));

        // This point near the corner lies beside the sheet at first. At 500% the sheet reaches it,
        // so its color changes.
        const CPoint besideSheet = preview.GetClientRect().BottomRight() - CSize(30, 30);
        const COLORREF ground = GetShownColor(preview, besideSheet);
        const std::vector<PaintedText> texts = GetPaintedTexts(preview);
        const auto zoom = std::ranges::find_if(texts, [](const PaintedText& text) { return text.text.ends_with("%"); });
        Click(preview, zoom->rect.CenterPoint());
        REQUIRE(ClickText(*TopmostShownWindow(), "500%"));
        CHECK(GetShownColor(preview, besideSheet) != ground);
        PressKey(VK_ESCAPE);
    });
    ShowPrintPreview(document, owner);
    // Each repaint may draw the same page again. Only neighboring repeats are removed: 1, 1, 2, 2,
    // 1 becomes 1, 2, 1, so the return to page 1 still counts.
    document.pages.erase(std::unique(document.pages.begin(), document.pages.end()), document.pages.end());
    CHECK(document.pages == std::vector{1, 2, 1});
}

TEST_CASE("the print dialog describes the printer that is chosen")
{
    constexpr int printerList = 1139, modelLabel = 46761;
    CTestWindow owner;
    CPrintInfo info;
    WhenModal([](CWnd& dialog) {
        auto* printers = static_cast<CComboBox*>(dialog.GetDlgItem(printerList));
        printers->InsertString(0, "unplugged");
        // The inserted name has moved the former first entry to place 1. Selecting that one makes
        // the Home key a real change of the selection.
        printers->SetCurSel(1);
        printers->SetFocus();
        PressKey(VK_HOME);
        CHECK(ShowsText(dialog, "已停止"));
        printers->DeleteString(0);
        PressKey(VK_END);
        CHECK(ShowsText(dialog, "就緒"));
        CHECK(dialog.GetDlgItemText(modelLabel) == "PDF 檔案");
        KeepPicture(dialog, "print");
        PressKey(VK_RETURN);
    });
    CHECK(CPrintDialog(info, &owner).DoModal() == IDOK);
    CHECK(info.settings.printer.empty());
}

TEST_CASE("a table takes as many sheets as its rows and their broken lines need")
{
    const CRect room(0, 0, 400, 200);
    const auto sheetsOf = [&](int rowCount, cstr text) {
        PrintedTable table{.title = "自選股", .columns = {{"代碼"}, {"商品"}}};
        table.rows.assign(rowCount, {{"2330"}, {text}});
        return CTableSheets(table, room, 96).GetSheetCount();
    };
    CHECK(sheetsOf(0, "") == 1);
    CHECK(sheetsOf(5, "台積電") == 1);
    // With only 8 sheets, one of them would have to hold 13 rows in 200 dots, about 15 dots each.
    CHECK(sheetsOf(100, "台積電") > 8);
    // The text has no blanks, so it must be broken inside the word, and its single row must
    // continue over several sheets.
    CHECK(sheetsOf(1, CString(5000, 'x')) > 2);
}
