// A program that ends with 0 when the script engine can show a page. Where it cannot, the engine ends the whole
// process.
#include <QGuiApplication>
#include <QWebEnginePage>
#include <QWebEngineProfile>
#include <unistd.h>

int main(int argc, char** argv)
{
    constexpr int mostSeconds = 10;
    alarm(mostSeconds);
    qputenv("QT_QPA_PLATFORM", "offscreen");
    qputenv("QT_QUICK_BACKEND", "software");
    QCoreApplication::setAttribute(Qt::AA_ShareOpenGLContexts);

    QGuiApplication application(argc, argv);
    QWebEngineProfile profile;
    QWebEnginePage page(&profile);
    QObject::connect(&page, &QWebEnginePage::loadFinished,
                     [](bool isLoaded) { _exit(isLoaded ? EXIT_SUCCESS : EXIT_FAILURE); });
    page.load(QUrl("about:blank"));
    application.exec();
    return EXIT_FAILURE;
}
