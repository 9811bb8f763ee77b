#pragma once

#include "pages/config/MenuConfig.h"

// Lists the pages or links in a folder and its subfolders as menu entries. Their addresses are paths with macros.
std::vector<MenuEntry> ListPagesOfFolder(const Path& folder, cstr extension);
