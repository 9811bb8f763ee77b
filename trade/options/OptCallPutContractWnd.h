#pragma once

#include "modules/records/StockkeyPoolMgr.h"
#include "platform/windows/Wnd.h"
#include "trade/options/OptionModeData.h"

// The Greeks and values of one call and one put, below an option table. Its parent passes it the quote events.
class COptCallPutContractWnd : public CWnd {
public:
    void SetLayout(OptionDisplay display, const CFontSize& font);
    int GetNeededHeight() const;
    void SetContracts(cstr call, cstr put);  // shows the figures of these two contracts; "--" for an empty ID
    void ReloadSymbols();
    void OnQuoteEvent(int event, const NyDNotify* notice);

protected:
    const MessageMap& Messages() const override { return s_messages; }
    static const MessageMap s_messages;

private:
    // Messages
    void OnPaint();
    void OnLookChanged() { Invalidate(); }

    std::vector<CString> GetValueTexts(cstr symbol) const;

    OptionDisplay m_display = OptionDisplay::Both;
    CFontSize m_font;
    CString m_call;
    CString m_put;
    CString m_followed;  // symbols whose quotes are followed: the two options and their underlyings
    CStockkeyPoolMgr m_pool;
    CStockkeyPoolMgr::ListHandle m_list = m_pool.AddQuoteListWithData("");
};
