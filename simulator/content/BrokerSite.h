#pragma once

#include "simulator/content/Html.h"

namespace Content {

// A page of the embedded broker's site, with the broker's name and the site's links at the top.
Reply SitePage(cstr title, const Html& body);

}  // namespace Content
