#pragma once

#include "pages/model/MultiPageData.h"

// Returns the numbers by which pages, panes and tabs are recognised (partId), in their order, with a 0 after each page
// and each pane.
std::vector<int> GetPartIds(const CMultiPageData& pages);
// Gives all pages, panes and tabs the numbers that GetPartIds has returned. Does nothing if they do not fit.
void SetPartIds(const CMultiPageData& pages, const std::vector<int>& ids);

// Brings the same page, panes and tabs to the front as in `shown`, as far as `pages` has them.
void ActivateSameParts(CMultiPageData& pages, const CMultiPageData& shown);
// Shows the same symbols and lists as in `shown`, in all tabs that still have their window type.
void ShowSameSymbols(const CMultiPageData& pages, const CMultiPageData& shown);

// Returns `file` with what the user has changed on the page, which was `found` when he opened it and is `shown` now.
// Null if the panes in the file have changed so much that this is impossible.
std::shared_ptr<CMultiPageData> MergePageSets(const CMultiPageData& file, const CMultiPageData& found,
                                              const CMultiPageData& shown);

std::vector<std::shared_ptr<CPaneData>> GetAllTabs(const CMultiPageData& pages);

// Returns the tabs that are in both sets, in pairs, even if they were moved.
std::vector<std::pair<CPaneData*, CPaneData*>> PairTabs(const CMultiPageData& one, const CMultiPageData& other);
