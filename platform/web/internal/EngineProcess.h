#pragma once

#include "platform/web/WebFile.h"
#include "platform/web/engine/Messages.h"

#include <QProcess>
#include <QTemporaryDir>

class CScriptView;

// CEngineProcess runs pages apart from the client: one process those that are trusted, and one all others. Whatever a
// page does to its process, the client and the pages of the other go on. What sites store goes with the process.
class CEngineProcess : public std::enable_shared_from_this<CEngineProcess> {
public:
    // Failures of all pages of a process, beside those that the engine tells of one.
    static constexpr int ENDED_BY_LOGOUT = 1, NOT_STARTED = 2;

    explicit CEngineProcess(bool isTrusted);
    ~CEngineProcess();

    // True if the process has ended, or the user has logged out since it began: new pages need another one.
    bool IsOver() const { return m_failure == ENDED_BY_LOGOUT || m_process->state() == QProcess::NotRunning; }
    void LogOut();  // ends the process, with all logins of the user

    // Makes a place for a file, which comes under this number. The process goes on for as long as the file is wanted.
    std::shared_ptr<CWebFile> MakeFile(int number, cstr url, cstr name);

    template <class... Values>
    void Call(int page, EngineCall call, const Values&... values)
    {
        if (m_process->state() != QProcess::NotRunning)
            WriteMessage(*m_process, page, call, values...);
    }

private:
    friend class CScriptView;
    // The most bytes of a picture or message: a page that has taken over its process can send anything.
    static constexpr qint64 MOST_BYTES = 256 << 20;

    bool HasMessage();  // false: its end has not come yet
    void OnOutput();
    void OnEnded();

    const QTemporaryDir m_folder;  // for files that the pages offer; removed after the process was ended
    QProcess* const m_process = new QProcess;
    int m_failure = NOT_STARTED;  // why pages fail if the process ends now; 0: one of them has ended it
    const bool m_isTrusted;
    // A page may copy one text for each key and click in it, or it could replace what the user copies elsewhere.
    bool m_mayCopy = false;
    std::map<int, CScriptView*> m_pages;
    std::map<int, CWebFile*> m_files;
};

// Returns the process of the trusted pages or that of all others, which may still start; null: pages are rich text.
std::shared_ptr<CEngineProcess> GetWebEngine(bool isTrusted);
