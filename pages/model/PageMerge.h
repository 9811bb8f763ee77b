#pragma once

#include "pages/model/MultiPageData.h"

// GetPartIds: the numbers of all pages, panes and tabs, in their order; 0 ends a page or pane.
std::vector<int> GetPartIds(const CMultiPageData& pages);
void SetPartIds(const CMultiPageData& pages, const std::vector<int>& ids);  // does nothing if `ids` are of other parts

// Puts the page, panes and tabs in front that are so in `shown`, as far as they are there.
void ActivateSameParts(CMultiPageData& pages, const CMultiPageData& shown);

// Brings into `file` what the user has changed in `shown` since he `found` it, setting by setting. All else stays as it
// is stored, whatever an address or an older copy shows in its place, and so do the drawings.
// Null when both have got other panes since, or one has lost what was changed in the other.
std::shared_ptr<CMultiPageData> MergePageSets(const CMultiPageData& file, const CMultiPageData& found,
                                              const CMultiPageData& shown);

std::vector<std::shared_ptr<CPaneData>> GetAllTabs(const CMultiPageData& pages);

// The tabs that are in both sets, wherever they have moved.
std::vector<std::pair<CPaneData*, CPaneData*>> PairTabs(const CMultiPageData& one, const CMultiPageData& other);
