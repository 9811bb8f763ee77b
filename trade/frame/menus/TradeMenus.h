#pragma once

#include "platform/menus/Menu.h"
#include "platform/windows/CmdTarget.h"
#include "ui/trade/ViewHost.h"

class CTradeDesk;

namespace pugi {
class xml_node;
}

// The menus that the active service's plug-in defines, and what their items do.
class CTradeMenus : public CCmdTarget {
public:
    static constexpr UINT FIRST_ITEM = 9780, LAST_ITEM = 9979, WEB_LOGIN = 9980;

    explicit CTradeMenus(CTradeDesk& desk)
        : m_desk(desk)
    {
    }

    // Replaces the trade placeholders of a menu bar that was just loaded from its resource.
    void FillMenuBar(CMenu& bar);

protected:
    const MessageMap& Messages() const override { return s_messages; }
    static const MessageMap s_messages;

private:
    // What a menu item opens: a view of a group, or without a group a command of the frame or a page of the broker.
    struct Item {
        TradeViewLocation view;
        CString parameter;
        int footerId = -1;
        CString handlerClass;
    };

    void OnItem(UINT command);
    void OnWebLogin();
    void OnUpdateWebLogin(CCmdUI* item);

    CMenu BuildMenuControls(pugi::xml_node parent);
    CMenu BuildSection(pugi::xml_node section);
    CMenu BuildTradeMenu(pugi::xml_node definition);
    void AppendLeaf(CMenu& menu, pugi::xml_node leaf);

    CTradeDesk& m_desk;
    std::vector<Item> m_items;  // index: the item's command minus FIRST_ITEM
};
