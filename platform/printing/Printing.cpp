/*
 * Runs print jobs and previews for an IPrintable. Prepare fills a CPrintInfo that then travels
 * through preview, dialog and printing, and both ways in lead to AskAndPrint. PrintPages sends the
 * pages straight to a printer or first into a temporary PDF. The printable draws its pages between
 * OnBeginPrinting and OnEndPrinting, and RenderPage keeps to the same order for the single page of
 * a preview.
 */
#include "platform/printing/Printing.h"

#include "platform/core/FileCopy.h"
#include "platform/dialogs/MessageBox.h"
#include "platform/dialogs/ProgressDlg.h"
#include "platform/drawing/Scoped.h"
#include "platform/printing/PreviewWnd.h"
#include "platform/printing/PrintDialog.h"
#include "platform/resources/Resources.h"
#include "platform/system/SheetDC.h"

namespace {

constexpr UINT IDS_PRINT_FAILED = 20211;  // 無法列印。
constexpr UINT IDS_PRINTING = 46751;      // 列印中
constexpr COLORREF paper = RGB(255, 255, 255);

// Empty until a print dialog has been confirmed, and kept only while the program runs.
std::optional<PrintSettings> s_lastSettings;

std::optional<CPrintInfo> Prepare(IPrintable& printable, bool preview)
{
    CPrintInfo info;
    info.settings = s_lastSettings.value_or(PrintSettings());
    info.isFirst = !s_lastSettings;
    info.m_bPreview = preview;
    return printable.OnPreparePrinting(&info) ? std::optional(info) : std::nullopt;
}

void AskAndPrint(IPrintable& printable, CPrintInfo& info, CWnd& owner)
{
    info.m_bPreview = false;
    if (CPrintDialog(info, &owner).DoModal() != IDOK || !AskForPdfFile(info, &owner))
        return;
    // Stored before printing, so the choice outlasts a failed job. File name and number of copies
    // are left out: the next job starts with one copy and no file.
    s_lastSettings = PrintSettings{info.settings.printer, "", info.settings.landscape, 1};
    // A cancelled job returns an Error without a text id and ends without a message.
    if (const Result<> printed = PrintPages(printable, info); !printed && printed.error().textId)
        MessageBox(&owner, LoadString(printed.error().textId) + "\n" + printed.error().detail, info.title,
                   MB_ICONEXCLAMATION);
}

void PrintCurrentPage(IPrintable& printable, CDC& dc, CPrintInfo& info)
{
    const ScopedState state(dc);
    printable.OnPrint(&dc, &info);
}

// Returns AllDone only when the whole document has been handed over. Otherwise nothing is sent to a printer.
StepsEnd PrintPagesTo(const PrintSettings& settings, IPrintable& printable, CPrintInfo& info)
{
    CPrinterDC dc(settings);
    if (!dc.StartDoc(info.title))
        return StepsEnd::Failed;
    info.m_rectDraw = {{}, dc.GetPageSize()};
    printable.OnBeginPrinting(&dc, &info);
    // Each step counts up before it draws, so the first page is 1.
    info.m_nCurPage = 0;
    const StepsEnd end = DoWithProgress(info.pageCount, LoadString(IDS_PRINTING), [&] {
        ++info.m_nCurPage;
        if (!dc.StartPage())
            return false;
        PrintCurrentPage(printable, dc, info);
        return true;
    });
    // Also called after a cancelled or failed job, so each OnBeginPrinting has its counterpart.
    printable.OnEndPrinting(&dc, &info);
    return end == StepsEnd::AllDone && !dc.EndDoc() ? StepsEnd::Failed : end;
}

// True for a PDF that is complete. When the disk gets full, printing itself reports no failure.
bool IsWholePdf(const Path& file)
{
    constexpr std::size_t endLength = 8;
    const std::string bytes = ReadFile(file).value_or("");
    // Searches only the last 8 bytes: the marker has 5, which leaves 3 for line ends. For a file
    // of 3 bytes the minimum makes the search start at 0 instead of below it. An unreadable file
    // counts as empty and so as incomplete.
    return bytes.find("%%EOF", bytes.size() - std::min(bytes.size(), endLength)) != bytes.npos;
}

}  // namespace

void PrintWithDialog(IPrintable& printable, CWnd& owner)
{
    if (auto info = Prepare(printable, false))
        AskAndPrint(printable, *info, owner);
}

void ShowPrintPreview(IPrintable& printable, CWnd& owner)
{
    auto info = Prepare(printable, true);
    // The owner may be destroyed while the preview runs its loop. The handle, taken beforehand,
    // can then still be tested without touching the object.
    const HWND ownerHandle = owner.GetSafeHwnd();
    if (info && CPreviewWnd(printable, *info, owner).Run() && IsWindow(ownerHandle))
        AskAndPrint(printable, *info, owner);
}

// Prints the pages. A new PDF replaces an existing file only when it is complete.
Result<> PrintPages(IPrintable& printable, CPrintInfo& info)
{
    const CWaitCursor waiting;
    const CString& pdfFile = info.settings.pdfFile;
    const Error failure{IDS_PRINT_FAILED, pdfFile.empty() ? info.settings.printer : pdfFile};
    const auto resultOf = [&](StepsEnd end) {
        return end == StepsEnd::AllDone ? Result<>() : end == StepsEnd::Cancelled ? Error{} : failure;
    };
    // Only this copy gets the temporary path. `info` keeps the name the user chose, which is the
    // target of the copying below.
    PrintSettings settings = info.settings;
    if (pdfFile.empty())
        return resultOf(PrintPagesTo(settings, printable, info));

    const Result<Path> folder = MakeTemporaryFolder();
    if (!folder)
        return failure;
    const Path whole = *folder / "whole.pdf";
    settings.pdfFile = whole.string();
    StepsEnd end = PrintPagesTo(settings, printable, info);
    // The target is touched only after the temporary file has proved complete, so a cancelled or
    // failed job leaves an existing PDF alone.
    if (end == StepsEnd::AllDone && !(IsWholePdf(whole) && CopyFileAtomically(whole, 0, pdfFile.c_str())))
        end = StepsEnd::Failed;
    std::error_code ignored;
    // With an error code the call reports failure without throwing, and leftovers do not turn a
    // finished job into a failed one.
    std::filesystem::remove_all(*folder, ignored);
    return resultOf(end);
}

CBitmap RenderPage(IPrintable& printable, CPrintInfo& info, int dotsPerInch)
{
    // Serves only to give the sheet the printer's measures. No document is started, so nothing is
    // printed.
    const CPrinterDC printer(info.settings);
    CSheetDC sheet(printer, dotsPerInch);
    info.m_rectDraw = {{}, printer.GetPageSize()};
    sheet.FillSolidRect(info.m_rectDraw, paper);
    printable.OnBeginPrinting(&sheet, &info);
    // OnBeginPrinting may have changed the page count, so the number is limited after it: page 5
    // of 3 becomes 3, and a count of 0 gives 1. The caller sees the new number in `info`.
    info.m_nCurPage = std::max(std::min(info.m_nCurPage, info.pageCount), 1);
    PrintCurrentPage(printable, sheet, info);
    printable.OnEndPrinting(&sheet, &info);
    return sheet.GetBitmap();
}
