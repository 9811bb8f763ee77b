#pragma once

#include "platform/dialogs/Dialog.h"
#include "platform/web/WebViewHost.h"
#include "platform/web/internal/EngineProcess.h"

#include <QImage>
#include <QTimer>

constexpr UINT IDS_PAGE_NOT_SHOWN = 46800;   // 無法顯示網頁。
constexpr UINT IDS_PAGE_HAS_ENDED = 46828;   // 網頁沒有回應，或已停止執行。
constexpr UINT IDS_FORM_UNANSWERED = 46831;  // 沒有收到表單的回應，但表單可能已經生效。
constexpr UINT IDS_PDF_LINK = 46834;         // PDF ↓ 不含填寫內容

// CScriptView shows pages of the script engine in a CWebViewHost: the page gets the window's input, and the window
// shows the page's picture. Reports of the page are posted to the window; only its calls are answered at once.
class CScriptView {
public:
    CScriptView(std::shared_ptr<CEngineProcess> engine, CWebViewHost& host);
    ~CScriptView();

    void Load(const WebRequest& request);
    void Leave() { Load({.url = "about:blank"}); }  // ends the page

    const std::shared_ptr<CEngineProcess>& Engine() const { return m_engine; }
    bool IsTrusted() const { return m_engine->m_isTrusted; }
    template <class... Values>
    void Call(EngineCall call, const Values&... values)
    {
        m_engine->Call(m_number, call, values...);
    }

    void Arrange();  // gives the page its size and, once it is complete, its colours
    void Draw(CDC& dc);

    // What the page has told last.
    QString GetTitle() const { return m_title; }
    bool IsLeaving() const { return m_isLeaving; }
    bool IsSilent() const { return !HasAnswered(m_askedBefore); }  // true: a script or a server keeps it busy
    bool HasSelection() const { return m_hasSelection; }
    bool IsAnswer() const { return m_isAnswer; }
    UINT GetCursorId() const
    {
        return m_cursor == Qt::PointingHandCursor ? IDC_HAND : m_cursor == Qt::IBeamCursor ? IDC_IBEAM : IDC_ARROW;
    }

    // True while the user is in a field of the page, or may have gone into one with a press that it hasn't answered.
    bool TakesKeys() const { return !HasAnswered(m_press) || m_hasCaret; }
    // Hands input to the page. False: the window must handle the message, too.
    bool TakeInput(const MSG& message);
    void Copy() { SendKey(Qt::Key_C, {}, Qt::ControlModifier); }
    void Paste() { SendKey(Qt::Key_V, {}, Qt::ControlModifier); }
    bool CanGoBack() const { return m_hasWayFailed || (m_clicks > 0 && m_canGoBack); }
    void GoBack();
    void CloseMessage(bool isYes = false);  // ends the message that the page shows, if any
    void AskToLeave(std::function<void()> leave, bool isReload);

    // Called by the process.
    void Take(EngineReport report, QDataStream& values);
    void OnLoadEnded(const QString& failure, int number);

private:
    // Reports of the page
    void OnBegun(const QUrl& url, bool isAwaited, int step, bool isLink);
    void OnWayFailed(const QUrl& url, const QString& failure, int number, bool isForm);
    void OnCall(const QString& name, const QString& argumentsJson);
    void OnMessage(int type, const QUrl& origin, const QString& text, const QString& proposal);
    void OnLink(const QUrl& url);

    void ShowMessage(cstr text, UINT type, std::function<void()> leave = {}, std::optional<CString> proposal = {});
    bool IsHeard() const { return m_host.GetHeard().get() == this; }
    void Report(std::function<void()> step);
    void PassMouse(const MSG& message);
    bool DropsPress();  // true: the press was made before the user could aim at this page, and is dropped
    bool PassKey(const MSG& message);  // false: the page has no use for the key
    void PassCharacter(char32_t character);
    void PassComposition();
    void PassWheel(int delta);
    void SendInput(const PageInput& input);
    void SendKey(int qtKey, const QString& text, Qt::KeyboardModifiers held);
    // Asks the page for a sign of life, which it gives after what it was told before. Returns the question's number.
    int Ask();
    // A page whose message waits for the user can't answer.
    bool HasAnswered(int question) const { return m_message || question <= m_answered; }
    void TakePicture();

    static inline int s_lastNumber = 0;

    CWebViewHost& m_host;
    const std::shared_ptr<CEngineProcess> m_engine;
    int m_number = 0;                    // of the last load
    std::unique_ptr<CDialog> m_message;  // for whose answer the page waits
    std::function<void()> m_leave;  // what yes to the client's own question leads to; null: m_message is the page's
    bool m_hasWayFailed = false;    // true until the user has read so: a step back would leave the page that stays
    int m_step = 0;                 // how many steps lead back to the page that the window has loaded
    std::vector<int> m_links;       // the steps that were links
    int m_clicks = 0;  // less the steps back; without a limit a page that keeps adding steps would hold the user
    std::chrono::steady_clock::time_point m_cameAt;  // when the page replaced another one, or a press was dropped

    QTimer m_pulse;
    int m_asked = 0, m_answered = 0;            // the last questions
    int m_askedAtPulse = 0, m_askedBefore = 0;  // at the last pulse, and at the one before
    int m_press = 0;                            // the question that the page was asked after the last press

    QString m_title;
    bool m_canGoBack = false;
    bool m_isLeaving = false;
    bool m_awaitsAnswer = false;  // true: the user has sent a form
    bool m_isAnswer = false;      // true: the page is the answer to a form, and can't be loaded again
    bool m_hasSelection = false;
    Qt::CursorShape m_cursor = Qt::ArrowCursor;
    bool m_hasCaret = false;       // true while a text field of the page has the focus
    bool m_takesKeysOnly = false;  // true in a password or a list, where nothing is composed
    QRect m_caret;

    QImage m_picture;
    // The process's file with a picture that was not read yet, its size, and its pixels to a point.
    std::optional<std::tuple<int, QSize, double>> m_nextPicture;
};

CString JsonOf(const std::vector<CString>& texts);  // returns the texts as a JSON array
