#pragma once

#include "ui/tabs/MultiDocTabCtrl.h"

class CMultiPageData;
class CPageData;
class CPageViewWnd;

// The strip of a page view's tabs, the commands that change its pages, and their rotation.
class CPageTabs : public CCmdTarget {
public:
    explicit CPageTabs(CPageViewWnd& view)
        : m_view(view)
    {
    }

    BOOL Create();
    void Place(const CRect& rect);  // empty: hidden
    void Refresh();
    void ShowMenu(CPoint screenPoint);

    void SwitchPage(int index);
    void RotateToNextPage();
    void UpdateRotation();  // starts or stops the view's timer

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
