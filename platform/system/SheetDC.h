#pragma once

#include "platform/system/PrinterDC.h"

// A picture of a sheet. It answers like the printer and is drawn on with the printer's dots, but has fewer of its own.
class CSheetDC : public CBitmapDC {
public:
    CSheetDC(const CPrinterDC& printer, int dotsPerInch);

    BOOL IsPrinting() const override { return TRUE; }
    int GetDeviceCaps(int index) const override { return m_printer.GetDeviceCaps(index); }

private:
    const CPrinterDC& m_printer;
};
