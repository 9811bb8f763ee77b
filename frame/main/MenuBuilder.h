#pragma once

#include "frame/main/CommandTable.h"
#include "pages/config/MenuConfig.h"
#include "platform/menus/Menu.h"

// Turns configured entries into menu items for the user who is logged in, and enters each item's address in a table.
class CMenuBuilder {
public:
    explicit CMenuBuilder(CCmdMgr& table)
        : m_table(table)
    {
    }

    // Appends menu items for the entries, and registers their page numbers and titles.
    void AppendEntries(CMenu& menu, const std::vector<MenuEntry>& entries);

    // Appends the links of a configured map. A link with "popup" becomes a sub-menu with the links of another map, such
    // as "module://popup?1001".
    void AppendConfiguredMap(CMenu& menu, int mapId);

    // Appends the entries of the map `mapId`. An entry that links to another map becomes a sub-menu, or is left out if
    // that would be empty.
    void AppendMap(CMenu& menu, const std::vector<CVELMap>& maps, int mapId);

private:
    void AppendSubMenu(CMenu& menu, const MenuEntry& entry);
    void AppendItem(CMenu& menu, const MenuEntry& entry);
    void AppendSymbolGroups(CMenu& menu, const MenuEntry& entry);
    void AppendNewsProviders(CMenu& menu, cstr urlFormat);
    void AppendCommand(CMenu& menu, cstr url, cstr text, cstr prompt);

    CCmdMgr& m_table;
};
