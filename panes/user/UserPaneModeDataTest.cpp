/*
 * Checks that a filter without a key gets one, and that pages keep their filters apart.
 */
#include "panes/user/UserPaneModeData.h"

#include <doctest/doctest.h>

TEST_CASE("each page of the searcher has its own filter, and an old one finds its page once")
{
    CUserPaneModeData data;
    data.m_linkAddr = "host/page?A=R&C=10";
    data.m_filterParam = "a";
    data.Validate();
    data.Validate();
    CHECK(data.m_filterParam == "A=R&C=10?a");

    data.SetFilterOf("host/page?A=R&C=1", "b");
    // This query is a prefix of the other, yet must get its own entry.
    data.SetFilterOf("host/page?A=R&C=10", "c");
    data.SetFilterOf("host/page?A=R&C=10", "");
    CHECK(data.m_filterParam == "A=R&C=10?c;A=R&C=1?b");
    CHECK(data.GetFilterOf("host/page?A=R&C=10") == "c");
    CHECK(data.GetFilterOf("host/page?A=R&C=21") == "");
}
