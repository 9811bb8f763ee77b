// The twenty pages that the user keeps at hand, in CommonPage.xml of the user's data folder.
#pragma once

#include "platform/core/String.h"

#include <array>

struct CommonPage {
    CString url;
    CString name;
};

using CommonPages = std::array<CommonPage, 20>;  // entries without an address or a name count as empty

CommonPages LoadCommonPages();
bool SaveCommonPages(const CommonPages& pages);
