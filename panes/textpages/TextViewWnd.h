#pragma once

#include "pages/view/ChildViewWnd.h"
#include "protocol/feed/History.h"

class CStockKey;
struct NyDNotify;

// Shows a page of text from the quote service, where each page has a symbol. The document's address names the first
// page.
class CTextViewWnd : public CChildViewWnd {
public:
    CTextViewWnd();
    ~CTextViewWnd() override;

    void InitialUpdate() override;
    CString GetPlace() const override { return m_pageSymbol; }
    void ReturnToPlace(cstr place) override { Subscribe(place); }

protected:
    virtual void CreateContent() = 0;
    virtual void Redisplay() = 0;  // shows the text anew; called when the page or the colours have changed

    void Subscribe(cstr pageSymbol);
    std::optional<FixPage> GetPage() const;

    const MessageMap& Messages() const override { return s_messages; }
    static const MessageMap s_messages;

    // Messages
    void OnQuoteEvent(int event, const NyDNotify* notice);

private:
    void OnDestroy();
    void OnRefresh() { Subscribe(CString(m_pageSymbol)); }
    void OnColorSetChanged() { Redisplay(); }

    CString m_pageSymbol;
    std::unique_ptr<CStockKey> m_symbol;
};

constexpr UINT IDS_NO_TEXT_PAGE = 46813;  // 讀取設定檔
