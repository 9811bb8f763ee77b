#pragma once

#include "platform/core/String.h"

namespace pugi {
class xml_node;
}

// The texts in which a broker's plug-in says what trade windows and menus there are. Each is empty when the service
// has none, or a damaged one. An empty service id means the active service.
class CLayoutBuilder {
public:
    enum class MenuForm { CommandBar, Popups };

    static CString GetTradeViewSetXML(cstr tsid);  // "TarnConfig" with "TradeViewSet" elements
    static CString GetTradeBookXML(cstr tsid);     // "TarnConfig" with one "GroupDoc"

    // "TradeMenu2007" or "TradeMenu", without the items that lead to groups which the SupportTrade bits do not offer.
    static CString GetMenuXML(int supportTrade, cstr tsid, MenuForm form);

    // Changes the class names and the number of views below `root` to those of the program's edition.
    static void NameEditionViews(pugi::xml_node root);

    static bool IsGroupOffered(int groupId, int supportTrade);
};
