#pragma once

#include "panes/tick/TickChildWnd.h"
#include "ui/tabs/DurezuTabCtrl.h"

// A view that holds several others in one place, with a strip of tabs below them. For hosts that lay out more regions
// than the tick pane does. A view is made when its tab is first chosen, and only the chosen one hears of changes.
class CTabContainerWnd : public CTickChildWnd {
public:
    struct Slot {
        int kind;  // the view's control id
        CString caption;
        std::function<std::unique_ptr<CTickChildWnd>()> make;
    };

    void SetSlots(std::vector<Slot> slots);  // call it before the window is created
    void SelectTab(int tab);                 // a tab that does not exist gives the nearest

    int GetCurrentTab() const { return m_currentTab; }

    void OnSymbolChanged() override;
    void OnShowContent(bool shown) override;
    void OnNyDDataNotify(int event, const NyDNotify& notice, bool changed) override;
    void OnFontChanged() override;
    void OnColorSetChanged() override;
    void SyncCursorTick(int trade) override;
    CToolPaneBase* GetToolView() override { return m_viewInSight ? m_viewInSight->GetToolView() : nullptr; }

protected:
    void Draw(CDC&) override {}  // views and strip cover all
    const MessageMap& Messages() const override { return s_messages; }
    static const MessageMap s_messages;

private:
    // Messages
    int OnCreate(CREATESTRUCT* cs);
    void OnSize(UINT /*type*/, int /*cx*/, int /*cy*/) { Arrange(); }
    void OnTabChosen();

    void Arrange();
    CTickChildWnd* ProvideCurrentView();  // null: it cannot be made
    void ShowOnly(CTickChildWnd* view);

    std::vector<Slot> m_slots;
    std::vector<std::unique_ptr<CTickChildWnd>> m_views;  // a view for each slot
    CTickChildWnd* m_viewInSight = nullptr;
    CDurezuTabCtrl m_tabs;
    int m_currentTab = 1;
    bool m_isShown = false;
};
