#include "platform/system/PrinterDC.h"

#include "platform/drawing/internal/Canvas.h"

#include <QPrinter>
#include <QPrinterInfo>
#include <QTemporaryFile>

#include <dlfcn.h>

namespace {

// Sends a finished document to the printer's queue. False: the queue has refused it. Uses the print system's library,
// which Qt has loaded if there is a printer.
bool SendToQueue(const QPrinter& printer, const QString& file)
{
    struct Option {
        const char* name;
        const char* value;
    };
    const QByteArray media = printer.pageLayout().pageSize().key().toUtf8();
    const QByteArray copies = QByteArray::number(printer.copyCount());
    std::vector<Option> options{{"media", media}, {"sides", "one-sided"}, {"copies", copies}, {"Collate", "True"}};
    if (printer.pageLayout().orientation() == QPageLayout::Landscape)
        options.push_back({"landscape", ""});

    void* library = dlopen("libcups.so.2", RTLD_LAZY | RTLD_NOLOAD);
    if (!library)
        return false;
    const auto print = reinterpret_cast<int (*)(const char*, const char*, const char*, int, const Option*)>(
        dlsym(library, "cupsPrintFile"));
    const bool isTaken = print
                         && print(printer.printerName().toUtf8(), file.toUtf8(), printer.docName().toUtf8(),
                                  static_cast<int>(options.size()), options.data())
                                != 0;
    dlclose(library);
    return isTaken;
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
    if (m_printer->outputFormat() == QPrinter::NativeFormat) {
        // Qt can't cancel a document: it would print the sheets that are ready. So they go into a file first.
        m_spoolFile = std::make_unique<QTemporaryFile>();
        if (!m_spoolFile->open())
            return false;
        m_printer->setOutputFileName(m_spoolFile->fileName());
    }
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
    return wasStarted && m_printer->printerState() != QPrinter::Error
           && (!m_spoolFile || SendToQueue(*m_printer, m_spoolFile->fileName()));
}

void CPrinterDC::AbortDoc()
{
    GetCanvas().Attach(nullptr);
}
