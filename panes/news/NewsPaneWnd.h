#pragma once

#include "news/list/NewsGrid.h"
#include "news/ticker/MarqNews.h"
#include "news/ticker/TickerPaneWnd.h"
#include "panes/news/NewsDetailWnd.h"
#include "panes/news/NewsModeData.h"

// The news pane. It holds the headlines and keeps the focus; the keys go to the list or, after Space, to the text.
class CNewsPaneWnd : public CTickerPaneWnd {
public:
    CNewsPaneWnd();
    ~CNewsPaneWnd() override;

    void InitialUpdate() override;
    void ApplyModeData(CModeData* edited) override;
    void OnFontChanged() override;
    BOOL RunKeyCode(UINT key, BOOL& passOn) override;
    BOOL WantsToolKeys(MSG* message) override { return message->message == WM_CHAR && message->wParam == ' '; }
    BOOL CopyToClipboard() override { return m_detail.IsWindowVisible() && m_detail.CopySelection(); }
    std::unique_ptr<PrintedTable> PreparePrint() override;
    void ActivateDrawTools(BOOL active) override;
    BOOL PreTranslateMessage(MSG* message) override;

protected:
    TickerParts GetTickerParts() override;
    CString GetHeaderText() const override;
    void LayoutChildren() override;
    void PaintContent(CDC* dc) override;
    BOOL OnListSync(const CListID& list, cstr extra) override;
    const MessageMap& Messages() const override { return s_messages; }
    static const MessageMap s_messages;

private:
    // Messages
    int OnCreate(CREATESTRUCT* cs);
    void OnQuoteEvent(int event, const NyDNotify* notice);
    void OnListsChanged();
    void OnRefresh();
    void OnKeyDown(UINT key);
    void OnLButtonDown(UINT flags, CPoint point);
    void OnMouseMove(UINT flags, CPoint point);
    void OnLButtonUp();
    BOOL OnSetCursor(CWnd* under, UINT hitTest, UINT message);
    void OnHeadlineOpened(NMHDR* notice, LRESULT* result);
    void OnRowDoubleClicked();
    void OnSelectionChanged();
    void OnCloseDetail() { SetShowDetail(false); }

    // Headlines
    void Requery();
    CNewsCriteria MakeCriteria() const;
    void OnNewsUpdate();

    void ApplyDisplayType();
    void SetShowDetail(bool show);
    void OpenSelectedInDetail();
    void FocusDetail(bool isOn);
    CNewsModeData& Settings() const { return GetSettings<CNewsModeData>(); }

    CNewsArray m_news;
    std::unique_ptr<CStockList> m_symbols;  // the list whose news are shown; null: the pane shows all news

    CNewsGrid m_list;
    CNewsDetailWnd m_detail;
    CMarqNews m_ticker;
    CRect m_splitter;  // the splitter between list and text; empty unless both are shown
    bool m_isDetailFocused = false;
    bool m_wasOpen = false;  // true: the text of the headline clicked last was already open before that click
};
