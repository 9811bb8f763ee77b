#include "platform/web/internal/SiteCookies.h"

#include "platform/drawing/internal/QtBridge.h"
#include "platform/web/WebFetch.h"

#include <QNetworkCookie>
#include <QNetworkCookieJar>

namespace {

// The limits of other browsers. A page that has taken over its process can set cookies without end.
constexpr qsizetype MOST_COOKIES = 3000, MOST_BYTES = 5000;

struct CCookieJar : QNetworkCookieJar {
    using QNetworkCookieJar::allCookies;
    using QNetworkCookieJar::setAllCookies;
    using QNetworkCookieJar::validateCookie;
};

// By port, which a cookie doesn't name: any program may listen at another port of the content server's host.
std::map<std::pair<int, bool>, CCookieJar> s_cookies;
std::map<CString, QString> s_stored;  // by scheme, host and port
QUrl s_sessionServer;

int PortOf(const QUrl& site)
{
    return site.port(site.scheme() == "https" ? 443 : 80);
}

CCookieJar& JarOf(const QUrl& site, bool isTrusted)
{
    const bool isOfSession =
        isTrusted && site.host() == s_sessionServer.host() && PortOf(site) == PortOf(s_sessionServer);
    return s_cookies[{PortOf(site), isOfSession}];
}

}  // namespace

void KeepCookie(const QUrl& site, bool isTrusted, const QByteArray& text)
{
    CCookieJar& jar = JarOf(site, isTrusted);
    if (text.size() > MOST_BYTES)
        return;
    for (const QNetworkCookie& cookie : QNetworkCookie::parseCookies(text)) {
        // setCookiesFromUrl would give a cookie of one host to all servers below it.
        if (cookie.domain() == site.host())
            jar.insertCookie(cookie);
        else
            jar.setCookiesFromUrl({cookie}, site);
    }
    if (const QList<QNetworkCookie> all = jar.allCookies(); all.size() > MOST_COOKIES)
        jar.setAllCookies(all.last(MOST_COOKIES));
}

// Returns the cookies of all paths: an address can lead on to another path of its site.
QByteArrayList CookiesOf(const QUrl& site, bool isTrusted)
{
    const CCookieJar& jar = JarOf(site, isTrusted);
    QByteArrayList texts;
    for (const QNetworkCookie& cookie : jar.allCookies())
        if (jar.validateCookie(cookie, site) && (!cookie.isSecure() || site.scheme() == "https"))
            texts << cookie.toRawForm();
    return texts;
}

void KeepStored(const QUrl& site, const QString& texts)
{
    constexpr qsizetype mostLetters = 256 << 10;  // strangers could store without end
    s_stored[OriginOf(FromQt(site.toString()))] = texts.size() <= mostLetters ? texts : QString();
}

QString StoredBy(const QUrl& site)
{
    return s_stored[OriginOf(FromQt(site.toString()))];
}

void ForgetCookies()
{
    s_cookies.clear();
    s_stored.clear();
}

void SetSessionServer(const QUrl& server)
{
    s_sessionServer = server;
}
