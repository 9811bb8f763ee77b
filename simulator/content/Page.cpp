#include "simulator/content/Page.h"

#include "simulator/content/Html.h"

namespace Content {
namespace {

constexpr int statusUnauthorized = 401;

struct Route {
    CString path;
    Values items;
    Access access;
    Page::Handler handler;

    bool Fits(const Request& request) const
    {
        const bool isPath = path.ends_with('*') ? StartsWithNoCase(request.path, path.Left(path.GetLength() - 1))
                                                : EqualsNoCase(request.path, path);
        return isPath && std::ranges::all_of(items, [&](const auto& item) {
                   return EqualsNoCase(request.Get(item.first), item.second);
               });
    }

    auto Rank() const { return std::pair(path.size(), items.size()); }
};

std::vector<Route>& Routes()
{
    static std::vector<Route> routes;
    return routes;
}

CString ValueOf(const Values& values, std::string_view name)
{
    const auto found = values.find(name);
    return found == values.end() ? CString() : found->second;
}

}  // namespace

CString Request::Get(std::string_view name) const
{
    return ValueOf(query, name);
}

CString Request::Header(std::string_view name) const
{
    return ValueOf(headers, name);
}

CString Request::With(std::string_view name, cstr value) const
{
    Values items = query;
    items[name] = value;
    std::erase_if(items, [](const auto& item) { return item.second.empty(); });
    return Address(path, items);
}

Page::Page(cstr pattern, Access access, Handler handler)
{
    const std::vector<CString> parts = Split(pattern, '?');
    Route& route = Routes().emplace_back(Route{parts[0], {}, access, handler});
    for (cstr item : Split(parts.size() > 1 ? parts[1] : CString(), '&'))
        route.items[item.Left(item.Find('='))] = item.Mid(item.Find('=') + 1);
}

Reply Answer(const Request& request)
{
    const Route* best = nullptr;
    for (const Route& route : Routes()) {
        if (route.Fits(request) && (!best || route.Rank() > best->Rank()))
            best = &route;
    }
    if (!best)
        return NoData();
    if (best->access == Access::Login && request.user.empty())
        return {.body = Document("尚未登入", Paragraph("請先登入。")).body, .status = statusUnauthorized};
    return best->handler(request);
}

Reply NoData()
{
    return Document("尚無資料", Paragraph("尚無資料"));
}

}  // namespace Content
