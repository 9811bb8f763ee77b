#pragma once

#include "modules/spreadsheet/LiveFiles.h"
#include "platform/windows/Wnd.h"
#include "settings/spreadsheet/LiveLink.h"

struct NyDNotify;
struct VELS_NOTIFY;

// Keeps the files of the live links fresh while the user is logged in. At each turn it takes the symbols that have
// changed, the oldest first, and no more than the settings allow.
class CMgrDde : public CWnd {
public:
    CMgrDde();
    ~CMgrDde() override;

    void StartSession();
    void EndSession();  // ends the session: leaves "--" in the cells

    // Opens the link's workbook.
    Result<> AddQuotes(cstr title, const std::vector<CString>& symbols, const std::vector<int>& fields);
    Result<> AddBars(cstr symbol, int frequency, int count);

protected:
    const MessageMap& Messages() const override { return s_messages; }
    static const MessageMap s_messages;

private:
    struct Sheet {
        LiveLink link;
        std::vector<std::unique_ptr<CStockKey>> symbols;  // null: unknown today
    };

    // Messages
    void OnQuoteEvent(int event, const NyDNotify* notice);
    void OnTimer();

    Result<> Add(LiveLink link);
    void Open(LiveLink link);
    static TextTable TableOf(const Sheet& sheet);
    static CString FreeFileName(cstr title);

    std::vector<std::unique_ptr<Sheet>> m_sheets;
    std::vector<std::pair<Sheet*, const CStockKey*>> m_changed;  // oldest first
    CLiveWriter m_writer;
};
