#pragma once

#include "platform/web/WebFile.h"
#include "platform/web/engine/Messages.h"

#include <QProcess>
#include <QTemporaryDir>
#include <QTimer>

class CRemoteFile;
class CRemotePage;

// CEngineProcess runs the pages of one window apart from the client: whatever they do to their process, the client and
// the pages of other windows go on. What they store goes with the process, except for the cookies of their site.
class CEngineProcess : public std::enable_shared_from_this<CEngineProcess> {
public:
    CEngineProcess();
    ~CEngineProcess();

    // Gives the process to the pages of a site. Trusted pages have the session's cookies and "window.external".
    void Begin(const QUrl& site, bool isTrusted);
    bool IsTrusted() const { return m_isTrusted; }
    // True if the process has ended, or the user has logged out since it began: new pages need another one.
    bool IsOver() const { return m_state == State::Over; }
    // Makes the process forget the user who has logged out. Trusted pages stay, without his key; others are ended.
    void LogOut();
    static const std::set<CEngineProcess*>& GetAll() { return s_all; }

    template <class... Values>
    void Call(int page, EngineCall call, const Values&... values)
    {
        if (m_process->state() != QProcess::NotRunning)
            WriteMessage(*m_process, page, call, values...);
    }

private:
    friend class CRemoteFile;
    friend class CRemotePage;
    enum class State { Starting, Started, Over };

    bool HasMessage();  // false: its end has not come yet
    void OnOutput();
    void OnEnded();

    static inline std::set<CEngineProcess*> s_all;

    const QTemporaryDir m_folder;  // for files that the pages offer; removed after the process was ended
    QProcess* const m_process = new QProcess;
    State m_state = State::Starting;
    QUrl m_site;  // empty while no page needs the process
    bool m_isTrusted = false;
    std::map<int, CRemotePage*> m_pages;
    std::map<int, CRemoteFile*> m_files;
};

// CRemoteFile is a file that a process writes into the folder that the client has made for it. The process goes on for
// as long as the file is wanted, also when its page has been left.
class CRemoteFile final : public CWebFile {
public:
    CRemoteFile(std::shared_ptr<CEngineProcess> engine, cstr url, cstr name);
    ~CRemoteFile() override;

    int GetNumber() const { return m_number; }

private:
    static inline int s_lastNumber = 0;

    const std::shared_ptr<CEngineProcess> m_engine;
    const int m_number;
};

// CRemotePage is a page in an engine process, as the client sees it. What it returns is what the process told last. The
// page may be made while the process still starts.
class CRemotePage final : public IScriptPage {
public:
    // Failures, beside those of the engine.
    static constexpr int ENDED_BY_LOGOUT = 1, ENGINE_NOT_STARTED = 2;

    CRemotePage(std::shared_ptr<CEngineProcess> engine, const ScriptPageRequest& request,
                IScriptPageListener& listener);
    ~CRemotePage() override;

    const std::shared_ptr<CEngineProcess>& Engine() const { return m_engine; }
    void Take(EngineReport report, QDataStream& values);
    void OnEngineEnded(int reason) { m_listener.OnLoadEnded({}, "the page has ended", reason); }

    QString GetTitle() const override { return m_title; }
    QSize GetContentSize() const override { return m_contentSize; }
    bool CanGoBack() const override { return m_canGoBack; }
    void GoBack() override { Call(EngineCall::GoBack); }
    void Ask(std::function<void()> answer) override;
    void AskHtml(std::function<void(const QString&)> answer) override;
    void Run(const QString& script, World world) override;
    void Answer(bool isYes) override;
    void SetLook(QColor ground, bool hasScrollBars) override;
    void SetSize(QSize size) override;
    QImage TakePicture() override;
    void SendInput(const PageInput& input) override;
    Qt::CursorShape GetCursor() const override { return m_cursor; }
    std::optional<QRect> GetCaret() const override { return m_caret; }

private:
    template <class... Values>
    void Call(EngineCall call, const Values&... values)
    {
        m_engine->Call(m_number, call, values...);
    }

    void FeelPulse();  // ends the process if the page doesn't answer

    static inline int s_lastNumber = 0;

    const std::shared_ptr<CEngineProcess> m_engine;
    const int m_number = ++s_lastNumber;
    IScriptPageListener& m_listener;
    std::function<void(const QString&)> m_onHtml;
    std::function<void()> m_onAnswer;
    QTimer m_pulse;
    int m_unanswered = 0;  // how often the page was asked since its last answer

    QString m_title;
    QSize m_contentSize;
    bool m_canGoBack = false;
    Qt::CursorShape m_cursor = Qt::ArrowCursor;
    std::optional<QRect> m_caret;

    QImage m_picture;
    std::optional<int> m_nextPicture;  // the process's file with a picture that was not read yet
    QSize m_nextSize;
    double m_nextRatio = 1;
};
