#pragma once

#include "modules/lists/ListID.h"

// A category of symbol lists, with all lists in it that the user can choose.
struct ListCategory {
    CString name;
    std::vector<CListID> lists;  // IDs of the lists, each with the list's name
};

enum class Rankings { No, Yes };

// GetListCategories returns first the user's own lists, then his holdings, then the market's categories. Categories
// without lists are left out.
std::vector<ListCategory> GetListCategories(const CVELSymbolListMgr& lists, Rankings rankings);

// ListPlace: the indexes of a category and a list in the result of GetListCategories; -1: not found. For a list that
// was deleted, FindListPlace may still find the category.
struct ListPlace {
    int category = -1;
    int list = -1;
};
ListPlace FindListPlace(const std::vector<ListCategory>& categories, const CVELSymbolListMgr& lists, const CListID& id);
