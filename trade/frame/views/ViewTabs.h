#pragma once

#include "ui/tabs/VeltMainTab.h"
#include "ui/trade/ViewBase.h"

// A strip of tabs that makes and owns the trade views of the sections "View-0", "View-1" ... of a definition.
class CViewTabs : public CVeltMainTab {
public:
    ~CViewTabs() override;

    void AddTabs(IAttrSet& definition, int count);  // makes no views yet
    // The tab's view, made now if it was not yet. Null, and a line in the log, when the definition names none.
    CViewBase* MakeView(IAttrSet& definition, int index, CWnd& owner, CVeltViewInterface* host);
    void RemoveAll();

    CViewBase* GetView(int index) const;
    CViewBase* GetChosenView() const { return GetView(GetCurSel()); }
    std::vector<CViewBase*> GetViews() const;  // views that have been made

    void StoreSettings(IAttrSet& definition) const;  // stores the chosen tab, and each view's settings
    void EnableDeal(cstr tsid, bool isOn);           // tells the views to which that is news

private:
    std::map<int, std::unique_ptr<CViewBase>> m_views;
    std::set<CViewBase*> m_enabled;
};
