// What a page of the content server is given and answers. A page joins the server with one line in its source:
//
//     const Page page{"/pelmweb/velv1.aspx?c=12", Access::Login, BillFilter};
//
// Pages run on the server's threads. Quotes and history may be read at once; all else needs the context's lock.
#pragma once

#include "platform/core/String.h"

class CCloudShelf;
class CDataSeries;
class CDownloadShelf;
class CInstrumentTable;
class CLoginService;
class CPastDays;
class IQuoteFeed;
struct ServiceContext;

namespace Broker {
class CBroker;
}

namespace Content {

using Values = std::map<CString, CString, LessNoCase>;

struct Sources {
    ServiceContext& context;
    const CInstrumentTable& instruments;
    const CPastDays& past;
    const CDataSeries& series;
    const IQuoteFeed& feed;
    CLoginService& login;
    std::uint64_t seed;
    Broker::CBroker& broker;  // the broker, which needs no lock here: it locks by itself
    CDownloadShelf& downloads;
    CCloudShelf& cloud;
};

struct Request {
    const Sources& sources;
    CString method;
    CString path;
    Values query;  // the items of the address's query, and the fields of a posted form
    Values headers;
    std::string_view body;
    CString user;  // owner of the request's key; empty: nobody

    CString Get(std::string_view name) const;  // an item of the query; empty when absent
    CString Header(std::string_view name) const;
    // the address of this request with one item changed; an empty value removes the item
    CString With(std::string_view name, cstr value) const;
};

// Reply: what a page answers. The server itself adds "Content-Length" and serves a "Range" of the body.
struct Reply {
    std::string body;
    CString type = "text/html; charset=utf-8";
    int status = 200;
    Values headers;

    // lastModified: the time that is sent as "Last-Modified"; 0: none. A client needs it to go on with a broken
    // download.
    std::time_t lastModified = 0;
    std::optional<std::size_t> cutAfter = {};  // bytes after which the connection breaks
    bool ignoresRange = false;
};

enum class Access { Anyone, Login };

// Page: registers a handler for the addresses that match `pattern`, without regard to case. The path may end in "*". A
// request must have all query items of the pattern; the pattern with the most of them wins.
struct Page {
    using Handler = Reply (*)(const Request&);
    Page(cstr pattern, Access access, Handler handler);
};

Reply Answer(const Request& request);
Reply NoData();

}  // namespace Content
