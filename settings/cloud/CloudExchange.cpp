/*
 * Brings a list on this machine and its copy in the cloud together, using entity tags to recognise
 * versions in the cloud and digests to recognise changes here. Each round first asks for the
 * cloud's list, then takes it, uploads the local one or merges the two. An upload is tied to the
 * tag just seen, so it cannot replace a version that arrived in between; in that case the round
 * starts again. Nothing is stored here: the caller keeps the returned tag as the base of its next
 * job.
 */
#include "settings/cloud/CloudExchange.h"

#include "platform/web/WebFetch.h"
#include "settings/cloud/ListMerge.h"

#include <openssl/sha.h>

namespace {

constexpr std::size_t MOST_BYTES = 8 << 20;
constexpr int MOST_TRIES = 3;
constexpr int HTTP_OK = 200, HTTP_CREATED = 201, HTTP_NO_CONTENT = 204, HTTP_NOT_MODIFIED = 304, HTTP_NOT_FOUND = 404,
              HTTP_CHANGED = 412;

Result<WebReply> Ask(const CloudJob& job, cstr condition, std::optional<std::string> content, std::stop_token stop)
{
    const bool puts = content.has_value();
    // without this header, servers take the upload for a web form, and refuse a long list
    const CString type = puts ? "Content-Type: text/xml\r\n" : "";
    // The statuses 304, 404 and 412 are answers that the callers tell apart, so any status is
    // accepted. job.headers comes without a final line break, which is therefore added here.
    return FetchFromWeb({.url = job.address,
                         .headers = job.headers + "\r\n" + type + condition,
                         .postData = std::move(content),
                         .puts = puts,
                         .takesAnyStatus = true},
                        MOST_BYTES, std::move(stop));
}

// Uploads the list, unless the one in the cloud has changed since `knownTag`. Then nothing is returned.
std::optional<CloudOutcome> Upload(const CloudJob& job, cstr knownTag, const std::stop_token& stop)
{
    // A list that is missing or damaged here is never uploaded, so it cannot replace a good one in
    // the cloud.
    if (!job.local)
        return job.kind == CloudJob::Kind::Upload ? CloudOutcome{CloudOutcome::Kind::NoneThere}
                                                  : CloudOutcome{CloudOutcome::Kind::Same, knownTag};
    const Result<WebReply> reply = Ask(job, "If-Match: " + (knownTag.empty() ? "\"\"" : knownTag), job.local, stop);
    if (reply && reply->status == HTTP_CHANGED)
        return std::nullopt;
    // Any other status, such as a redirection, counts as Failed, because it does not show that the
    // list was stored.
    const bool isStored =
        reply && std::ranges::count(std::array{HTTP_OK, HTTP_CREATED, HTTP_NO_CONTENT}, reply->status) > 0;
    return isStored ? CloudOutcome{CloudOutcome::Kind::Uploaded, reply->eTag} : CloudOutcome();
}

// Merges the list on this machine with the one in the cloud, by comparing both with the last version that they had in
// common. If the cloud no longer has that version, the result is a Conflict.
CloudOutcome MergeWithCloud(CloudJob job, WebReply reply, const std::stop_token& stop)
{
    CString tag = job.base.tag;
    // The tag goes into the address without its quotes: "abc" is asked for as ?tag=abc.
    tag.Remove('"');
    job.address += "?tag=" + tag;
    Result<WebReply> common = tag.empty() ? Result<WebReply>(WebReply()) : Ask(job, "", std::nullopt, stop);
    // Without a tag nothing is requested, and an empty common version is accepted only if no
    // digest was recorded either.
    const bool isKnown = common && common->status == HTTP_OK && (!tag.empty() || job.base.digest.empty());
    // TryOnce comes here only with a local list, so job.local can be dereferenced.
    std::optional<std::string> merged = isKnown ? MergeLists(common->body, *job.local, reply.body) : std::nullopt;
    // The tag is that of the cloud's list, also for a merged one, which has yet to be uploaded. A
    // Conflict carries the common version along, so that the lists can still be merged once the
    // user has named a winner.
    return merged ? CloudOutcome{CloudOutcome::Kind::Merged, reply.eTag, *std::move(merged)}
                  : CloudOutcome{CloudOutcome::Kind::Conflict, reply.eTag, std::move(reply.body),
                                 isKnown ? std::optional(std::move(common->body)) : std::nullopt};
}

// Returns nothing if the cloud's list changed between the question and the upload; the caller then
// has to ask again.
std::optional<CloudOutcome> TryOnce(const CloudJob& job, const std::stop_token& stop)
{
    using Kind = CloudOutcome::Kind;
    const bool isFree = job.kind != CloudJob::Kind::Sync;
    // A sync with a known base can be answered by 304 without content. Where there is no local
    // list or base, or the user chose the direction, the list is requested unconditionally.
    const bool wantsContent = isFree || !job.local || job.base.tag.empty();
    const CString known = wantsContent ? CString() : "If-None-Match: " + job.base.tag;
    Result<WebReply> reply = Ask(job, known, std::nullopt, stop);
    if (!reply)
        return CloudOutcome();
    const CString localDigest = job.local ? DigestOf(*job.local) : CString();
    switch (reply->status) {
    case HTTP_NOT_FOUND:
        if (!job.local)
            return CloudOutcome{Kind::Same};
        return job.kind == CloudJob::Kind::Download ? CloudOutcome{Kind::NoneThere} : Upload(job, "", stop);
    case HTTP_NOT_MODIFIED:
        // The cloud still has the base, so only this machine can have changed. With "one" as the
        // base and "two" here, "two" is uploaded.
        return localDigest == job.base.digest ? CloudOutcome{Kind::Same, job.base.tag} : Upload(job, reply->eTag, stop);
    case HTTP_OK: break;
    default: return CloudOutcome();
    }
    if (job.kind == CloudJob::Kind::Upload)
        return Upload(job, reply->eTag, stop);
    if (job.local && reply->body == *job.local)
        return CloudOutcome{Kind::Same, reply->eTag};
    if (job.kind == CloudJob::Kind::Sync && job.local && std::ranges::count(job.base.sent, DigestOf(reply->body)) > 0)
        return Upload(job, reply->eTag, stop);
    // True if taking the cloud's list loses no edit that the user wants to keep: he asked for it,
    // there is no list here, or the one here is still the base.
    const bool isOurs = job.kind == CloudJob::Kind::Download || !job.local || localDigest == job.base.digest;
    if (isOurs)
        return CloudOutcome{Kind::TakeCloud, reply->eTag, std::move(reply->body)};
    CloudOutcome outcome = MergeWithCloud(job, *std::move(reply), stop);
    // Without this upload, a server that sends its list also when it has not changed would have it merged forever.
    return outcome.kind == Kind::Merged && outcome.cloud == job.local ? Upload(job, outcome.tag, stop) : outcome;
}

}  // namespace

CString DigestOf(std::string_view content)
{
    std::array<unsigned char, SHA256_DIGEST_LENGTH> digest{};
    SHA256(reinterpret_cast<const unsigned char*>(content.data()), content.size(), digest.data());
    CString text;
    // Two digits per byte, so 10 becomes "0a" and the text has 64 characters. Without the padding,
    // different digests could give the same text.
    for (const unsigned char byte : digest)
        text += fmt::format("{:02x}", byte);
    return text;
}

CloudOutcome ExchangeWithCloud(const CloudJob& job, const std::stop_token& stop)
{
    for (int tries = 0; tries < MOST_TRIES; ++tries) {
        // Only an upload refused with 412 leads to another round; a failed request ends the
        // exchange at once. After the last round the default outcome, Failed, is returned.
        if (std::optional<CloudOutcome> outcome = TryOnce(job, stop))
            return *std::move(outcome);
    }
    return {};
}
