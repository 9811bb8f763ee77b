#include "app/settings/Config.h"
#include "frame/manager/ExitWatchdog.h"
#include "frame/manager/FrameMgr.h"
#include "platform/core/PassingFiles.h"
#include "platform/settings/FileProblems.h"
#include "platform/system/Launch.h"
#include "platform/system/SessionEnd.h"
#include "platform/system/SingleInstance.h"
#include "platform/web/WebEngine.h"
#include "settings/transfer/SettingsArchive.h"
#include "settings/updates/Updates.h"
#include "start/CommandLine.h"
#include "start/PictureRun.h"
#include "start/VelApp.h"
#include "start/crash/CrashReporter.h"

#include <unistd.h>

namespace {

constexpr int EXIT_USAGE = 2;

// EnsureTemporaryFolder chooses a folder in the data folder if the system's folder for temporary files can't be
// written. The embedded services, Qt and the web engine need one. The next start removes it.
void EnsureTemporaryFolder()
{
    std::error_code missing;
    if (access(std::filesystem::temp_directory_path(missing).c_str(), W_OK | X_OK) == 0)
        return;
    const Path folder = DataFolder() / (PASSING_FILE_START + std::to_string(getpid()));
    if (MakeFolders(folder))
        setenv("TMPDIR", folder.c_str(), 1);
}

int TellThatFirstHangs()
{
    fmt::print(stderr, "A client with the data folder {} is running, but does not answer.\n", DataFolder().string());
    StartPlatform(DisplayKind::Desktop);
    CvelApp::ShowThatFirstHangs();
    return EXIT_FAILURE;
}

// Runs the installer's commands, unless a client is running: that client would overwrite the changes to the settings.
int RunForInstaller(const std::vector<InstallOption>& options)
{
    if (const CSingleInstance instance; instance.IsFirst())
        return RunInstallCommands(options);
    fmt::print(stderr, "A client with the data folder {} is running. Close it first.\n", DataFolder().string());
    return EXIT_FAILURE;
}

int RunClient(cstr link)
{
    CSingleInstance instance;
    if (instance.SendToFirst(link))
        return EXIT_SUCCESS;
    if (!instance.IsFirst())
        return TellThatFirstHangs();
    const auto startedAt = std::filesystem::file_time_type::clock::now();
    EnsureTemporaryFolder();
    TakeBackBrokenImports(GetConfig().GetUserRoot());

    InstallCrashReporter(GetConfig().GetLogFolder());
    StartPlatform(DisplayKind::Desktop);
    // Declared before `app`, and so destroyed after it: the watchdog must also end the program if the app's embedded
    // services hang at their end.
    std::optional<CExitWatchdog> watchdog;
    CvelApp app(link);
    // Answers further starts of the program only once the message loop runs.
    PostCall([&] { instance.Listen([&](cstr furtherLink) { app.OnSecondInstance(furtherLink); }); });
    PostCall(StartWebEngine);  // started now, so that the first web page need not wait for the engine
    std::jthread cleaner;  // a data folder can hold many thousands of files, so the first window does not wait for it
    PostCall([&] {
        cleaner = std::jthread([startedAt](std::stop_token stop) {
            RemoveUnfinishedFiles(DataFolder(), startedAt - std::chrono::seconds(1), stop);
        });
    });
    OnSessionEnd([] {
        if (CFrameMgr* manager = CFrameMgr::Get())
            manager->CloseUnasked();
    });
    const int exitCode = app.Run();
    watchdog.emplace();
    return exitCode;
}

}  // namespace

int main(int argc, char** argv)
{
    const auto line = CommandLine::Read({argv + 1, argv + argc});
    if (!line) {
        fmt::print(stderr,
                   "{}\nUsage: {} [--data FOLDER] [--picture FILE] [SYMBOL | x tick|k|baseinfo|industry SYMBOL]\n",
                   line.error().detail, argv[0]);
        return EXIT_USAGE;
    }
    if (!line->pictureFile.empty()) {
        StartPlatform(DisplayKind::Desktop);
        return RunForPicture(line->pictureFile, line->link);
    }
    if (!line->dataFolder.empty())
        SetDataFolder(line->dataFolder);
    if (!line->installOptions.empty())
        return RunForInstaller(line->installOptions);
    const int exitCode = RunClient(line->launch.empty() ? line->link : line->launch);
    if (RunPendingUpdate()) {
        // line->launch is not passed on: other users of the machine could read its password and token on the command
        // line.
        std::vector<CString> arguments = Split(line->link, ',', EmptyParts::Skip);
        if (!line->dataFolder.empty())
            arguments.insert(arguments.begin(), {"--data", line->dataFolder.string()});
        StartProgram(ProgramFolder() / Path(argv[0]).filename(), arguments);
    }
    return exitCode;
}
