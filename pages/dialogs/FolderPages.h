#pragma once

#include "pages/config/MenuConfig.h"

// The pages or links in a folder and those below it, as a menu would offer them. Their addresses are paths with macros.
std::vector<MenuEntry> ListPagesOfFolder(const Path& folder, cstr extension);
