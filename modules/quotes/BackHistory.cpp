/*
 * Prepares and runs the loading of history in advance. NyDNewBackHistObj picks the symbols that
 * fit the task and still lack history; the caller then passes each index of the list to
 * NyDBackHistExec, which loads one symbol per call.
 */
#include "modules/quotes/BackHistory.h"

#include "modules/quotes/Directory.h"
#include "modules/quotes/QuoteModule.h"

BackHistObj NyDNewBackHistObj(const BackHistTask& task)
{
    const std::optional<BarLength> length = BarLengthOf(task.frequency);
    // An unknown frequency gives an empty list, so NyDBackHistExec returns FALSE for every index.
    if (!length)
        return {};
    const std::vector<CString> subTypes = SplitSymbols(task.subTypes);
    const auto belongs = [&](const BaseAttr& attr) {
        return attr.exchange == task.exchange && attr.type == task.symbolType
               && (task.subTypes.empty() || std::ranges::count(subTypes, std::to_string(attr.subType)) > 0);
    };

    BackHistObj download{task.dataType, *length};
    for (const SharedAttr& attr : NyDGetAllBaseAttrs()) {
        // The feed is asked only about symbols that have passed the cheaper test.
        if (belongs(*attr) && AskFeed(&IQuoteFeed::LacksHistory, attr->handle, task.dataType, *length, CString()))
            download.items.push_back(attr->handle);
    }
    return download;
}

BOOL NyDBackHistExec(const BackHistObj& download, int item)
{
    if (item < 0 || item >= std::ssize(download.items) || download.stop.stop_requested())
        return FALSE;
    return TellFeed(&IQuoteFeed::FetchHistory, download.items[item], download.dataType, download.length,
                    download.stop.get_token());
}
