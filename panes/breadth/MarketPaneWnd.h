#pragma once

#include "modules/records/StockkeyPoolMgr.h"
#include "panekit/framework/PaneWnd.h"

class CMarketModeData;

// CMarketPaneWnd: the base of the panes that show a whole market. It subscribes the market's symbols only while the
// pane is in view. It also opens the context menu, and shows or hides the title.
class CMarketPaneWnd : public CPaneWnd {
public:
    static constexpr UINT ID_SHOW_TITLE = 7502;

    void InitialUpdate() override;
    void SetTabActive(BOOL active) override { SetInView(active); }
    void OnViewVisible(BOOL shown) override { SetInView(shown); }
    void ApplyModeData(CModeData* edited) override;
    void OnFontChanged() override { LayOut(); }

    // True while a menu or dialog is open. Panes must not turn their pages then, because the user's choice is for what
    // he saw when it opened.
    static bool IsMenuOpen() { return GetCapture() || GetInnermostModal(); }
    bool IsBareFullScreen();  // true: the full screen without tabs and scroll bars

protected:
    explicit CMarketPaneWnd(UINT menuId);

    virtual void CreateChildren() {}
    virtual void Subscribe() = 0;  // adds the symbols that the pane shows to the empty m_pool, and shows their values
    virtual void Unsubscribe() { m_pool.ClearPoolStockKey(); }
    // Called for each quote event, unless the symbols themselves have changed. `isMine`: a record in m_pool has
    // changed.
    virtual void OnMarketEvent(int event, const NyDNotify& notice, bool isMine) = 0;
    virtual void LayOut() { Invalidate(); }

    void Resubscribe();
    void Follow(cstr id, std::initializer_list<int> series);
    int GetTitleHeight() const;                 // the height of the title line; 0 while it is hidden
    COLORREF GetTitleColor(cstr symbol) const;  // the title's colour; grey when the user has no right to `symbol`

    const MessageMap& Messages() const override { return s_messages; }
    static const MessageMap s_messages;

    // Messages
    void OnContextMenu(CWnd* clicked, CPoint screenPoint);

    CStockkeyPoolMgr m_pool;

private:
    void OnQuoteEvent(int event, const NyDNotify* notice);
    void OnSize();
    void OnRefresh();
    void OnShowTitle();
    void OnUpdateShowTitle(CCmdUI* item);

    void SetInView(bool isInView);
    CMarketModeData& GetMarketSettings() const;

    UINT m_menuId;
    bool m_isInView = false;
};
