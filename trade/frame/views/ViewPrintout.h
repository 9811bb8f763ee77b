#pragma once

#include "platform/printing/PrintedTable.h"
#include "platform/printing/Printing.h"
#include "platform/printing/SheetFrame.h"

// Prints the tables of a trade view. Their contents are copied when this object is created, so later reports are not
// printed. The title names the account, the view's filters and the time.
class CViewPrintout final : public IPrintable {
public:
    static bool HasRows(CWnd& view);

    CViewPrintout(CWnd& view, cstr caption);

    const std::vector<PrintedTable>& GetTables() const { return m_tables; }

    BOOL OnPreparePrinting(CPrintInfo* info) override;
    void OnBeginPrinting(CDC* dc, CPrintInfo* info) override;
    void OnPrint(CDC* dc, CPrintInfo* info) override;

private:
    CString m_caption;
    std::vector<PrintedTable> m_tables;
    std::optional<CSheetFrame> m_frame;  // prints title, page number and time on each sheet, for the current paper size
    std::vector<CTableSheets> m_sheets;  // the pages of each table, made for the current paper size
};
