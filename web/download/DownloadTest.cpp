/*
 * Runs a CHttpDownload against a real server on this machine, and checks which bytes and files it
 * leaves behind. The fixture starts the server and sets address and target; a case then turns the
 * server's switches between one Fetch and the next, so the second call meets what the first has
 * left. The last two cases need no server: they check which files and names from outside are
 * accepted.
 */
#include "platform/core/Guarded.h"
#include "platform/web/WebFile.h"
#include "tests/support/folder/FreshDataFolder.h"
#include "web/download/HttpDownload.h"

#include <doctest/doctest.h>
#include <httplib.h>
#include <sys/stat.h>

namespace {

// A server with a file of 100,000 bytes. It can break off after 30,000, and ignore a request for the rest.
struct FileServer {
    FileServer()
    {
        // The pattern repeats after 251 bytes, so a rest that is written to a wrong place shows:
        // byte 30,000 is 131, not 0.
        for (int i = 0; i < 100'000; ++i)
            content += static_cast<char>(i % 251);
        http.Get("/file", [this](const httplib::Request& request, httplib::Response& response) {
            ranges.Exchange(request.get_header_value("Range") + request.get_header_value("If-Range"));
            // httplib cuts its answer to the parsed ranges. Without them it sends the whole file
            // with status 200.
            if (ignoresRange)
                const_cast<httplib::Request&>(request).ranges.clear();
            response.set_header("Last-Modified", "Tue, 02 Jan 2024 03:04:05 GMT");
            response.set_content_provider(content.size(), "application/octet-stream",
                                          [this](size_t from, size_t count, httplib::DataSink& sink) {
                                              sink.write(&content[from], breaksOff ? 30'000 : count);
                                              return !breaksOff;
                                          });
        });
        download.m_request.url = fmt::format("http://127.0.0.1:{}/file", http.bind_to_any_port("127.0.0.1"));
        download.m_target = DataFolder() / "file.bin";
        download.m_resumes = true;
        serving = std::jthread([this] { http.listen_after_bind(); });
        while (!http.is_running())
            std::this_thread::yield();
    }
    // The server must stop before the members go: `serving` is declared last, so it is joined
    // first, and would wait forever for a server that still listens.
    ~FileServer() { http.stop(); }

    CFreshDataFolder folder;
    httplib::Server http;
    std::string content;
    Guarded<std::string> ranges;  // each connection has a thread of its own
    std::atomic<bool> breaksOff = true, ignoresRange = false;
    CHttpDownload download;
    std::jthread serving;
};

}  // namespace

TEST_CASE_FIXTURE(FileServer,
                  "a broken download leaves the old file, and ends whole whether or not the server resumes it")
{
    REQUIRE(WriteFileAtomically(download.m_target, "old"));
    CHECK_FALSE(download.Fetch());
    CHECK(*ReadFile(download.m_target) == "old");
    CHECK(std::filesystem::file_size(CHttpDownload::PartialFileOf(download.m_target)) == 576 + 30'000);

    // doctest runs the case once for each SUBCASE, with a new fixture. This one changes nothing,
    // so the server obeys the Range header.
    SUBCASE("it resumes") {}
    SUBCASE("it sends all again")
    {
        ignoresRange = true;
    }
    breaksOff = false;
    CHECK(download.Fetch());
    CHECK(ranges.Get() == "bytes=30000-Tue, 02 Jan 2024 03:04:05 GMT");
    CHECK(*ReadFile(download.m_target) == content);
    CHECK_FALSE(FileExists(CHttpDownload::PartialFileOf(download.m_target)));
}

TEST_CASE_FIXTURE(FileServer, "the start of another version is not resumed, and a refusal is no file")
{
    CHECK_FALSE(download.Fetch());
    // The partial file was stored with another version, so the second Fetch sends neither header
    // and takes all 100,000 bytes.
    download.m_record.version = "2";
    breaksOff = false;
    CHECK(download.Fetch());
    CHECK(ranges.Get() == "");

    download.m_request.url += "/missing";
    CHECK_FALSE(download.Fetch());
    CHECK(*ReadFile(download.m_target) == content);
}

TEST_CASE_FIXTURE(FileServer, "a link that somebody has put beside the target leads no byte to another file")
{
    const Path own = folder / "own";
    REQUIRE(WriteFileAtomically(own, "precious"));
    // The last ending is empty: there the target itself is the link.
    for (const char* ending : {".tmp!", ".vel!", ""})
        std::filesystem::create_symlink(own, download.m_target.string() + ending);
    breaksOff = false;
    download.m_resumes = false;
    CHECK(download.Fetch());
    CHECK(*ReadFile(own) == "precious");
    CHECK(*ReadFile(download.m_target) == content);
}

TEST_CASE("of what a page's process leaves in its folder, only a plain file is taken")
{
    const CFreshDataFolder folder;
    const Path own = folder / "own", link = folder / "link", pipe = folder / "pipe", kept = folder / "kept";
    REQUIRE(WriteFileAtomically(own, "precious"));
    std::filesystem::create_symlink(own, link);
    REQUIRE(mkfifo(pipe.c_str(), S_IRUSR | S_IWUSR) == 0);
    // The link leads to a plain file, so a check that follows it would accept it. Opening the pipe
    // could block, as nobody writes to it.
    for (const Path& sent : {link, pipe, folder / "missing"})
        CHECK_FALSE(CWebFile("", "", sent).MoveTo(kept));
    CHECK(CWebFile("", "", own).MoveTo(kept));
    CHECK(*ReadFile(kept) == "precious");
}

TEST_CASE("a name from outside stays in its folder")
{
    // An empty name stands for a refusal. "c:x" has no slash, so it is taken whole and refused for
    // its colon.
    for (const auto& [address, name] : {std::pair{"http://a/b/c.pdf?x=/y#z", "c.pdf"},
                                        {"..\\..\\x.run", "x.run"},
                                        {"http://a/..", ""},
                                        {"http://a/", ""},
                                        {"c:x", ""},
                                        {"http://a/.profile", ""},
                                        {" .profile", ""},
                                        {"a\nb", ""}})
        CHECK(GetSafeFileName(address).value_or("") == name);
}
