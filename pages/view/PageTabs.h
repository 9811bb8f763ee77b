#pragma once

#include "ui/tabs/MultiDocTabCtrl.h"

class CMultiPageData;
class CPageData;
class CPageViewWnd;

// The tabs of a page view, with the commands and the timer that change the page.
class CPageTabs : public CCmdTarget {
public:
    explicit CPageTabs(CPageViewWnd& view)
        : m_view(view)
    {
    }

    BOOL Create();
    void Place(const CRect& rect);  // places the tabs in `rect`; if that is empty they are hidden
    void Refresh();
    void ShowMenu(CPoint screenPoint);

    void SwitchPage(int index);
    void RotateToNextPage();
    void UpdateRotation();  // starts or stops the timer that turns the pages

protected:
    const MessageMap& Messages() const override { return s_messages; }
    static const MessageMap s_messages;

private:
    // Commands
    void OnNextPage();
    void OnInsertBlank();
    void OnInsertFile();
    void OnReorder();
    void OnDelete();
    void OnRename();
    void OnShowTabs();
    void OnSetRotation();
    void OnUpdateCommand(CCmdUI* item);

    bool IsEnabled(UINT command) const;
    CMultiPageData& Pages() const;
    void InsertAfterActive(std::vector<std::shared_ptr<CPageData>> pages);
    void Changed();

    CPageViewWnd& m_view;
    CMultiDocTabCtrl m_strip;
};
