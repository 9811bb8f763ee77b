#pragma once

#include "modules/spreadsheet/LiveFiles.h"
#include "platform/windows/Wnd.h"
#include "settings/spreadsheet/LiveLink.h"

struct NyDNotify;
struct VELS_NOTIFY;

// Updates the files of the live links while the user is logged in. Each time it writes the symbols that have waited
// longest, and not more of them than the settings allow.
class CMgrDde : public CWnd {
public:
    CMgrDde();
    ~CMgrDde() override;

    void StartSession();
    void EndSession();  // replaces the values in the files by "--" when the session ends

    // AddQuotes and AddBars make a link, and open the workbook for it.
    Result<> AddQuotes(cstr title, const std::vector<CString>& symbols, const std::vector<int>& fields);
    Result<> AddBars(cstr symbol, int frequency, int count);

protected:
    const MessageMap& Messages() const override { return s_messages; }
    static const MessageMap s_messages;

private:
    struct Sheet {
        LiveLink link;
        // The symbols in the link's file; null for those that do not exist today.
        std::vector<std::unique_ptr<CStockKey>> symbols;
    };

    // Messages
    void OnQuoteEvent(int event, const NyDNotify* notice);
    void OnTimer();

    Result<> Add(LiveLink link);
    void Open(LiveLink link);
    static TextTable TableOf(const Sheet& sheet);
    static CString FreeFileName(cstr title);

    std::vector<std::unique_ptr<Sheet>> m_sheets;
    // Symbols with new quotes that are not written yet, the oldest first.
    std::vector<std::pair<Sheet*, const CStockKey*>> m_changed;
    CLiveWriter m_writer;
};
