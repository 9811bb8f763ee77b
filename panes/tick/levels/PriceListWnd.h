#pragma once

#include "panes/tick/board/TickScrollWnd.h"

// A list of prices that keeps the current price in its middle until the user scrolls away.
class CPriceListWnd : public CTickScrollWnd {
public:
    static constexpr UINT ID_FOLLOW = 7608;

    void OnSymbolChanged() override;

protected:
    // Returns the first row in view, and sets the scroll bar.
    int PlaceRows(int rowCount, int rowsInView, int currentRow);

    // false: the button can only make the list follow the current price again
    virtual bool CanStopFollowing() const { return true; }

    void OnContentShown(bool shown) override { CTickScrollWnd::OnContentShown(shown && m_needsScrollBar); }
    void CreateButtons() override;
    void ScrollTo(int position) override;
    const MessageMap& Messages() const override { return s_messages; }
    static const MessageMap s_messages;

private:
    void OnFollow();
    void SetFollowing(bool isFollowing);

    bool m_isFollowing = true;
    bool m_needsScrollBar = false;
    int m_topRow = 0;
};
