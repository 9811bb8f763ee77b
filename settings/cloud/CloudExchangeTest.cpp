/*
 * Runs syncs against an embedded content server and checks how each one ends. The steps form one
 * story: tags returned by earlier exchanges serve as bases for later ones, so they cannot be
 * reordered or left out singly.
 */
#include "settings/cloud/CloudExchange.h"

#include "modules/login/Login.h"
#include "simulator/content/ContentServer.h"
#include "simulator/host/EmbeddedServices.h"
#include "simulator/host/LoginHost.h"
#include "simulator/login/LoginService.h"
#include "tests/support/Testing.h"

TEST_CASE("the side that has changed wins, and where both have, they are merged or the user is asked")
{
    // Declared before the services, so that it is destroyed after them.
    const CFreshDataFolder folder;
    const auto services = CEmbeddedServices::Start({.settings = "Speed = 0"});
    const CString key = services->Login().Service().OpenSession("demo", [](SessionEnd, cstr) {});
    // Plays one sync of a machine with the given list and base. Further headers are appended to
    // the cookie line, so they must begin with a line break.
    const auto exchange = [&](std::optional<std::string> local, const CloudBase& base, cstr headers = "") {
        return ExchangeWithCloud({CloudFile::WatchLists, CloudJob::Kind::Sync,
                                  "http://" + services->ContentServer().Host() + "/cloud/1",
                                  "NyD-COOKIE: " + key + headers, base, std::move(local)},
                                 {});
    };
    using Kind = CloudOutcome::Kind;

    const CloudOutcome first = exchange("one", {});
    REQUIRE(first.kind == Kind::Uploaded);
    CHECK(exchange("one", {first.tag, DigestOf("one")}).kind == Kind::Same);
    const CloudOutcome newMachine = exchange(std::nullopt, {});
    CHECK(newMachine.kind == Kind::TakeCloud);
    CHECK(newMachine.cloud == "one");
    // The base is current, but without a local list the content is still requested; a 304 would
    // bring nothing to repair it with.
    const CloudOutcome damagedHere = exchange(std::nullopt, {first.tag, DigestOf("one"), {DigestOf("one")}});
    CHECK(damagedHere.kind == Kind::TakeCloud);

    const CloudOutcome second = exchange("two", {first.tag, DigestOf("one")});
    REQUIRE(second.kind == Kind::Uploaded);
    // The list here is still the base, so the newer one is taken without a question.
    const CloudOutcome older = exchange("one", {first.tag, DigestOf("one")});
    CHECK(older.kind == Kind::TakeCloud);
    CHECK(older.cloud == "two");
    // Both sides differ from "one", and plain words are no lists that could be merged.
    const CloudOutcome both = exchange("three", {first.tag, DigestOf("one")});
    CHECK(both.kind == Kind::Conflict);
    CHECK(both.cloud == "two");
    // The list in the cloud is this machine's own upload, even if its answer was lost: that is no conflict.
    const CloudOutcome lostAnswer = exchange("three", {first.tag, DigestOf("one"), {DigestOf("two")}});
    REQUIRE(lostAnswer.kind == Kind::Uploaded);
    CHECK(exchange("three", {lostAnswer.tag, DigestOf("three")}).kind == Kind::Same);

    REQUIRE(services->Do("cloud fail") == "ok");
    CHECK(exchange("three", {lostAnswer.tag, DigestOf("three")}).kind == Kind::Failed);
    // The same base works again after the failure, so a failed exchange needs no repair before it
    // is repeated.
    CHECK(exchange("three", {lostAnswer.tag, DigestOf("three")}).kind == Kind::Same);

    const std::string list = "<L><A ID='1'/></L>";
    const CloudOutcome common = exchange(list, {lostAnswer.tag, DigestOf("three")});
    REQUIRE(exchange("<L><A ID='1'/><A ID='2'/></L>", {common.tag, DigestOf(list)}).kind == Kind::Uploaded);
    // The cloud has gained entry 2, while this machine has deleted 1 and added 3. The result keeps
    // both changes: 3 from here, then 2 appended.
    const CloudOutcome merged = exchange("<L><A ID='3'/></L>", {common.tag, DigestOf(list)});
    CHECK(merged.kind == Kind::Merged);
    CHECK(CString(merged.cloud).Contains("<L>\n <A ID=\"3\" />\n <A ID=\"2\" />\n</L>"));
    // A server or a cache may send the known list again, where 304 was due. Merging must end all the same.
    const CloudOutcome sentAgain = exchange(merged.cloud, {merged.tag, {}}, "\r\nIf-None-Match: \"other\"");
    CHECK(sentAgain.kind == Kind::Uploaded);

    const std::string hundredsOfLists(1 << 20, 'x');
    const CloudOutcome longList = exchange(hundredsOfLists, {sentAgain.tag, DigestOf(list)});
    REQUIRE(longList.kind == Kind::Uploaded);

    REQUIRE(services->Do("habit redirected-uploads") == "ok");
    CHECK(exchange("four", {longList.tag, DigestOf(hundredsOfLists)}).kind == Kind::Failed);
    REQUIRE(services->Do("habit redirected-uploads off") == "ok");
    REQUIRE(services->Do("habit weak-tags") == "ok");
    // The refused upload has left the cloud as it was, so the tag of the long list is still the
    // right base.
    const CloudOutcome fourth = exchange("four", {longList.tag, DigestOf(hundredsOfLists)});
    REQUIRE(fourth.kind == Kind::Uploaded);
    // Uploads once more, to check that a tag received under this habit is accepted as a condition
    // too.
    CHECK(exchange("five", {fourth.tag, DigestOf("four")}).kind == Kind::Uploaded);
}
