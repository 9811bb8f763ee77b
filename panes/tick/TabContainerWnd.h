#pragma once

#include "panes/tick/TickChildWnd.h"
#include "ui/tabs/DurezuTabCtrl.h"

// A view that shows one of several others, with a strip of tabs below to choose it. A view is created when its tab is
// first chosen, and only the chosen one gets events.
class CTabContainerWnd : public CTickChildWnd {
public:
    struct Slot {
        int kind;  // the control id that the view gets
        CString caption;
        std::function<std::unique_ptr<CTickChildWnd>()> make;
    };

    void SetSlots(std::vector<Slot> slots);  // call it before the window is created
    void SelectTab(int tab);                 // if there is no such tab, chooses the nearest

    int GetCurrentTab() const { return m_currentTab; }

    void OnSymbolChanged() override;
    void OnShowContent(bool shown) override;
    void OnNyDDataNotify(int event, const NyDNotify& notice, bool changed) override;
    void OnFontChanged() override;
    void OnColorSetChanged() override;
    void SyncCursorTick(int trade) override;
    CToolPaneBase* GetToolView() override { return m_viewInSight ? m_viewInSight->GetToolView() : nullptr; }

protected:
    void Draw(CDC&) override {}  // does nothing, because m_viewInSight and the tabs cover the whole window
    const MessageMap& Messages() const override { return s_messages; }
    static const MessageMap s_messages;

private:
    // Messages
    int OnCreate(CREATESTRUCT* cs);
    void OnSize(UINT /*type*/, int /*cx*/, int /*cy*/) { Arrange(); }
    void OnTabChosen();

    void Arrange();
    // returns the view of the current tab, and makes it if needed; null: that failed
    CTickChildWnd* ProvideCurrentView();
    void ShowOnly(CTickChildWnd* view);

    std::vector<Slot> m_slots;
    std::vector<std::unique_ptr<CTickChildWnd>> m_views;  // the view of each slot; null until its tab is first chosen
    CTickChildWnd* m_viewInSight = nullptr;
    CDurezuTabCtrl m_tabs;
    int m_currentTab = 1;
    bool m_isShown = false;
};
