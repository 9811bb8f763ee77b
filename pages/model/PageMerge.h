#pragma once

#include "pages/model/MultiPageData.h"

// GetPartIds returns the numbers of all pages, panes and tabs in their order, and a 0 at the end of each page and pane.
std::vector<int> GetPartIds(const CMultiPageData& pages);
// Gives the pages, panes and tabs these numbers; does nothing unless `ids` fit the pages.
void SetPartIds(const CMultiPageData& pages, const std::vector<int>& ids);

// Activates the page, panes and tabs that are active in `shown`, as far as `pages` has them.
void ActivateSameParts(CMultiPageData& pages, const CMultiPageData& shown);

// Returns `file` with the settings that the user has changed between `found` and `shown`. All other settings, and the
// drawings, stay as in the file. Null when panes were added or removed on both sides, or when one side has removed what
// was changed on the other.
std::shared_ptr<CMultiPageData> MergePageSets(const CMultiPageData& file, const CMultiPageData& found,
                                              const CMultiPageData& shown);

std::vector<std::shared_ptr<CPaneData>> GetAllTabs(const CMultiPageData& pages);

// Pairs the tabs that are in both sets, even if they were moved.
std::vector<std::pair<CPaneData*, CPaneData*>> PairTabs(const CMultiPageData& one, const CMultiPageData& other);
