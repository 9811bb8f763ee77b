// A program of its own, as the engine is. What the client sees of its pages is tested in ui/html.
#define DOCTEST_CONFIG_IMPLEMENT
#include "platform/web/engine/ScriptPage.h"
#include "platform/web/engine/Client.h"

#include <QApplication>
#include <QColor>
#include <doctest/doctest.h>
#include <httplib.h>
#include <iostream>
#include <sys/socket.h>

// A popup of Qt's gets all clicks and keys, until it closes.
TEST_CASE("a page that keeps opening its calendar opens no popup")
{
    httplib::Server http;
    http.Get("/", [](const httplib::Request&, httplib::Response& answer) {
        answer.set_content(R"(<body><input type=date id=day><script>
            onclick = () => setInterval(() => { day.blur(); day.showPicker(); external.Asked(); }, 100);</script>)",
                           "text/html; charset=utf-8");
    });
    const QUrl server(QString("http://127.0.0.1:%1/").arg(http.bind_to_any_port("127.0.0.1")));
    const std::jthread serving([&] { http.listen_after_bind(); });

    int ends[2];
    REQUIRE(socketpair(AF_UNIX, SOCK_STREAM, 0, ends) == 0);
    dup2(ends[0], STDIN_FILENO);
    dup2(ends[0], STDOUT_FILENO);
    CClient client(ServeClient);

    // Clicks at each new picture, since the engine drops clicks until the page is drawn.
    std::atomic<int> calls = 0;
    std::thread([&calls, server, end = ends[1]] {
        QFile stream;
        stream.open(end, QIODevice::ReadWrite | QIODevice::Unbuffered);
        WriteMessage(stream, 1, EngineCall::Load, server, PageHeaders(), QByteArray(), true);
        WriteMessage(stream, 1, EngineCall::Arrange, QSize(400, 300), QColor(Qt::white), true);
        for (QDataStream reports(&stream); reports.status() == QDataStream::Ok;) {
            const auto [message] = Read<QByteArray>(reports);
            QDataStream values(message);
            const auto [number, report] = Read<int, EngineReport>(values);
            if (report == EngineReport::Picture) {
                for (const QEvent::Type type : {QEvent::MouseButtonPress, QEvent::MouseButtonRelease})
                    WriteMessage(stream, 1, EngineCall::SendInput,
                                 PageInput{.type = type, .point = {200, 200}, .button = Qt::LeftButton});
                WriteMessage(stream, 1, EngineCall::TakePicture);
            } else if (report == EngineReport::Call) {
                ++calls;
                WriteMessage(stream, 1, EngineCall::AnswerPage, QString());
            }
        }
    }).detach();

    const auto end = std::chrono::steady_clock::now() + std::chrono::seconds(60);
    while (!QApplication::activePopupWidget() && calls < 10 && std::chrono::steady_clock::now() < end) {
        client.HearIfCalled();
        QCoreApplication::processEvents(QEventLoop::AllEvents, 10);
    }
    CHECK(calls >= 10);
    CHECK_FALSE(QApplication::activePopupWidget());
    http.stop();
}

int main(int argc, char** argv)
{
    qputenv("QT_QPA_PLATFORM", "offscreen");
    qputenv("QTWEBENGINE_DISABLE_SANDBOX", "1");  // it doesn't run as root
    PrepareEngine();
    QApplication application(argc, argv);
    doctest::Context tests(argc, argv);
    tests.setCout(&std::cerr);  // the standard output is the client's
    _exit(tests.run());         // the engine can't be taken down in order
}
