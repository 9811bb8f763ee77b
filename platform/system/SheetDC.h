#pragma once

#include "platform/system/PrinterDC.h"

// A picture of a printed sheet. Callers measure and draw as on the printer, with the printer's dots; the picture itself
// has only `dotsPerInch`.
class CSheetDC : public CBitmapDC {
public:
    CSheetDC(const CPrinterDC& printer, int dotsPerInch);

    BOOL IsPrinting() const override { return TRUE; }
    int GetDeviceCaps(int index) const override { return m_printer.GetDeviceCaps(index); }

private:
    const CPrinterDC& m_printer;
};
