/*
 * Tests how watch lists and alerts travel between the client and the simulated cloud. A file
 * counts as sent once the digest noted in Cloud.ini equals that of the file on disk; section 1
 * stands for SymbolList.xml and section 4 for AlertList.xml, and the cloud addresses end in the
 * same numbers. Some cases drive the client through logins and a cut line, others create a
 * CVELCloud of their own, with a small host that notes what it is told.
 */
#include "app/WebRequest.h"
#include "app/settings/Config.h"
#include "modules/common/SingleDBChecker.h"
#include "modules/login/LoginInfo.h"
#include "modules/quotes/Connection.h"
#include "platform/controls/ComboBox.h"
#include "platform/dialogs/DialogIds.h"
#include "platform/resources/Resources.h"
#include "platform/settings/IniFile.h"
#include "services/VelcMgr.h"
#include "settings/cloud/VELCloud.h"
#include "simulator/host/EmbeddedServices.h"
#include "tests/client/PageSteps.h"
#include "tests/support/Testing.h"

namespace {

// Sets an alert at 9001, and waits until it is in the cloud, too.
void SetSyncedAlert()
{
    // The folder is taken once, so the wait below keeps looking at the user who is logged in now.
    const Path person = GetConfig().GetPersonFolder();
    GetMgrAlert().SetAlerts({{.symbol = "2330.TW", .value = 9001}});
    REQUIRE(PumpUntil([&] {
        const CIniFile ini(ReadFile(person / "Cloud.ini").value_or({}));
        return ini.GetString("4", "Digest") == DigestOf(ReadFile(person / "AlertList.xml").value_or({}));
    }));
}

// Changes the alert in the cloud to 9002, as another computer of the user would.
void ChangeAlertElsewhere()
{
    // Needs SetSyncedAlert first: if 9001 is not in the file, find returns npos and replace
    // throws. The changed text stays in memory and goes straight to the server, so the local
    // AlertList.xml still says 9001.
    std::string alerts = *ReadFile(GetConfig().GetPersonFolder() / "AlertList.xml");
    alerts.replace(alerts.find("9001"), 4, "9002");
    const CString address = "http://" + VELSGetHtmlHost() + "/cloud/4";
    const CloudJob job{
        CloudFile::Alerts, CloudJob::Kind::Upload, address, BuildWebRequestHeaders(address)->headers, {}, alerts};
    REQUIRE(ExchangeWithCloud(job, {}).kind == CloudOutcome::Kind::Uploaded);
}

Path NewestFileIn(const Path& folder)
{
    Path newest;
    // With an error code, a folder that does not exist yet gives an empty loop instead of an
    // exception, and the result is an empty path. That lets callers poll before the first upload.
    std::error_code none;
    for (const auto& entry : std::filesystem::directory_iterator(folder, none))
        newest = std::max(newest, entry.path());
    return newest;
}

}  // namespace

TEST_CASE("where users share their settings, a list that one could not send to his cloud waits for him")
{
    const CFreshDataFolder folder;
    const Client client(std::in_place);
    // The user is passed by name, because a list may have to be looked up while somebody else is
    // logged in.
    const auto isSent = [](cstr user) {
        const Path data = GetConfig().GetPersonFolder(user);
        const CIniFile ini(ReadFile(data / "Cloud.ini").value_or({}));
        return ini.GetString("1", "Digest") == DigestOf(ReadFile(data / "SymbolList.xml").value_or({}));
    };
    AddList("sent");
    REQUIRE(PumpUntil([&] { return isSent("demo"); }));
    AddList("unsent");
    // The login follows at once, without waiting for the upload of the second list. After demo is
    // back, his digest must catch up, and the list must not have been replaced by the older copy
    // in the cloud.
    LogInAs("demo2");
    LogInAs("demo");
    REQUIRE(PumpUntil([&] { return isSent("demo"); }));
    CHECK(CString(*ReadFile(GetConfig().GetPersonFolder() / "SymbolList.xml")).Contains("unsent"));
}

TEST_CASE("where users share their settings, each one's cloud has his own alerts, and changes no other's")
{
    const CFreshDataFolder folder;
    const Client client(std::in_place);
    const auto setAlert = [](cstr user, double value) {
        GetMgrAlert().SetAlerts({{.symbol = "2330.TW", .value = value}});
        REQUIRE(PumpUntil([&] {
            // Reads the simulator's own folder for this user, so a value that landed in another
            // user's cloud would not end the wait.
            const Result<std::string> sent =
                ReadFile(NewestFileIn(DataFolder() / "embedded/cloud" / user.c_str() / "4"));
            return sent && CString(*sent).Contains(fmt::format("Value=\"{}\"", value));
        }));
    };
    setAlert("demo", 9001);
    CHECK(NewestFileIn(DataFolder() / "embedded/cloud/demo/4")
              .filename()
              .string()
              .starts_with(std::to_string(NyDGetServerDate())));  // the market's date, not the machine's
    LogInAs("demo2");
    CHECK(GetMgrAlert().GetAlerts().empty());
    setAlert("demo2", 9002);
    LogInAs("demo");
    setAlert("demo", 9003);
    // Each user has changed his alert again after the other's turn. The last login must bring 9003
    // for demo, not the 9004 that demo2 set just before.
    LogInAs("demo2");
    setAlert("demo2", 9004);

    LogInAs("demo");
    REQUIRE(GetMgrAlert().GetAlerts().size() == 1);
    CHECK(GetMgrAlert().GetAlerts()[0].value == 9003);
}

TEST_CASE("alerts that were set on another machine while this one's disk was full arrive once there is room")
{
    const CFreshDataFolder folder;
    const Client client(std::in_place);
    const Path list = GetConfig().GetPersonFolder() / "AlertList.xml",
               history = GetConfig().GetPersonFolder() / "CloudHistory";
    SetSyncedAlert();

    // A plain file now has the name of the history folder, so nothing can be written inside it,
    // which stands for the full disk.
    std::filesystem::remove_all(history);
    REQUIRE(WriteFileAtomically(history, "in the way"));
    ChangeAlertElsewhere();

    struct Host : ICloudHost {
        void OnListReplaced(CloudFile) override {}
        void OnListCompared(CloudFile) override {}
        void OnSynced(CloudFile, bool) override {}
        void OnSyncFailed(CloudFile, bool, UINT) override { ++failures; }
        CWnd* GetCloudDialogOwner() override { return nullptr; }
        int failures = 0;
    } host;
    CVELCloud cloud(host);
    // Each call moves the synchronisation on by one round and then looks for the new value, so
    // waiting for it also does the work.
    const auto hasArrived = [&] {
        cloud.FollowEdits();
        cloud.SettleChanges();
        return CString(*ReadFile(list)).Contains("9002");
    };
    // Ends at the first failure, so the obstacle is known to have been met before it is removed.
    REQUIRE(PumpUntil([&] { return hasArrived() || host.failures > 0; }));
    CHECK_FALSE(hasArrived());
    std::filesystem::remove(history);
    CHECK(PumpUntil(hasArrived));
    // Several rounds ran against the obstacle, yet the host may hear of the failure only once.
    CHECK(host.failures == 1);
}

TEST_CASE("a transfer that was asked for says how it ended, and why it failed")
{
    const CFreshDataFolder folder;
    const Client client(std::in_place);
    // Written before demo2 logs in, so that the setting for section 1 is there when his session
    // begins.
    REQUIRE(WriteFileAtomically(GetConfig().GetPersonFolder("demo2") / "Cloud.ini", "[1]\nSync=0\n"));
    LogInAs("demo2");

    struct Host : ICloudHost {
        void OnListReplaced(CloudFile) override {}
        void OnListCompared(CloudFile) override {}
        // A transfer that nobody asked for leaves the outcome empty, and so cannot end the wait in
        // endsWith.
        void OnSynced(CloudFile, bool wasAsked) override { outcome = wasAsked ? "done" : ""; }
        void OnSyncFailed(CloudFile, bool, UINT reasonId) override { outcome = LoadString(reasonId); }
        CWnd* GetCloudDialogOwner() override { return nullptr; }
        CString outcome;
    } host;
    CVELCloud cloud(host);
    using enum CloudJob::Kind;
    const auto endsWith = [&](CloudJob::Kind direction, cstr outcome) {
        // Cleared before each transfer, or the "done" of the one before would count for this one.
        host.outcome = "";
        cloud.Transfer(CloudFile::WatchLists, direction);
        return PumpUntil([&] { return host.outcome.Contains(outcome); });
    };
    for (const CloudJob::Kind direction : {Download, Upload})
        // succeeds although nothing is transferred: the user has no list of his own yet
        CHECK(endsWith(direction, "done"));
    AddList("mine");
    // The user has a list now but his cloud has none, so the download fails. Once the upload has
    // put one there, the same download succeeds.
    CHECK(endsWith(Download, "雲端尚無資料"));
    CHECK(endsWith(Upload, "done"));
    CHECK(endsWith(Download, "done"));
    // A single list of 10,000 commas is placed in the cloud folder directly, past the client, so
    // that the next download meets contents it must refuse.
    const std::string tooLong = "<SymbolLists><List ID='a'>" + std::string(10'000, ',') + "</List></SymbolLists>";
    REQUIRE(WriteFileAtomically(DataFolder() / "embedded/cloud/demo2/1/20250303-090000-9999", tooLong));
    CHECK(endsWith(Download, "無法讀取"));
    // Without the local file there is nothing to send, and the upload must say so rather than
    // report success.
    std::filesystem::remove(GetConfig().GetPersonFolder() / "SymbolList.xml");
    CHECK(endsWith(Upload, "沒有變更過的內容"));
}

TEST_CASE("the session's key travels by https to a content server on another machine")
{
    const CFreshDataFolder folder;
    const Client client(std::in_place);
    // The habit is set before the login, so that the new session is the one that gets the other
    // content server.
    REQUIRE(CEmbeddedServices::Shared()->Do("habit content-elsewhere") == "ok");
    LogInAs("demo");
    struct Host : ICloudHost {
        void OnListReplaced(CloudFile) override {}
        void OnListCompared(CloudFile) override {}
        void OnSynced(CloudFile, bool) override {}
        void OnSyncFailed(CloudFile, bool, UINT) override {}
        CWnd* GetCloudDialogOwner() override { return nullptr; }
    } host;
    // The job is only built, not sent. Names under .invalid never resolve, so a real transfer
    // could not succeed.
    const CloudJob job = CVELCloud(host).MakeHistoryJob(CloudFile::WatchLists);
    CHECK(job.address == "https://content.invalid/cloud/1");
    CHECK(!job.headers.empty());
    // The same server over plain http gets no headers at all, so the key cannot leave unencrypted.
    CHECK(!BuildWebRequestHeaders("http://content.invalid/cloud/1"));
}

TEST_CASE("alerts that were set on another machine while this one's line was cut arrive once it is back")
{
    const CFreshDataFolder folder;
    const Client client(std::in_place);
    SetSyncedAlert();
    CEmbeddedServices::Shared()->Do("line off");
    // Waits until the client has noticed the cut. Otherwise the change could still arrive over the
    // live session, and the case would prove nothing about the return of the line.
    REQUIRE(PumpUntil([] { return !IsSessionLive(); }));
    ChangeAlertElsewhere();
    CEmbeddedServices::Shared()->Do("line on");
    CHECK(PumpUntil([] { return GetMgrAlert().GetAlerts().at(0).value == 9002; }));
}

TEST_CASE("what is set while the user is asked about two versions of an alert stays, whichever he chooses")
{
    const CFreshDataFolder folder;
    const Client client(std::in_place);
    const auto valuesNow = [] {
        std::set<double> values;
        for (const AlertDefinition& alert : GetMgrAlert().GetAlerts())
            values.insert(alert.value);
        return values;
    };
    // With No the user keeps his own 9003, with Yes he takes 9002 from the cloud. The alert added
    // meanwhile must be there in both rounds.
    for (const auto& [answer, kept] : {std::pair(IDNO, 9003.0), {IDYES, 9002.0}}) {
        SetSyncedAlert();
        ChangeAlertElsewhere();
        // From the common 9001 the cloud has gone to 9002 and this machine goes to 9003. Since
        // both sides have changed, the client has to ask.
        std::vector<AlertDefinition> alerts = GetMgrAlert().GetAlerts();
        alerts[0].value = 9003;
        GetMgrAlert().SetAlerts(alerts);
        bool wasAsked = false, isFree = false;
        CTestWindow form;
        CComboBox field;  // with CBS_DROPDOWN the keys go to its text field
        // The first round puts the focus on the text field inside the box, the second on the box
        // itself, so both ways of holding the keys are covered.
        const DWORD kind = answer == IDNO ? CBS_DROPDOWN : CBS_DROPDOWNLIST;
        field.Create(WS_CHILD | WS_VISIBLE | kind, {0, 0, 50, 20}, &form, 1);
        field.SetFocus();
        WhenModal([&, answer](CWnd& question) {
            wasAsked = ShowsText(question, "都已變更");
            CHECK_MESSAGE(isFree, "the question takes the keys of an order");
            // while the question is open, no other settings dialog can open, such as the alert editor
            CHECK_FALSE(CSingleDBChecker().Check(nullptr));
            // Adds to the copy that holds 9003, while the question about that very alert is still
            // open.
            alerts.push_back({.symbol = "2317.TW", .value = 9004});
            GetMgrAlert().SetAlerts(alerts);
            // Posted rather than sent, so this callback returns before the dialog acts on the
            // answer.
            question.PostMessage(WM_COMMAND, answer);
        });
        // Gives the question two seconds to come too early. The result is ignored, because the
        // callback itself fails the check if it runs while isFree is false.
        std::ignore = RunLoopUntil([&] { return wasAsked; }, std::chrono::seconds(2));
        isFree = true;
        // Only with the form and its field gone may the question open. The next wait also lasts
        // until it has closed, so that no dialog is left for the following round.
        form.DestroyWindow();
        REQUIRE(PumpUntil([&] { return wasAsked && !CWnd::GetInnermostModal(); }));
        CHECK(PumpUntil([&] { return valuesNow() == std::set{kept, 9004.0}; }));
    }
}
