// Menus, tool bars and accelerator tables as plain data.
#pragma once

#include "platform/core/String.h"
#include "platform/core/Types.h"

#include <optional>
#include <vector>

struct MenuItemTemplate {
    enum class Kind { Command, Separator, Popup };

    Kind kind = Kind::Command;
    UINT id = 0;   // the item's command; a sub-menu has an id only where code looks for it
    CString text;  // "&" marks the access key, "\t" comes before the shortcut
    std::vector<MenuItemTemplate> items;
};

// The top level of a menu. A context menu is its first sub-menu.
std::optional<std::vector<MenuItemTemplate>> LoadMenuTemplate(UINT id);

// The commands of a tool bar from left to right; 0 is a separator. The bar's caption is string `id`. A button's texts
// are the string with its command's number, and its picture is the icon with that number.
std::optional<std::vector<UINT>> LoadToolBarTemplate(UINT id);

struct AcceleratorTemplate {
    UINT key = 0;  // virtual key code
    bool control = false;
    bool shift = false;
    bool alt = false;
    UINT command = 0;
};

std::optional<std::vector<AcceleratorTemplate>> LoadAcceleratorTemplate(UINT id);
