#pragma once

#include "modules/lists/ListID.h"

// The lists that a user can choose from, in two levels.
struct ListCategory {
    CString name;
    std::vector<CListID> lists;  // with their names
};

enum class Rankings { No, Yes };

// The user's lists first, then holdings and the market's categories, as far as they have lists.
std::vector<ListCategory> GetListCategories(const CVELSymbolListMgr& lists, Rankings rankings);

// ListPlace: -1 means nowhere. A list that has gone may still have its category.
struct ListPlace {
    int category = -1;
    int list = -1;
};
ListPlace FindListPlace(const std::vector<ListCategory>& categories, const CVELSymbolListMgr& lists, const CListID& id);
