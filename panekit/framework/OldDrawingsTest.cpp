/*
 * Converts one sample for versions 105, 114 and 115, which need both changes, only the area
 * change, and none.
 */
#include "panekit/framework/OldDrawings.h"

#include "tests/support/Testing.h"

TEST_CASE("drawings of old pages get today's tool numbers and area names")
{
    // "137,2," merely contains the old area name, and "[cut" has no "]"; both must survive.
    const CString store = "[2330.TW]2:2:8|12:37,2,0,0:8[2317.TW]3:137,2,0,0:8[cut";
    CHECK(UpgradeDrawings(store, 105) == "[2330.TW]12:2:8|11:37,1,0,0:8[2317.TW]2:137,2,0,0:8[cut");
    CHECK(UpgradeDrawings(store, 114) == "[2330.TW]2:2:8|12:37,1,0,0:8[2317.TW]3:137,2,0,0:8[cut");
    CHECK(UpgradeDrawings(store, 115) == store);
    CHECK(UpgradeDrawings("", 105) == "");
}
