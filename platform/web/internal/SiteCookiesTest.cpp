/*
 * Runs a table of single cookies through KeepCookie and CookiesOf. Each row names the site that
 * sets the cookie, the cookie's text and the site that asks, and says whether the cookie must come
 * back. ForgetCookies ends each row, so the rows share no state and can stand in any order.
 */
#include "platform/web/internal/SiteCookies.h"

#include <doctest/doctest.h>

TEST_CASE("a site gets only its own cookies, and can set no others")
{
    const struct {
        const char *setBy, *cookie, *askedBy;
        bool isGiven;
    } cases[] = {
        {"https://www.bank.com.tw/in", "a=1; path=/account", "https://www.bank.com.tw/", true},
        {"https://login.bank.com.tw/", "a=1; domain=.bank.com.tw", "https://www.bank.com.tw/", true},
        {"https://login.bank.com.tw/", "a=1", "https://www.bank.com.tw/", false},
        {"https://bank.com.tw/", "a=1; domain=bank.com.tw", "https://bank.com.tw/", true},
        {"https://bank.com.tw/", "a=1; domain=bank.com.tw", "https://blog.bank.com.tw/", false},
        {"https://evil.com.tw/", "a=1; domain=.com.tw", "https://www.bank.com.tw/", false},
        {"https://evil.com.tw/", "a=1; domain=www.bank.com.tw", "https://www.bank.com.tw/", false},
        {"https://www.bank.com.tw/", "a=1; secure", "http://www.bank.com.tw:443/", false},
        {"http://127.0.0.1:8001/", "a=1", "http://127.0.0.1:8002/", false},
        {"https://bank.com.tw/", "a=1; expires=Thu, 01 Jan 1970 00:00:00 GMT", "https://bank.com.tw/", false},
    };
    for (const auto& [setBy, cookie, askedBy, isGiven] : cases) {
        CAPTURE(setBy);
        CAPTURE(cookie);
        KeepCookie(QUrl(setBy), false, cookie);
        // Passes when exactly one side is true. The row set from port 8001 and asked from 8002 has
        // isGiven false, so its list must be empty.
        CHECK(CookiesOf(QUrl(askedBy), false).empty() != isGiven);
        ForgetCookies();
        CHECK(CookiesOf(QUrl(askedBy), false).empty());
    }
}
