#pragma once

#include "platform/printing/PrintedTable.h"
#include "platform/printing/Printing.h"
#include "platform/printing/SheetFrame.h"

// The tables of a trade view as they are when this is made; what is reported while the user chooses a printer is not
// in them. Their title names the account and the filters that the view is set to, and the time.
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
    std::optional<CSheetFrame> m_frame;  // fits the paper in use, like m_sheets
    std::vector<CTableSheets> m_sheets;  // the sheets of each table
};
