// Only for sources of folders that link the library for transfers.
#pragma once

#include "platform/core/Owned.h"

#include <curl/curl.h>
#include <stop_token>

using HeaderList = Owned<curl_slist, curl_slist_free_all>;

// Runs a transfer as curl_easy_perform does, but a request of `stop` ends it at once: a closing window waits for that.
// Each transfer gets a new multi handle. A used one could have an old connection, which the library would try first.
inline CURLcode PerformTransfer(CURL* transfer, const std::stop_token& stop)
{
    constexpr int longestPollMs = 1000;
    curl_easy_setopt(transfer, CURLOPT_NOSIGNAL, 1L);
    curl_easy_setopt(transfer, CURLOPT_QUICK_EXIT, 1L);  // otherwise the end waits for a slow name look-up
    const Owned<CURLM, curl_multi_cleanup> multi(curl_multi_init());
    const std::stop_callback wakeUp(stop, [&] { curl_multi_wakeup(multi.get()); });
    curl_multi_add_handle(multi.get(), transfer);
    int count = 0;
    while (!stop.stop_requested() && curl_multi_perform(multi.get(), &count) == CURLM_OK && count > 0)
        curl_multi_poll(multi.get(), nullptr, 0, longestPollMs, nullptr);
    const CURLMsg* const end = curl_multi_info_read(multi.get(), &count);
    const CURLcode result = end ? end->data.result : CURLE_ABORTED_BY_CALLBACK;
    curl_multi_remove_handle(multi.get(), transfer);
    return result;
}
