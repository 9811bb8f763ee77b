// The pages through which the client keeps a user's lists in the cloud: /cloud/1 for watch lists, /cloud/4 for alerts.
// "/history" lists the stored copies.
#include "simulator/content/Page.h"
#include "simulator/content/cloud/CloudShelf.h"
#include "simulator/control/ServiceContext.h"

namespace Content {
namespace {

constexpr const char* plainText = "text/plain; charset=utf-8";
constexpr int statusSeeOther = 303, statusNotModified = 304, statusNotFound = 404, statusChanged = 412,
              statusNoRoom = 507, statusUnavailable = 503;

CString Quoted(cstr tag)
{
    return "\"" + tag + "\"";
}

Values TagHeader(const Request& request, cstr tag)
{
    const bool isWeak = request.sources.context.habits.Has(Habit::WeakTags);
    return {{"ETag", (isWeak ? "W/" : "") + Quoted(tag)}};
}

template <int fileType>
Reply List(const Request& request)
{
    CCloudShelf& shelf = request.sources.cloud;
    if (shelf.TakeFault())
        return {"", plainText, statusUnavailable};
    if (request.method == "PUT" && request.sources.context.habits.Has(Habit::RedirectedUploads))
        return {"", plainText, statusSeeOther, {{"Location", "/cloud/1/history"}}};
    if (request.method == "PUT") {
        CString known = request.Header("If-Match"), tag;
        known.Remove('"');
        const CCloudShelf::Outcome outcome = shelf.Put(request.user, fileType, known, request.body, tag);
        if (outcome != CCloudShelf::Outcome::Stored)
            return {"", plainText, outcome == CCloudShelf::Outcome::Changed ? statusChanged : statusNoRoom};
        return {.type = plainText, .headers = TagHeader(request, tag)};
    }
    const std::optional<CCloudShelf::Copy> copy = shelf.Get(request.user, fileType, request.Get("tag"));
    if (!copy)
        return {"", plainText, statusNotFound};
    if (request.Header("If-None-Match").ends_with(Quoted(copy->tag)))
        return {.type = plainText, .status = statusNotModified, .headers = TagHeader(request, copy->tag)};
    return {.body = copy->content, .type = "text/xml; charset=utf-8", .headers = TagHeader(request, copy->tag)};
}

template <int fileType>
Reply History(const Request& request)
{
    if (request.sources.cloud.TakeFault())
        return {"", plainText, statusUnavailable};
    return {Join(request.sources.cloud.History(request.user, fileType), "\n"), plainText};
}

const Page pages[] = {
    {"/cloud/1", Access::Login, List<1>},
    {"/cloud/4", Access::Login, List<4>},
    {"/cloud/1/history", Access::Login, History<1>},
    {"/cloud/4/history", Access::Login, History<4>},
};

}  // namespace
}  // namespace Content
