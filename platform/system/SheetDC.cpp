/*
 * Makes a bitmap of the printer's page at a lower resolution and scales the drawing to fit: at 150
 * dots to the inch, 4800 printer dots become 1200 pixels.
 */
#include "platform/system/SheetDC.h"

#include "platform/drawing/internal/Canvas.h"

CSheetDC::CSheetDC(const CPrinterDC& printer, int dotsPerInch)
    : CBitmapDC({printer.GetPageSize().cx * dotsPerInch / CPrinterDC::DOTS_PER_INCH,
                 printer.GetPageSize().cy * dotsPerInch / CPrinterDC::DOTS_PER_INCH})
    , m_printer(printer)
{
    GetCanvas().SetReduction(static_cast<double>(dotsPerInch) / CPrinterDC::DOTS_PER_INCH);
}
