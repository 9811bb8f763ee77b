#pragma once

#include "news/text/NewsPage.h"
#include "ui/html/VELHtmlCtrl.h"

// Shows the text of one headline, which may arrive later. A right click on a symbol opens its menu. Web links open in a
// browser.
class CNewsHtml : public CVELHtmlCtrl {
public:
    BOOL Create(CWnd* parent, UINT id);

    void SetLook(NewsPageLook look);
    void ShowNews(NewsItemPtr item);  // shows the text of the headline; null shows an empty page
    const NewsItemPtr& GetItem() const { return m_item; }
    cstr GetText() const { return m_text; }  // the headline's text as HTML; empty until it has come

    void Mail();  // hands the text to the user's mail program

    std::function<void(cstr id)> m_onSymbolClicked;

protected:
    void OnLinkClicked(const WebLink& link) override;
    const MessageMap& Messages() const override { return s_messages; }
    static const MessageMap s_messages;

private:
    // Messages
    void OnDestroy();
    void OnQuoteEvent(int event, const NyDNotify* notice);
    void OnRButtonUp(UINT flags, CPoint point);

    void Render();

    NewsPageLook m_look;
    NewsItemPtr m_item;
    CString m_text;
};
