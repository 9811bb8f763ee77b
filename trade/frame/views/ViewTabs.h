#pragma once

#include "ui/tabs/VeltMainTab.h"
#include "ui/trade/ViewBase.h"

// A row of tabs with trade views. It creates and owns the views, which a definition lists in its sections "View-0",
// "View-1" ...
class CViewTabs : public CVeltMainTab {
public:
    ~CViewTabs() override;

    void AddTabs(IAttrSet& definition, int count);  // adds `count` tabs; their views are created later, by MakeView
    // Returns the tab's view, creating it at the first call. Null, with a line in the log, when the definition names no
    // view.
    CViewBase* MakeView(IAttrSet& definition, int index, CWnd& owner, CVeltViewInterface* host);
    void RemoveAll();

    CViewBase* GetView(int index) const;
    CViewBase* GetChosenView() const { return GetView(GetCurSel()); }
    std::vector<CViewBase*> GetViews() const;  // views created so far

    void StoreSettings(IAttrSet& definition) const;  // stores the chosen tab, and each view's settings
    void EnableDeal(cstr tsid, bool isOn);  // tells each view of a login (`isOn`) or logout, unless it knows already

private:
    std::map<int, std::unique_ptr<CViewBase>> m_views;
    std::set<CViewBase*> m_enabled;
};
