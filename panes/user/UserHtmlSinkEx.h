#pragma once

#include "panes/user/UserHtmlSink.h"
#include "platform/controls/Button.h"
#include "platform/controls/ListBox.h"

struct VELS_NOTIFY;

// The warrant search: a caption, a web page or the user's lists, and below them buttons that choose which. It can
// shrink its pane to a narrow column.
class CUserHtmlSinkEx : public CUserHtmlSink {
public:
    enum class Market { Taiwan, HongKong };

    explicit CUserHtmlSinkEx(Market market)
        : m_market(market)
    {
    }

    void SetLinkAddrs(cstr links) override;  // `links`: the addresses of the web pages, as "kind_address,kind_address"
    void NavigateToLink() override;
    void SetPaneValue(cstr name, cstr value) override;
    CString GetPaneValue(cstr name) override;
    INT_PTR OnToolHitTest(CPoint point, TOOLINFO* info) const override;

protected:
    void MoveHtmlCtrl(int cx, int cy) override;
    const MessageMap& Messages() const override { return s_messages; }
    static const MessageMap s_messages;

private:
    struct Shortcut {
        int id;
        UINT captionId;
        CString address;
    };

    // Messages
    int OnCreate(CREATESTRUCT* cs);
    void OnPaint();
    void OnLButtonDown(UINT flags, CPoint point);
    void OnLoginEvent(int kind, const VELS_NOTIFY* notice);
    void OnCollapse();

    // the address of the web page that is shown; empty while the user's lists are shown
    CString GetActiveItemUrl() const;
    CRect GetShortcutRect(int index) const;
    void FillLists();
    CString GetWarrantsOfChosenList() const;
    void SendChosenList();

    const Market m_market;
    std::vector<Shortcut> m_shortcuts;
    std::vector<CString> m_listIds;  // ids of the lists in the list box
    CString m_sentWarrants;
    CListBox m_lists;
    CButton m_collapse;
};
