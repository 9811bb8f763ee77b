#pragma once

#include "pages/config/MenuConfig.h"

// Lists the pages and links in a folder and its subfolders as menu entries. Their addresses are paths with macros.
std::vector<MenuEntry> ListPagesOfFolder(const Path& folder);
