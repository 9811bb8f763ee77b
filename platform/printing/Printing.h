#pragma once

#include "platform/core/Result.h"
#include "platform/system/PrinterDC.h"

class CWnd;

enum class PrintRange { All, CurrentPage, Selection };

// CPrintInfo: one run of printing or previewing.
struct CPrintInfo {
    PrintSettings settings;
    bool isFirst = true;  // true: the user has not printed before, so the IPrintable may choose the orientation
    CString title;
    PrintRange range = PrintRange::All;  // what to print: everything, the current page or the selection
    std::vector<PrintRange> offeredRanges{PrintRange::All};
    bool m_bPreview = false;

    int pageCount = 1;   // number of pages; OnBeginPrinting may change it
    int m_nCurPage = 1;  // from 1
    CRect m_rectDraw;    // where to draw the page, in dots of the printer
};

class IPrintable {
public:
    // OnPreparePrinting is called before the user is asked, to set the title and to offer ranges. FALSE: nothing is
    // printed.
    virtual BOOL OnPreparePrinting(CPrintInfo*) { return TRUE; }
    virtual void OnBeginPrinting(CDC*, CPrintInfo*) {}
    virtual void OnPrint(CDC* dc, CPrintInfo* info) = 0;
    virtual void OnEndPrinting(CDC*, CPrintInfo*) {}

protected:
    ~IPrintable() = default;
};

// PrintWithDialog and ShowPrintPreview ask the user first, and show a message after a failure. The chosen printer and
// orientation are stored for the next time.
void PrintWithDialog(IPrintable& printable, CWnd& owner);
void ShowPrintPreview(IPrintable& printable, CWnd& owner);

// Prints all pages as `info` says. When that takes longer than half a second, a dialog shows how many are done. An
// error without a text means that the user has cancelled: then nothing is printed.
Result<> PrintPages(IPrintable& printable, CPrintInfo& info);

// RenderPage draws the page info.m_nCurPage as the printer would, with `dotsPerInch`. Sets info.pageCount.
CBitmap RenderPage(IPrintable& printable, CPrintInfo& info, int dotsPerInch);
