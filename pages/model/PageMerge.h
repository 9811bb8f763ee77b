#pragma once

#include "pages/model/MultiPageData.h"

// Brings into `file` what the user has changed in `shown` since he `found` it: setting by setting, and of the
// drawings one by one. All else stays as it is stored, whatever an address or an older copy shows in its place.
// `places` tells of each tab that is shown which one of those found it is; -1: it is new.
// Null when others have brought or taken away panes in the file since, so that the changes no longer find theirs.
std::shared_ptr<CMultiPageData> MergePageSets(const CMultiPageData& file, const CMultiPageData& found,
                                              const CMultiPageData& shown, const std::vector<int>& places);

// The same for the drawings of one tab, as it keeps them.
CString MergeDrawings(cstr stored, cstr found, cstr shown);

std::vector<std::shared_ptr<CPaneData>> GetAllTabs(const CMultiPageData& pages);

// The tabs of both, side by side, as `other` has them; none when their panes are others.
std::vector<std::pair<CPaneData*, CPaneData*>> PairTabs(const CMultiPageData& one, const CMultiPageData& other);
