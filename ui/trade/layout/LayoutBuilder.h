#pragma once

#include "platform/core/String.h"

namespace pugi {
class xml_node;
}

// The XML texts in which a broker's plug-in describes trade windows and menus. A text is empty if the plug-in has none,
// or a damaged one. Without a service id, the functions use the active service.
class CLayoutBuilder {
public:
    enum class MenuForm { CommandBar, Popups };

    static CString GetTradeViewSetXML(cstr tsid);  // returns a "TarnConfig" with "TradeViewSet" elements
    static CString GetTradeBookXML(cstr tsid);     // returns a "TarnConfig" with one "GroupDoc"

    // The element "TradeMenu2007" or "TradeMenu", without items for groups that `supportTrade` does not include.
    static CString GetMenuXML(int supportTrade, cstr tsid, MenuForm form);

    // Replaces class names and numbers of views below `root` by those for the program's edition.
    static void NameEditionViews(pugi::xml_node root);

    static bool IsGroupOffered(int groupId, int supportTrade);
};
