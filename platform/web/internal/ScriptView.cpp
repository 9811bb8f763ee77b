#include "platform/web/internal/ScriptView.h"

#include "platform/core/Calendar.h"
#include "platform/core/Encoding.h"
#include "platform/dialogs/MessageBox.h"
#include "platform/drawing/DC.h"
#include "platform/drawing/Theme.h"
#include "platform/drawing/internal/Surface.h"
#include "platform/resources/Resources.h"
#include "platform/system/Clipboard.h"
#include "platform/windows/Composition.h"
#include "platform/windows/SeenPicture.h"
#include "platform/windows/WindowPicture.h"
#include "platform/windows/internal/Input.h"

#include <QJsonArray>
#include <QJsonDocument>
#include <fcntl.h>
#include <unistd.h>

namespace {

constexpr UINT IDS_NOT_LOGGED_IN = 60110;  // 未登入
constexpr UINT IDS_PAGE_SAYS = 46826;      // 網頁 %s 的訊息：
constexpr UINT IDS_LEAVE_PAGE = 46827;     // 確定要離開這個網頁嗎？...
constexpr UINT IDS_LEAVE_FORM = 46829;     // 表單已送出，可能已經生效。...
constexpr UINT IDS_SEND_AGAIN = 46833;     // 這個網頁要再送出一次剛才的表單，...

// Gives a page that can be dark the program's colours, but the same ones only once: the page may have changed them.
constexpr const char* colorScript = R"(
var colors = 'color-scheme: %1; background-color: %2; color: %3; --price-up: %4; --price-down: %5';
if (document.colors != colors && document.querySelector('meta[name="color-scheme" i][content~="dark" i]'))
    document.documentElement.style.cssText += document.colors = colors;
)";

// The message for a network error of the engine; 0: there is no text for this number.
UINT TextOfEngineError(int number)
{
    constexpr int lastRefused = -109, firstRefused = -100, notResolved = -105, notResolvedByProxy = -137, timedOut = -7;
    constexpr int connectionTimedOut = -118, noPort = -312, lastUncertified = -299, firstUncertified = -200;
    if (number == CEngineProcess::ENDED_BY_LOGOUT)
        return IDS_NOT_LOGGED_IN;
    if (number == 0)
        return IDS_PAGE_HAS_ENDED;
    if (number == notResolved || number == notResolvedByProxy)
        return WebFailure::ServerNotFound;
    if (number == timedOut || number == connectionTimedOut)
        return WebFailure::ServerSilent;
    if ((number >= lastRefused && number <= firstRefused) || number == noPort)
        return WebFailure::NotConnected;
    return number >= lastUncertified && number <= firstUncertified ? WebFailure::NotCertified : 0;
}

struct MouseEvent {
    UINT message;
    QEvent::Type type;
    Qt::MouseButton button;
};

// A double click is sent as a second press, since the engine counts the clicks by itself.
constexpr MouseEvent mouseEvents[] = {
    {WM_MOUSEMOVE, QEvent::MouseMove, Qt::NoButton},
    {WM_LBUTTONDOWN, QEvent::MouseButtonPress, Qt::LeftButton},
    {WM_LBUTTONDBLCLK, QEvent::MouseButtonPress, Qt::LeftButton},
    {WM_LBUTTONUP, QEvent::MouseButtonRelease, Qt::LeftButton},
    {WM_CANCELMODE, QEvent::MouseButtonRelease, Qt::LeftButton},  // WM_LBUTTONUP doesn't follow a cancelled drag
    {WM_RBUTTONDOWN, QEvent::MouseButtonPress, Qt::RightButton},
    {WM_RBUTTONUP, QEvent::MouseButtonRelease, Qt::RightButton},
};

Qt::KeyboardModifiers HeldModifiers()
{
    return Qt::KeyboardModifiers()
        .setFlag(Qt::ShiftModifier, IsKeyDown(VK_SHIFT))
        .setFlag(Qt::ControlModifier, IsKeyDown(VK_CONTROL))
        .setFlag(Qt::AltModifier, IsKeyDown(VK_MENU));
}

}  // namespace

CScriptView::CScriptView(std::shared_ptr<CEngineProcess> engine, CWebViewHost& host)
    : m_host(host)
    , m_engine(std::move(engine))
{
    m_pulse.callOnTimeout([this] {
        m_askedBefore = std::exchange(m_askedAtPulse, Ask());
        m_host.Invalidate();
    });
    m_pulse.start(std::chrono::seconds(10));  // a page that doesn't answer from one pulse to the next is called silent
}

CScriptView::~CScriptView()
{
    m_engine->m_pages.erase(m_number);
    Call(EngineCall::ClosePage);
}

void CScriptView::Load(const WebRequest& request)
{
    const QByteArray postData = request.postData ? QByteArray::fromStdString(*request.postData) : QByteArray();
    m_message.reset();
    m_engine->m_pages.erase(m_number);
    const int before = std::exchange(m_number, ++s_lastNumber);
    m_engine->m_pages[m_number] = this;
    m_engine->Call(before, EngineCall::Load, m_number, QUrl(ToQt(request.url)),
                   QByteArray::fromStdString(request.headers), postData, QUrl(ToQt(*m_host.m_trustedServer)));
    m_answered = m_asked;  // nobody answers what the page before was asked
    Arrange();
}

void CScriptView::Take(EngineReport report, QDataStream& values)
{
    // Hands the values of a report to the function for it.
    const auto pass = [&]<class... Values>(void (CScriptView::*take)(Values...)) {
        std::apply(std::bind_front(take, this), Read<std::remove_cvref_t<Values>...>(values));
    };
    switch (report) {
    case EngineReport::State:
        values >> m_title >> m_canGoBack >> m_isLeaving >> m_awaitsAnswer >> m_isAnswer >> m_hasSelection >> m_cursor
            >> m_hasCaret >> m_takesKeysOnly >> m_caret;
        return m_host.Invalidate();  // the sign over a page that is leaving comes or goes
    case EngineReport::Picture: m_nextPicture = Read<int, QSize, double>(values); return m_host.Invalidate();
    case EngineReport::Answer:
        m_answered = std::max(m_answered, std::get<0>(Read<int>(values)));  // the page before may answer late
        return m_host.Invalidate();
    case EngineReport::Begun: return pass(&CScriptView::OnBegun);
    case EngineReport::Moved:
        return Report([this, url = FromQt(std::get<0>(Read<QUrl>(values)))] { m_host.OnScriptPageBegun(url, false); });
    case EngineReport::LoadEnded: return pass(&CScriptView::OnLoadEnded);
    case EngineReport::WayFailed: return pass(&CScriptView::OnWayFailed);
    case EngineReport::Paper:
        return Report([this, sheets = std::get<0>(Read<QByteArrayList>(values))] {
            m_host.m_sheets.assign(sheets.begin(), sheets.end());
            if (!std::exchange(m_host.m_awaitsPaper, false))  // the page itself wants to be printed
                m_host.OnPrintAsked();
        });
    case EngineReport::Message: return pass(&CScriptView::OnMessage);
    case EngineReport::TabbedOut: return void(m_host.GetParent()->PostMessage(WM_KEYDOWN, VK_TAB));
    case EngineReport::SentElsewhere:
        return Report([this, url = FromQt(std::get<0>(Read<QUrl>(values)))] { m_host.OnSentElsewhere(url); });
    case EngineReport::Link: return pass(&CScriptView::OnLink);
    case EngineReport::File: {
        const auto [number, url, name] = Read<int, QUrl, QString>(values);
        const auto file = m_engine->MakeFile(number, FromQt(url), FromQt(name));
        return Report([this, file] { m_host.OfferFile(file); });
    }
    case EngineReport::Call: return pass(&CScriptView::OnCall);
    default: return;  // no page tells the others
    }
}

int CScriptView::Ask()
{
    Call(EngineCall::Ask, ++m_asked);
    return m_asked;
}

// The background of untrusted pages is white, which most pages expect.
void CScriptView::Arrange()
{
    if (m_message)
        m_message->CenterWindow();
    Call(EngineCall::Arrange, ToQt(m_host.GetClientRect().Size()),
         IsTrusted() ? ToQColor(m_host.GetPageTheme(false).ground) : QColor(Qt::white), m_host.m_hasScrollBars);
    const Theme theme = m_host.GetPageTheme(true);
    const auto name = [](COLORREF color) { return ToQColor(color).name(); };
    Call(EngineCall::RunApart, QString(colorScript)
                                   .arg(BlackOrWhiteOn(theme.ground) == RGB(0, 0, 0) ? "light" : "dark",
                                        name(theme.ground), name(theme.ink), name(theme.up), name(theme.down)));
}

void CScriptView::Draw(CDC& dc)
{
    dc.FillSolidRect(m_host.GetClientRect(), m_host.GetPageTheme(false).ground);
    if (m_nextPicture)
        TakePicture();
    if (const CBitmap page(std::make_shared<CSurface>(m_picture)); !m_picture.isNull())
        // A page of the program's server can't change its colours at once for white paper.
        dc.DrawBitmap(IsTrusted() && IsOnPaper(dc) ? page.TurnedFor(GetTheme().ground) : page,
                      {CPoint(), FromQt(m_picture.deviceIndependentSize().toSize())},
                      {CPoint(), FromQt(m_picture.size())});
    if (m_host.HasFocus())
        m_takesKeysOnly ? KeepInputMethodOff(m_host) : m_host.SetInputCaret(FromQt(m_caret));
}

void CScriptView::TakePicture()
{
    const auto [number, size, ratio] = *std::exchange(m_nextPicture, {});
    const QByteArray path = QString("/proc/%1/fd/%2").arg(m_engine->m_process->processId()).arg(number).toLatin1();
    const int handle = open(path, O_RDONLY | O_CLOEXEC | O_NONBLOCK);  // a pipe in place of the file would block
    QImage picture(size, QImage::Format_ARGB32_Premultiplied);
    const qint64 bytes = picture.sizeInBytes();
    if (bytes <= CEngineProcess::MOST_BYTES && read(handle, picture.bits(), bytes) == bytes) {
        picture.setDevicePixelRatio(ratio);
        m_picture = picture;
    }
    close(handle);
    Call(EngineCall::TakePicture);
}

bool CScriptView::TakeInput(const MSG& message)
{
    switch (message.message) {
    case WM_KEYDOWN: return PassKey(message);
    case WM_CHAR: PassCharacter(static_cast<char32_t>(message.wParam)); return true;
    case WM_IME_COMPOSITION: PassComposition(); return true;
    case WM_MOUSEWHEEL: PassWheel(static_cast<short>(HIWORD(message.wParam))); return true;
    case WM_SETFOCUS: m_message ? void(m_message->SetFocus()) : SendInput({QEvent::FocusIn}); return false;
    case WM_KILLFOCUS:
        if (m_host.IsChild(CWnd::FromHandle(HWND(message.wParam))))  // its own message: the user hasn't left
            return false;
        m_engine->m_mayCopy = false;
        SendInput({QEvent::FocusOut});
        return false;
    default: PassMouse(message); return false;
    }
}

void CScriptView::PassMouse(const MSG& message)
{
    const auto kind = std::ranges::find(mouseEvents, message.message, &MouseEvent::message);
    if (kind == std::end(mouseEvents) || m_message || (kind->type == QEvent::MouseButtonPress && DropsPress()))
        return;
    if (message.message == WM_LBUTTONDOWN)  // also where the window takes no keys itself, and hands on its pane's
        SendInput({QEvent::FocusIn});
    SendInput({.type = kind->type,
               .modifiers = HeldModifiers(),
               .point = ToQt(UnpackPoint(message.lParam)),
               .button = kind->button,
               .held = Qt::MouseButtons::fromInt(message.wParam & (MK_LBUTTON | MK_RBUTTON)),  // Qt has the same flags
               .time = GetTickCount(),
               // The right button opens a menu at once.
               .isClick = message.message == WM_LBUTTONUP || message.message == WM_RBUTTONDOWN});
    if (kind->type == QEvent::MouseButtonPress)
        m_press = Ask();
}

bool CScriptView::DropsPress()
{
    if (std::max(m_cameAt, CSeenPicture::s_hitCameAt) <= CSeenPicture::GetAimTime())
        return false;
    m_cameAt = std::chrono::steady_clock::now();  // otherwise the last press of a quick series would get through
    DropPress(m_host);
    return true;
}

bool CScriptView::PassKey(const MSG& message)
{
    const UINT key = static_cast<UINT>(message.wParam);
    // A held key's repeats would press a button of the page that comes next. In a text field Space is a letter.
    const bool presses = key == VK_RETURN || (key == VK_SPACE && !m_hasCaret);
    if (presses && (HIWORD(message.lParam) & KF_REPEAT || DropsPress())) {
        MSG character;
        PeekMessage(&character, message.hwnd, WM_CHAR, WM_CHAR, PM_REMOVE);
        return true;
    }
    const bool isShortcut = (IsKeyDown(VK_CONTROL) || IsKeyDown(VK_MENU)) && key >= '0' && key <= 'Z';
    const int qtKey = QtKeyOf(key);
    // Qt numbers the keys that edit and move in a row, apart from Shift and the function keys.
    if (!isShortcut && (qtKey < Qt::Key_Escape || qtKey > Qt::Key_PageDown))
        return false;
    SendKey(qtKey, key == VK_TAB || key == VK_RETURN ? QChar(key) : QString(), HeldModifiers());
    return true;
}

// Types a letter, also one with two parts, by keys: the input method's texts reach no other site's frame.
void CScriptView::PassCharacter(char32_t character)
{
    for (const QChar part : character >= ' ' ? ToQt(ToUtf8(character)) : QString())
        SendKey(part.toUpper().unicode(), part, HeldModifiers());
}

void CScriptView::PassComposition()
{
    const CString text = GetCompositionText();
    const int caret = static_cast<int>(ToQt(text.Left(GetCompositionMarks().caret)).size());
    SendInput({.type = QEvent::InputMethod, .number = caret, .text = ToQt(text)});
    if (text.empty())  // the engine drops the last letter only when a key follows, here one that no page heeds
        SendInput({.type = QEvent::KeyRelease, .number = Qt::Key_F24});
}

void CScriptView::PassWheel(int delta)
{
    CPoint point = GetCursorPos();
    m_host.ScreenToClient(&point);
    SendInput({QEvent::Wheel, HeldModifiers() & Qt::ShiftModifier, ToQt(point), delta});
}

void CScriptView::GoBack()
{
    if (m_hasWayFailed)
        return CloseMessage(true);
    --m_clicks;
    Load({});
}

// Tells the host, unless the user has chosen another page by then.
void CScriptView::Report(std::function<void()> step)
{
    if (IsHeard())
        m_host.MakeReporter()(std::move(step));
}

void CScriptView::OnBegun(const QUrl& url, bool isAwaited, int step, bool isLink)
{
    if (!m_leave)
        m_message.reset();  // of the page before. With the client's own question, the user's new address would go.
    m_answered = m_asked;   // the question may have gone to that page
    m_hasWayFailed = false;
    SendInput({m_host.HasFocus() ? QEvent::FocusIn : QEvent::FocusOut});  // a page behind a text has not heard it
    // Another page is there, or the one below a window that has closed. A quick second press would pay in it unseen.
    if (step < m_step || FromQt(url) != m_host.m_request.url)
        m_cameAt = std::chrono::steady_clock::now();
    if (isAwaited) {
        m_picture = {};
        m_nextPicture.reset();
    }
    if (isAwaited && step == 0)  // otherwise the page was loaded again
        m_clicks = 0;
    const auto linksBefore = std::ssize(m_links);
    std::erase_if(m_links, [step](int link) { return link > step; });
    if (isLink)
        m_links.push_back(step);
    std::optional<int> visits;
    if (std::exchange(m_step, step) != step || isLink)
        visits = static_cast<int>(std::ssize(m_links) - linksBefore);
    Report([this, url = FromQt(url), isAwaited, visits] { m_host.OnScriptPageBegun(url, isAwaited, visits); });
}

void CScriptView::OnLoadEnded(const QString& failure, int number)
{
    const Error error{m_awaitsAnswer ? IDS_FORM_UNANSWERED : TextOfEngineError(number), FromQt(failure)};
    Report([this, error, number] { m_host.OnScriptPageLoaded(error, number); });
}

// Lets the page itself show the message: it waits meanwhile, so one that keeps trying has no second one.
void CScriptView::OnWayFailed(const QUrl& url, const QString& failure, int number, bool isForm)
{
    const UINT textId = TextOfEngineError(number);
    const CString text =
        fmt::format("{}\n{}\n{}\n{}", LoadString(IDS_PAGE_NOT_SHOWN), HostOf(FromQt(url)),
                    textId ? LoadString(textId) : FromQt(failure), isForm ? LoadString(IDS_FORM_UNANSWERED) : "");
    m_hasWayFailed = true;
    Call(EngineCall::RunApart, ToQt("alert(..." + JsonOf({text}) + ")"));
}

void CScriptView::OnCall(const QString& name, const QString& argumentsJson)
{
    if (!IsTrusted() || !IsHeard())
        return Call(EngineCall::AnswerCall, QString());
    std::vector<CString> arguments;
    for (const QJsonValue value : QJsonDocument::fromJson(argumentsJson.toUtf8()).array())
        arguments.push_back(FromQt(value.toString()));
    const auto self = m_host.GetHeard();  // the call may close the page
    Call(EngineCall::AnswerCall, ToQt(m_host.OnPageCall(FromQt(name), arguments)));
}

// The message stands in the page's window, and says whose it is: otherwise it could pass for the program's own.
void CScriptView::OnMessage(int type, const QUrl& origin, const QString& text, const QString& proposal)
{
    if (!IsHeard())
        return Call(EngineCall::AnswerMessage, false, QString());
    const bool isOwn = IsTrusted() && IsSameServer(FromQt(origin), *m_host.m_trustedServer);
    const CString site = origin.host().isEmpty() ? m_host.GetUrl() : FromQt(origin);  // empty: a frame without address
    const UINT textId = type == BeforeUnload ? IDS_LEAVE_PAGE : type == SendAgain ? IDS_SEND_AGAIN : 0;
    const CString message = (isOwn ? "" : Format(LoadString(IDS_PAGE_SAYS), HostOf(site)) + "\n\n")
                            + (textId ? LoadString(textId) : FromQt(text));
    if (type == Prompt)
        return ShowMessage(message, MB_OKCANCEL, {}, FromQt(proposal));
    if (type != ChooseFile)
        return ShowMessage(message, (type == Alert ? MB_OK : MB_YESNO) | MB_NAMEDANSWERS);
    Report([=, this, engine = m_engine, number = m_number] {
        const auto answer = m_host.AskForFile(proposal == "FileModeOpenMultiple");
        // The host may be gone.
        engine->Call(number, EngineCall::AnswerMessage, answer.has_value(), ToQt(answer.value_or("")));
    });
}

void CScriptView::ShowMessage(cstr text, UINT type, std::function<void()> leave, std::optional<CString> proposal)
{
    m_leave = std::move(leave);
    const auto answered = [this](int button) {
        PostCall(m_message->GetSafeHwnd(), [this, button] { CloseMessage(button == IDYES || button == IDOK); });
    };
    m_message = ShowMessageInside(m_host, text, type, answered, std::move(proposal));
}

void CScriptView::CloseMessage(bool isYes)
{
    m_hasWayFailed = false;
    if (const auto message = std::exchange(m_message, {})) {
        Call(EngineCall::AnswerMessage, isYes, ToQt(message->GetDlgItemText(IDC_MESSAGE_TEXT)));
        if (const auto leave = std::exchange(m_leave, {}); leave && isYes)
            leave();
        message->DestroyWindow();  // gives the keys back to the page, which takes none before it has its answer
    }
}

void CScriptView::AskToLeave(std::function<void()> leave, bool isReload)
{
    if (!m_awaitsAnswer && !(isReload && m_isAnswer))
        return leave();
    CloseMessage();
    // An answer is left for its form: some banks pay again when they are only asked for the answer's address.
    if (isReload && m_isAnswer && CanGoBack())
        leave = [this] { GoBack(); };
    ShowMessage(LoadString(IDS_LEAVE_FORM), MB_YESNO | MB_NAMEDANSWERS, leave);
}

void CScriptView::OnLink(const QUrl& url)
{
    const WebLink link = IsTrusted() && url.fileName() == "KeloEvent"
                             ? WebLink{WebLink::Kind::Event, FromQt(url.query(QUrl::FullyDecoded))}
                             : WebLink{WebLink::Kind::Address, FromQt(url)};
    Report([this, link] { m_host.OnLinkClicked(link); });
}

void CScriptView::SendInput(const PageInput& input)
{
    if (input.type == QEvent::InputMethod && !TakesKeys())  // at a button the engine would write into another field
        return;
    m_clicks += input.isClick ? 1 : 0;
    m_engine->m_mayCopy |= input.isClick;
    Call(EngineCall::SendInput, input);
}

void CScriptView::SendKey(int qtKey, const QString& text, Qt::KeyboardModifiers held)
{
    if ((qtKey == Qt::Key_V && held & Qt::ControlModifier) || (qtKey == Qt::Key_Insert && held & Qt::ShiftModifier))
        m_engine->Call(0, EngineCall::SetClipboard, ToQt(GetClipboardText()));
    // With Escape the user closes things, and a window that he has just closed would come back. With Tab he passes by.
    const bool isClick = qtKey != Qt::Key_Escape && qtKey != Qt::Key_Tab;
    SendInput({.type = QEvent::KeyPress, .modifiers = held, .number = qtKey, .text = text, .isClick = isClick});
    SendInput({.type = QEvent::KeyRelease, .modifiers = held, .number = qtKey, .text = text});
}

CString JsonOf(const std::vector<CString>& texts)
{
    return QJsonDocument(QJsonArray::fromStringList(ToQt(texts))).toJson(QJsonDocument::Compact).toStdString();
}
