// A page file carries the user's lists and column sets that it shows, so that it is complete on another machine.
#pragma once

#include <pugixml.hpp>

class CMultiPageData;

// Writes the lists and column sets that the pages show. `root` is the element "Page", into which `pages` must have been
// saved already.
void WriteCarriedLists(const CMultiPageData& pages, pugi::xml_node root);
void ImportCarriedLists(pugi::xml_node root);  // adds the lists that the user lacks
