#pragma once

#include "pages/model/MultiPageData.h"

// Brings into `stored` what the user has changed in `shown` since he `found` it: setting by setting, and of the
// drawings share by share. All else stays as it is stored, whatever an address or an older copy shows in its place.
// Null when panes have come or gone in the file since, so that the changes no longer find theirs.
std::shared_ptr<CMultiPageData> MergePageSets(const CMultiPageData& stored, const CMultiPageData& found,
                                              const CMultiPageData& shown);

// The same for the drawings of one tab, as it keeps them.
CString MergeDrawings(cstr stored, cstr found, cstr shown);

// The tabs of both, side by side; none when they are laid out differently.
std::vector<std::pair<CPaneData*, CPaneData*>> PairTabs(const CMultiPageData& one, const CMultiPageData& other);
