/*
 * Looks up a printer by name through Qt and reduces its state to the three that PrinterStatus
 * knows.
 */
#include "platform/system/PrinterStatus.h"

#include "platform/drawing/internal/QtBridge.h"

#include <QPrinterInfo>

namespace {

PrinterStatus::State StateOf(const QPrinterInfo& printer)
{
    switch (printer.state()) {
    case QPrinter::Idle: return PrinterStatus::State::Ready;
    case QPrinter::Active: return PrinterStatus::State::Printing;
    // Aborted and Error both end here, so a printer with a fault is reported as stopped.
    default: return PrinterStatus::State::Stopped;
    }
}

}  // namespace

PrinterStatus GetPrinterStatus(cstr name)
{
    EnsureQtApplication();
    const QPrinterInfo printer = QPrinterInfo::printerInfo(ToQt(name));
    if (printer.isNull())
        return {};
    return {StateOf(printer), FromQt(printer.makeAndModel()), FromQt(printer.location()),
            FromQt(printer.description())};
}
