#pragma once

#include "platform/drawing/DC.h"

class QPrinter;
class QTemporaryFile;

struct PrintSettings {
    CString printer;  // empty: the default one
    CString pdfFile;  // when set, the pages go into this file, not to a printer
    bool landscape = false;
    int copies = 1;
};

// The names of the printers, the default one first; empty when none is installed.
std::vector<CString> GetPrinterNames();

// Draws on paper, at 600 dots to the inch. Measuring works at once, drawing only between StartDoc and EndDoc.
class CPrinterDC : public CDC {
public:
    static constexpr int DOTS_PER_INCH = 600;

    explicit CPrinterDC(const PrintSettings& settings);
    ~CPrinterDC() override;  // cancels a document for which EndDoc was not called

    BOOL IsPrinting() const override { return TRUE; }
    int GetDeviceCaps(int index) const override;
    CSize GetPageSize() const;  // the part of a sheet that the printer can print on

    [[nodiscard]] bool StartDoc(cstr title);  // false: no such printer, or the file cannot be written
    bool StartPage();
    bool EndDoc();
    void AbortDoc();

private:
    std::unique_ptr<QPrinter> m_printer;
    std::unique_ptr<QTemporaryFile> m_spoolFile;  // the sheets for a printer, until EndDoc; null: they go into a PDF
    bool m_hasDestination;
    int m_pageCount = 0;
};
