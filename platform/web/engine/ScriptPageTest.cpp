// A program of its own, as the engine is. What the client sees of its pages is tested in ui/html.
#define DOCTEST_CONFIG_IMPLEMENT
#include "platform/web/engine/ScriptPage.h"

#include <QApplication>
#include <doctest/doctest.h>
#include <httplib.h>
#include <iostream>
#include <unistd.h>

namespace {

struct Listener : IScriptPageListener {
    void OnChanged() override {}
    void OnBegun(const QUrl&) override {}
    void OnLoadEnded(const QUrl&, const QString&, int) override {}
    QString OnCall(const QString&, const QString&) override
    {
        ++calls;
        return {};
    }
    void OnMessage(const QUrl&, const QString&, bool) override {}
    void OnPrint() override {}
    void OnSentElsewhere(const QUrl&) override {}
    bool OnLink(const QUrl&) override { return false; }
    int OnFile(const QUrl&, const QString&, bool) override { return 0; }

    int calls = 0;
};

bool RunsUntil(const std::function<bool()>& isTrue)
{
    const auto end = std::chrono::steady_clock::now() + std::chrono::seconds(60);
    while (!isTrue() && std::chrono::steady_clock::now() < end)
        QCoreApplication::processEvents(QEventLoop::AllEvents, 10);
    return isTrue();
}

}  // namespace

// A popup of Qt's gets all clicks and keys of the desktop, until it closes.
TEST_CASE("a page that keeps opening its calendar opens no popup")
{
    httplib::Server http;
    http.Get("/", [](const httplib::Request&, httplib::Response& answer) {
        answer.set_content(R"(<body bgcolor=red><input type=date id=day><script>
            onclick = () => setInterval(() => { day.blur(); day.showPicker(); external.Asked(); }, 100);</script>)",
                           "text/html; charset=utf-8");
    });
    const QUrl server(QString("http://127.0.0.1:%1/").arg(http.bind_to_any_port("127.0.0.1")));
    const std::jthread serving([&] { http.listen_after_bind(); });

    Listener listener;
    const std::unique_ptr<IScriptPage> page = MakeScriptPage({server, {}, {}}, true, listener);
    page->Arrange({400, 300}, Qt::white, true);
    // The engine drops clicks until the page is drawn.
    CHECK(RunsUntil([&] { return page->TakePicture().pixelColor(200, 200) == Qt::red; }));
    for (const QEvent::Type type : {QEvent::MouseButtonPress, QEvent::MouseButtonRelease})
        page->SendInput({.type = type, .point = {200, 200}, .button = Qt::LeftButton});
    CHECK(RunsUntil([&] { return QApplication::activePopupWidget() || listener.calls >= 10; }));
    CHECK_FALSE(QApplication::activePopupWidget());
    http.stop();
}

int main(int argc, char** argv)
{
    qputenv("QT_QPA_PLATFORM", "offscreen");
    qputenv("QTWEBENGINE_DISABLE_SANDBOX", "1");  // it doesn't run as root
    PrepareEngine();
    QApplication application(argc, argv);
    const int result = doctest::Context(argc, argv).run();
    std::cout.flush();
    _exit(result);  // the engine can't be taken down in order
}
