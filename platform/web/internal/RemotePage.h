#pragma once

#include "platform/web/WebFetch.h"
#include "platform/web/WebFile.h"
#include "platform/web/engine/Messages.h"

#include <QImage>
#include <QProcess>
#include <QTemporaryDir>
#include <QTimer>

class CRemotePage;
class CScriptView;

// CEngineProcess runs pages apart from the client: one process those that are trusted, and one all others. Whatever a
// page does to its process, the client and the pages of the other go on. What sites store goes with the process.
class CEngineProcess : public std::enable_shared_from_this<CEngineProcess> {
public:
    explicit CEngineProcess(bool isTrusted);
    ~CEngineProcess();

    bool IsTrusted() const { return m_isTrusted; }
    bool IsUsed() const { return m_isUsed; }  // false: it has no page yet, and nothing of the user
    // True if the process has ended, or the user has logged out since it began: new pages need another one.
    bool IsOver() const { return m_state == State::Over; }
    void LogOut();  // ends the process, with all logins of the user

    // A page may copy one text for each key and click of the user, as long as he stays in it. Otherwise it could
    // replace what he copies elsewhere.
    void AllowCopy(bool isAllowed) { m_mayCopy = isAllowed; }

    // Makes a place for a file, which the process writes into its folder under this number. The process goes on for as
    // long as the file is wanted, also when its page has been left.
    std::shared_ptr<CWebFile> MakeFile(int number, cstr url, cstr name);

    template <class... Values>
    void Call(int page, EngineCall call, const Values&... values)
    {
        m_isUsed = true;
        if (m_process->state() != QProcess::NotRunning)
            WriteMessage(*m_process, page, call, values...);
    }

private:
    friend class CRemotePage;
    enum class State { Starting, Started, Over };

    bool HasMessage();  // false: its end has not come yet
    void OnOutput();
    void OnEnded();

    const QTemporaryDir m_folder;  // for files that the pages offer; removed after the process was ended
    QProcess* const m_process = new QProcess;
    State m_state = State::Starting;
    const bool m_isTrusted;
    bool m_isUsed = false;
    bool m_mayCopy = false;
    std::map<int, CRemotePage*> m_pages;
    std::map<int, CWebFile*> m_files;
};

// CRemotePage is a page in an engine process, as the client sees it, for all that its window loads there. What it
// returns is what the process told last. The page may be made while the process still starts.
class CRemotePage {
public:
    // Failures, beside those of the engine.
    static constexpr int ENDED_BY_LOGOUT = 1, ENGINE_NOT_STARTED = 2;

    CRemotePage(std::shared_ptr<CEngineProcess> engine, CScriptView& view);
    ~CRemotePage();
    void Load(const WebRequest& request, cstr trustedServer);

    const std::shared_ptr<CEngineProcess>& Engine() const { return m_engine; }
    int GetNumber() const { return m_number; }
    void Take(EngineReport report, QDataStream& values);
    void OnEngineEnded(int reason);

    template <class... Values>
    void Call(EngineCall call, const Values&... values)
    {
        m_engine->Call(m_number, call, values...);
    }
    // Asks the page for a sign of life, which it gives after what it was told before. Returns the question's number.
    int Ask();
    bool HasAnswered(int question) const { return question <= m_answered; }
    void AskHtml() { m_html.reset(), Call(EngineCall::AskHtml); }
    const std::optional<QString>& GetHtml() const { return m_html; }  // nullopt: the answer to AskHtml has not come yet

    QString GetTitle() const { return m_title; }
    QSize GetContentSize() const { return m_contentSize; }
    bool CanGoBack() const { return m_canGoBack; }
    bool IsLeaving() const { return m_isLeaving; }
    bool IsSilent() const { return m_isSilent; }  // true: a script keeps the page busy, or it waits for a server
    bool HasSelection() const { return m_hasSelection; }
    QImage TakePicture();
    void DropPicture() { m_picture = {}, m_nextPicture.reset(); }  // to be called when another page has begun
    Qt::CursorShape GetCursor() const { return m_cursor; }
    // where the text cursor is; nullopt unless a text field of the page has the focus
    std::optional<QRect> GetCaret() const { return m_hasCaret ? std::optional(m_caret) : std::nullopt; }

private:
    void FeelPulse();

    static inline int s_lastNumber = 0;

    const std::shared_ptr<CEngineProcess> m_engine;
    int m_number = ++s_lastNumber;  // of the last load
    CScriptView& m_view;
    std::optional<QString> m_html;
    QTimer m_pulse;
    int m_asked = 0, m_answered = 0;  // the last questions
    int m_askedAtPulse = 0;
    bool m_isSilent = false;

    QString m_title;
    QSize m_contentSize;
    bool m_canGoBack = false;
    bool m_isLeaving = false;
    bool m_hasSelection = false;
    Qt::CursorShape m_cursor = Qt::ArrowCursor;
    bool m_hasCaret = false;
    QRect m_caret;

    QImage m_picture;
    std::optional<int> m_nextPicture;  // the process's file with a picture that was not read yet
    QSize m_nextSize;
    double m_nextRatio = 1;
};
