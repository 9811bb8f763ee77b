#include "services/UserProfile.h"
#include "app/settings/Config.h"
#include "modules/utility/Cipher.h"
#include "tests/support/Testing.h"

TEST_CASE("a password that an earlier version stored readable is taken over, and encrypted at once")
{
    const CFreshDataFolder data;
    const std::pair<const char*, const char*> passwords[] = {{"Password", "PasswordEnc"},
                                                             {"TradePWD", "TradePWDEnc"},
                                                             {"TradePIDPWD", "TradePIDPWDEnc"},
                                                             {"AuthPwd", "AuthPwd"}};
    for (const auto& [former, name] : passwords) {
        CAPTURE(former);
        GetUserReg().Save("Settings", former, Base64Enc("it's <secret>"));
        CHECK(LoadSecretSetting(name) == "it's <secret>");
        CHECK(GetUserReg().Load("Settings", former, "") != Base64Enc("it's <secret>"));
        CHECK(LoadSecretSetting(name) == "it's <secret>");
    }
}
