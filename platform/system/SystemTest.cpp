/*
 * Tests the system layer with real files, locks, sockets and signals, mostly in a fresh data
 * folder for each case. Handlers run from the main loop, so a test that expects one turns the loop
 * with PumpUntil. A call that blocks until such a handler has run must therefore be made on
 * another thread.
 */
#include "platform/core/PassingFiles.h"
#include "platform/system/Clipboard.h"
#include "platform/system/Launch.h"
#include "platform/system/PrinterDC.h"
#include "platform/system/SessionEnd.h"
#include "platform/system/SingleInstance.h"
#include "platform/system/Sound.h"
#include "platform/system/Wave.h"
#include "platform/testing/WindowTesting.h"
#include "tests/support/Testing.h"

#include <csignal>
#include <future>

using namespace std::literals;

TEST_CASE("the clipboard holds one thing at a time")
{
    SetClipboardText("台積電");
    CHECK(GetClipboardText() == "台積電");
    // The literal's suffix keeps its full length of three bytes, so this also checks that a zero
    // byte does not cut the data.
    SetClipboardData("Pane Data", "a\0b"sv);
    CHECK(GetClipboardData("Pane Data") == "a\0b"s);
    CHECK(!GetClipboardData("Page Data"));
    CHECK(!HasClipboardText());
}

TEST_CASE("a second client of the same data folder reaches the first")
{
    const CFreshDataFolder folder;
    auto first = std::make_unique<CSingleInstance>();
    // Both instances live in one process. That works because flock treats each opening of the lock
    // file as a separate holder.
    CSingleInstance second;
    CHECK(first->IsFirst());
    CHECK(!second.IsFirst());
    // The first instance has nobody to send to, so this returns at once without using its
    // patience.
    CHECK_FALSE(first->SendToFirst("nobody"));
    {
        const CFreshDataFolder otherFolder;
        CHECK(CSingleInstance().IsFirst());
    }

    std::vector<CString> received;
    // SendToFirst blocks until Confirm, which runs in the main loop. Called on this thread it
    // would keep the loop from turning and time out.
    const auto sent = [&](cstr text) { return std::async([&second, text] { return second.SendToFirst(text, 10s); }); };
    // This text may be sent before Listen is called. The socket listens from the constructor on
    // and holds it until the thread starts.
    auto early = sent("2330");
    first->Listen([&](cstr text) { received.push_back(text); });
    REQUIRE(PumpUntil([&] { return received.size() == 1; }));
    CHECK(early.get());
    // An empty text still travels as a packet of one byte, the mark, and so differs from a closed
    // connection.
    auto empty = sent("");
    REQUIRE(PumpUntil([&] { return received.size() == 2; }));
    CHECK(empty.get());
    CHECK(received == std::vector<CString>{"2330", ""});
    // Nobody turns the main loop here, so Confirm does not run and the 100 ms pass. The posted
    // text is dropped later, as its handler goes with the first instance.
    CHECK_FALSE(second.SendToFirst("while it hangs", 100ms));
    CHECK_FALSE(second.IsFirst());

    // The first program ends while the second one is starting, so the second one takes its place.
    first.reset();
    // Delivery fails because nobody listens at the old address. After a pause the second instance
    // takes the free lock, which ends the loop: false here means that it is now the first.
    CHECK_FALSE(second.SendToFirst("late"));
    CHECK(second.IsFirst());
    CHECK_FALSE(CSingleInstance().IsFirst());
}

// Another user of the machine can read the address while the program runs. If the next one could be foreseen, he could
// take it first.
TEST_CASE("the address where a program takes its texts cannot be foreseen")
{
    const CFreshDataFolder folder;
    const auto address = [&] {
        const CMessageReceiver receiver("companion");
        CHECK(HasReceiver("companion"));
        return ReadFile(folder / "companion.lock").value_or({});
    };
    const std::string first = address();
    // The lock file still holds the old address, but nothing listens there any more.
    CHECK_FALSE(HasReceiver("companion"));
    CHECK(address() != first);
}

TEST_CASE("a request to end reaches the main loop")
{
    bool ends = false;
    OnSessionEnd([&] { ends = true; });
    // The signal handler only writes to a descriptor, so `ends` is still false when raise returns.
    std::raise(SIGTERM);
    CHECK(PumpUntil([&] { return ends; }));
}

TEST_CASE("pages are printed into a file, and a missing printer is reported")
{
    const CFreshDataFolder folder;
    CPrinterDC dc({.pdfFile = (folder / "pages.pdf").string(), .landscape = true});
    // The page size can be read before StartDoc, and landscape makes the width the longer side.
    CHECK(dc.GetDeviceCaps(HORZRES) > dc.GetDeviceCaps(VERTRES));
    REQUIRE(dc.StartDoc("pages"));
    dc.SetMapMode(MM_ANISOTROPIC);
    dc.SetViewportExt(6, 6);
    for (const char* text : {"第一頁", "第二頁"}) {
        CHECK(dc.StartPage());
        dc.TextOut(10, 10, text);
    }
    CHECK(dc.EndDoc());
    // The page tree of a PDF file holds the number of pages. StartPage asks for a new page only
    // from the second call on, so two calls must give two pages.
    CHECK(CString(*ReadFile(folder / "pages.pdf")).Contains("/Count 2"));

    CHECK(!CPrinterDC({.printer = "no such printer"}).StartDoc("pages"));
}

TEST_CASE("only whole sound files are played")
{
    // The LIST chunk has an odd length of 1, so a pad byte follows its "x" and must be skipped to
    // find "fmt ". The rate \x40\x1F is 0x1F40, or 8000. The data chunk claims far more bytes than
    // follow, and the four that are there are taken.
    const std::string file =
        "RIFF\0\0\0\0WAVELIST\1\0\0\0x\0fmt \x10\0\0\0\1\0\2\0\x40\x1F\0\0\0\0\0\0\4\0\x10\0data\xFF\xFF\xFF\xFFwxyz"s;
    const std::optional<Wave> wave = ParseWave(file);
    REQUIRE(wave);
    CHECK(std::tuple(wave->channels, wave->samplesPerSecond, wave->bitsPerSample) == std::tuple(2, 8000, 16));
    CHECK(wave->samples == "wxyz");
    // Cuts the file at each place up to the end of the data header. The longest piece has whole
    // headers but no samples, and is refused too.
    for (std::size_t length = 0; length <= file.size() - wave->samples.size(); ++length)
        CHECK(!ParseWave(file.substr(0, length)));
    CHECK(!PlaySound(64999));
}

TEST_CASE("an address with a ticket travels in a file that only the user can read")
{
    const CFreshDataFolder folder;
    OpenSecretAddress("http://example.com/login?a=1&e=ticket");

    const std::filesystem::directory_entry page = *std::filesystem::directory_iterator(folder.GetPath());
    CHECK(page.status().permissions() == (std::filesystem::perms::owner_read | std::filesystem::perms::owner_write));
    // The address stands in an HTML attribute, so its & must be written as &amp;.
    CHECK(CString(*ReadFile(page)).Contains("url=http://example.com/login?a=1&amp;e=ticket\""));
    CHECK_FALSE(CString(page.path().string()).Contains("ticket"));
    // After a crash the next start removes the files whose names begin like this.
    CHECK(page.path().filename().native().starts_with(PASSING_FILE_START));
}

TEST_CASE("only web and mail addresses go to other programs")
{
    // The scheme may be in capitals, and a mail address may lack a recipient.
    for (const char* url : {"https://example.com/a?b=1", "HTTP://example.com", "mailto:?subject=news"})
        CHECK(IsExternalUrl(url));
    // The first of these would have the mail program attach a local file, and "--help" could be
    // read as an option instead of an address.
    for (const char* url :
         {"mailto:a@b.c?attach=/etc/passwd", "file:///bin/sh", "/bin/sh", "javascript:run()", "http:", "--help", ""})
        CHECK(!IsExternalUrl(url));
}
