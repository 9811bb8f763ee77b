// Limits for lists and column sets that come from somebody else: in a list file, with a page, or in a settings archive.
#pragma once

#include "platform/core/Types.h"

#include <pugixml.hpp>

constexpr std::size_t MAX_IMPORTED_LISTS = 1000;
constexpr std::size_t MAX_IMPORTED_ENTRIES = 10'000;  // of one list: each pane that shows it reads them all
constexpr UINT IDS_TOO_MUCH_IMPORTED = 21726;         // 自選股或欄位組合的內容太多，因此沒有匯入。

// Returns false when an import would leave the user with more than anybody has, or with entries that can be no symbol,
// separator or column. `root` is the root of SymbolList.xml or TitleList.xml as it would be afterwards.
bool IsWithinImportLimits(pugi::xml_node root);
