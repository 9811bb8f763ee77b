// Limits for lists, column sets and alerts that come from somebody else: in a list file, with a page, in a settings
// archive, or from the cloud.
#pragma once

#include "platform/core/Types.h"

#include <pugixml.hpp>

constexpr std::size_t MAX_IMPORTED_LISTS = 1000;
constexpr std::size_t MAX_IMPORTED_ENTRIES = 10'000;  // of one list: each pane that shows it reads them all
constexpr std::size_t MAX_IMPORTED_ALERTS = 5000;     // all may go off at the same trade, which blocks the window
constexpr UINT IDS_TOO_MUCH_IMPORTED = 21726;         // 自選股或欄位組合的內容太多，因此沒有匯入。

// Returns false when an import would leave the user with more than anybody has, or with entries that can be no symbol,
// separator or column. `root` is the root of SymbolList.xml or TitleList.xml as it would be afterwards.
bool IsWithinImportLimits(pugi::xml_node root);

bool IsWithinAlertLimits(pugi::xml_node root);  // `root` is that of AlertList.xml
