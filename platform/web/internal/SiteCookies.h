// The cookies of all sites, and what they store for their scripts, with the user's logins, from one page of a site to
// its next: the process of a page ends when that is left. They are in memory only, until the user logs out. Main thread
// only.
#pragma once

#include <QUrl>

// Keeps a cookie that `site` has set, or deletes one that has expired. `text`: as in the header "Set-Cookie", with the
// domain. Ignores what the site may not set.
void KeepCookie(const QUrl& site, bool isTrusted, const QByteArray& text);
QByteArrayList CookiesOf(const QUrl& site, bool isTrusted);
void KeepStored(const QUrl& site, const QString& texts);  // `texts`: see EngineReport::Stored
QString StoredBy(const QUrl& site);
void ForgetCookies();  // and what was stored

// Names the server whose cookies hold the session's key. Only its trusted pages get or change them: a window for
// foreign pages can come to this server, too.
void SetSessionServer(const QUrl& server);
