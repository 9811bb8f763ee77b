#pragma once

#include "platform/core/String.h"

// ForeignHostOf returns the host of a foreign page; empty for pages of the content server. The host must be shown to
// the user, since the page could pretend to be the broker's.
CString ForeignHostOf(cstr url);

// Returns a mark to show after the host of a foreign page that came over http, where anybody on the way can answer in
// its name; empty for others.
CString MarkOfPage(cstr url);

// The title to show for a page: without a title of its own, its address. For a page of a foreign site it begins with
// the host, or the end of a long one.
CString TitleOfPage(cstr url, cstr title);
