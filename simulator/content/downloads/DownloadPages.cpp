// Files to download, the list of components, and the announcements.
#include "simulator/content/Html.h"
#include "simulator/content/downloads/DownloadShelf.h"

namespace Content {
namespace {

Reply File(const Request& request)
{
    CDownloadShelf& shelf = request.sources.downloads;
    Reply reply{shelf.MakeFile(request.path.substr(request.path.rfind('/') + 1)), "application/octet-stream"};
    if (reply.body.empty())
        return {"", "text/plain", 404};
    const CDownloadShelf::Fault fault = shelf.TakeNextFault();
    if (fault.isSpoilt)
        reply.body[reply.body.size() / 2] ^= 1;
    reply.cutAfter = fault.cutAfter;
    reply.ignoresRange = fault.ignoresRange;
    reply.lastModified = shelf.FileTime();
    return reply;
}

Reply Components(const Request& request)
{
    return {request.sources.downloads.ComponentList(), "text/xml; charset=utf-8"};
}

Reply Messages(const Request& request)
{
    std::vector<Cells> rows;
    for (const CDownloadShelf::Message& message : request.sources.downloads.Messages())
        rows.push_back({message.title, fmt::format("{}/{} {}:{}", message.time.Mid(4, 2), message.time.Mid(6, 2),
                                                   message.time.Mid(8, 2), message.time.Mid(10, 2))});
    Html body = Heading("最新消息") + (rows.empty() ? Paragraph("目前沒有新的消息。") : Table({"標題", "時間"}, rows));
    for (cstr name : request.sources.downloads.ComponentFiles())
        body += Paragraph(Link("/download/" + name, name));
    return Document("最新消息", body);
}

const Page pages[] = {
    {"/download/*", Access::Anyone, File},
    {"/quorbit_pelm_aspx/kelowebInstallV2.aspx", Access::Anyone, Components},
    {"/notices", Access::Anyone, Messages},
};

}  // namespace
}  // namespace Content
