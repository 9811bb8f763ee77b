#pragma once

#include "trade/frame/views/ViewTabs.h"

// A view that contains other views, one in each tab. The broker's layout gives the number of tabs as the view's
// "ViewData".
class CViewTabContainer : public CViewBase {
public:
    CViewTabContainer();

    int GetCurSel() const { return m_tabs.GetCurSel(); }
    void SetCurSel(int index);
    CViewBase* GetChosenView() const { return m_tabs.GetChosenView(); }
    CString GetChosenCaption() const { return m_tabs.GetItemCaption(GetCurSel()); }

    void DoPropExchange(IAttrSet& section) override;
    void StoreSettings(IAttrSet& section) override { m_tabs.StoreSettings(section); }
    void EnableDeal(cstr tsid, bool isOn) override { m_tabs.EnableDeal(tsid, isOn); }
    void ResetQuest() override;

protected:
    void SetViewData(DWORD count) override { m_count = static_cast<int>(count); }
    void DoActive(const DocViewSpecs& specs) override;
    BOOL OnInitDialog() override;
    const MessageMap& Messages() const override { return s_messages; }
    static const MessageMap s_messages;

private:
    void OnTabChosen();

    CViewTabs m_tabs;
    int m_count = 0;
    HWND m_activeView;
};
