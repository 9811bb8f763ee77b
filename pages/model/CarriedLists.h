// A page file carries the user's lists and column sets that it shows, so that it is complete on another machine.
#pragma once

#include "modules/lists/SymbolListMgr.h"
#include "modules/lists/Title.h"

#include <pugixml.hpp>

class CMultiPageData;

// Writes the lists and column sets that the pages show. `root` is the element "Page", into which `pages` must have been
// saved already.
void WriteCarriedLists(const CMultiPageData& pages, pugi::xml_node root);

// Lists and column sets that page files bring along. Those of all pages of an import are stored at once, since each
// storing writes the user's whole file.
class CCarriedLists {
public:
    void Gather(pugi::xml_node root);  // takes what the user lacks
    Result<> AddToOwn();               // adds nothing when it would be too much

private:
    void GatherFromPage(pugi::xml_node page);

    std::vector<CSymbolList> m_lists;
    std::vector<CVELTitle> m_titles;
    std::set<CString, LessNoCase> m_listIds, m_titleIds;  // several pages may bring the same list
};
