#include "platform/system/PrinterDC.h"

#include "platform/drawing/internal/Canvas.h"

#include <QPrinter>
#include <QPrinterInfo>

#include <dlfcn.h>

namespace {

// True if the printer's queue has refused the sheets, which Qt doesn't report. Asks the print system's library, which
// keeps the last error of each thread. Without Qt's printing the library isn't loaded, and nothing was refused.
bool HasQueueRefused()
{
    constexpr int FIRST_ERROR = 0x0400;
    void* library = dlopen("libcups.so.2", RTLD_LAZY | RTLD_NOLOAD);
    if (!library)
        return false;
    const auto lastError = reinterpret_cast<int (*)()>(dlsym(library, "cupsLastError"));
    const bool hasRefused = lastError && lastError() >= FIRST_ERROR;
    dlclose(library);
    return hasRefused;
}

}  // namespace

std::vector<CString> GetPrinterNames()
{
    EnsureQtApplication();
    std::vector<CString> names;
    for (const QString& name : QPrinterInfo::availablePrinterNames())
        names.insert(name == QPrinterInfo::defaultPrinterName() ? names.begin() : names.end(), FromQt(name));
    return names;
}

CPrinterDC::CPrinterDC(const PrintSettings& settings)
{
    EnsureQtApplication();
    m_printer = std::make_unique<QPrinter>(QPrinter::HighResolution);
    if (!settings.pdfFile.empty()) {
        m_printer->setOutputFormat(QPrinter::PdfFormat);
        m_printer->setOutputFileName(ToQt(settings.pdfFile));
        m_printer->setPageSize(QPageSize(QPageSize::A4));
    } else if (!settings.printer.empty()) {
        m_printer->setPrinterName(ToQt(settings.printer));
    }
    // Without a printer, Qt would write a PDF file. That only counts if the caller has asked for one.
    m_hasDestination = !settings.pdfFile.empty() || m_printer->outputFormat() == QPrinter::NativeFormat;
    m_printer->setResolution(DOTS_PER_INCH);
    m_printer->setPageOrientation(settings.landscape ? QPageLayout::Landscape : QPageLayout::Portrait);
    m_printer->setCopyCount(std::max(settings.copies, 1));
}

CPrinterDC::~CPrinterDC()
{
    AbortDoc();
}

int CPrinterDC::GetDeviceCaps(int index) const
{
    switch (index) {
    case HORZRES: return GetPageSize().cx;
    case VERTRES: return GetPageSize().cy;
    case LOGPIXELSX:
    case LOGPIXELSY: return DOTS_PER_INCH;
    default: return CDC::GetDeviceCaps(index);
    }
}

CSize CPrinterDC::GetPageSize() const
{
    return {m_printer->width(), m_printer->height()};
}

bool CPrinterDC::StartDoc(cstr title)
{
    if (!m_hasDestination || GetCanvas().GetSurface())
        return false;
    m_printer->setDocName(ToQt(title));
    const auto paper = std::make_shared<CSurface>(*m_printer);
    if (!paper->GetPainter())
        return false;
    GetCanvas().Attach(paper);
    m_pageCount = 0;
    return true;
}

bool CPrinterDC::StartPage()
{
    GetCanvas().Update();  // sets the clipping again, which is lost at a new page
    return GetCanvas().GetSurface() && (m_pageCount++ == 0 || m_printer->newPage());
}

bool CPrinterDC::EndDoc()
{
    const bool wasStarted = GetCanvas().GetSurface() != nullptr;
    GetCanvas().Attach(nullptr);
    const bool isQueued = m_printer->outputFormat() == QPrinter::NativeFormat;
    return wasStarted && m_printer->printerState() != QPrinter::Error && !(isQueued && HasQueueRefused());
}

void CPrinterDC::AbortDoc()
{
    if (GetCanvas().GetSurface())
        m_printer->abort();
    GetCanvas().Attach(nullptr);
}
