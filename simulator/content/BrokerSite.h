#pragma once

#include "simulator/content/Html.h"

namespace Content {

// A page of the embedded broker's site, under its name and links.
Reply SitePage(cstr title, const Html& body);

}  // namespace Content
