// The twenty pages that the user keeps at hand, in CommonPage.xml of the user's data folder.
#pragma once

#include "platform/core/String.h"

#include <array>

struct CommonPage {
    CString url;
    CString name;
};

using CommonPages = std::array<CommonPage, 20>;  // a page without its address or its name is empty

CommonPages LoadCommonPages();
bool SaveCommonPages(const CommonPages& pages);
