/*
 * Checks and decodes parts of web addresses, and lists the machine's network adapters, with Qt
 * doing the parsing and the system queries.
 */
#include "modules/utility/NetUtil.h"

#include "modules/utility/TextUtil.h"

#include <QNetworkInterface>
#include <QUrl>

bool CNetUtil::IsValidUrl(cstr text)
{
    const QUrl url(QString::fromStdString(text), QUrl::StrictMode);
    return url.isValid() && (url.scheme() == "http" || url.scheme() == "https") && !url.host().isEmpty();
}

CString UrlEncode(std::string_view text)
{
    return QByteArray(text.data(), std::ssize(text)).toPercentEncoding().toStdString();
}

CString CUrlEncoder::Decode(CString text)
{
    // Blanks come first: after decoding, a "+" that was sent as "%2B" would be turned into a
    // blank, too.
    text.Replace('+', ' ');
    return QByteArray::fromPercentEncoding(QByteArray::fromStdString(text)).toStdString();
}

std::optional<CString> GetQueryValue(std::string_view query, std::string_view name)
{
    // Splits before decoding, so that an encoded "%26" inside a value doesn't end it. The first
    // pair with the name wins, names are compared undecoded, and a name without "=" gives an empty
    // value.
    for (cstr pair : Split(query, '&')) {
        if (GetSubstringBefore(pair, "=") == name)
            return CUrlEncoder::Decode(GetSubstringAfter(pair, "="));
    }
    return std::nullopt;
}

std::vector<NetworkAdapter> CNetUtil::GetNetworkAdapters()
{
    std::vector<NetworkAdapter> adapters;
    for (const QNetworkInterface& adapter : QNetworkInterface::allInterfaces()) {
        const auto addresses = adapter.addressEntries();
        const bool isUp = adapter.flags() & QNetworkInterface::IsUp;
        // An adapter without an address is left out, so addresses[0] exists.
        if (isUp && !(adapter.flags() & QNetworkInterface::IsLoopBack) && !addresses.empty())
            adapters.push_back({adapter.hardwareAddress().toStdString(), addresses[0].ip().toString().toStdString()});
    }
    return adapters;
}

CString CVelcUtil::GetLocalIP()
{
    const std::vector<NetworkAdapter> adapters = GetNetworkAdapters();
    return adapters.empty() ? CString() : adapters.front().ipAddress;
}
