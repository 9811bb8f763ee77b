#include "simulator/host/EmbeddedServices.h"

#include "platform/core/Files.h"
#include "simulator/content/ContentServer.h"
#include "simulator/content/cloud/CloudShelf.h"
#include "simulator/content/downloads/DownloadShelf.h"
#include "simulator/control/ControlSocket.h"
#include "simulator/host/BrokerHost.h"
#include "simulator/host/EmbeddedLogin.h"
#include "simulator/host/EmbeddedRouter.h"
#include "simulator/host/EmbeddedSession.h"
#include "simulator/host/LoginHost.h"
#include "simulator/host/MarketCommands.h"
#include "simulator/host/MarketFeed.h"
#include "simulator/host/Pacer.h"
#include "simulator/pages/PageServer.h"

namespace {

constexpr std::size_t MOST_SETTINGS_BYTES = 1 << 20;
constexpr int MOST_OF_A_HABIT = 1'000'000'000;

Guarded<std::weak_ptr<CEmbeddedServices>> s_running;

Path DefaultFolder()
{
    const char* named = std::getenv("EMBEDDED_FOLDER");
    return named && *named ? Path(named) : DataFolder() / "embedded";
}

// Carries out "habit", "habit NAME [VALUE]", "habit NAME off" and "habit off".
CommandAnswer ChangeHabits(CHabits& habits, const CCommandArguments& arguments)
{
    if (arguments.Count() == 0)
        return CommandAnswer::Ok(habits.Describe());
    if (arguments.Count() == 1 && arguments.Word(0) == "off") {
        habits.ClearAll();
        return CommandAnswer::Ok();
    }
    const auto value = arguments.Count() == 1       ? 1
                       : arguments.Word(1) == "off" ? 0
                                                    : arguments.Integer(1, -MOST_OF_A_HABIT, MOST_OF_A_HABIT);
    if (!value || arguments.Count() > 2)
        return CommandAnswer::Error("usage: habit [NAME [VALUE]], habit [NAME] off");
    return habits.Set(arguments.Word(0), *value) ? CommandAnswer::Ok()
                                                 : CommandAnswer::Error("unknown habit; " + habits.Describe());
}

}  // namespace

std::shared_ptr<CEmbeddedServices> CEmbeddedServices::Start(const EmbeddedOptions& options)
{
    const auto services = std::make_shared<CEmbeddedServices>(options);
    s_running.Exchange(services);
    SetServers(services);
    return services;
}

std::shared_ptr<CEmbeddedServices> CEmbeddedServices::Shared()
{
    return s_running.With([](std::weak_ptr<CEmbeddedServices>& running) {
        std::shared_ptr<CEmbeddedServices> services = running.lock();
        if (!services)
            running = services = std::make_shared<CEmbeddedServices>(EmbeddedOptions{}, Morning::Follows);
        return services;
    });
}

CEmbeddedServices::CEmbeddedServices(const EmbeddedOptions& options, Morning morning)
{
    OpenFolder(options);
    const CTime notBefore = CBrokerHost::LastJournalMoment(m_context).value_or(CTime());

    m_market = std::make_unique<CMarket>(m_context);
    m_feed = std::make_unique<CMarketFeed>(m_context, *m_market, [this](cstr key) {
        if (m_context.habits.Has(Habit::KeyWrong))
            m_login->Service().CallKeyWrong(key);
        return m_login->Service().HasSession(key);
    });
    m_market->Open(m_market->StartTime(notBefore, CPacer::LastMoment(m_context).value_or(CTime())));
    AddMarketCommands(m_context, *m_market, *m_feed);
    m_context.commands.Add("habit", std::bind_front(ChangeHabits, std::ref(m_context.habits)));
    for (const bool isAway : {true, false}) {
        m_context.commands.AddPlain(isAway ? "broker away" : "broker back", [this, isAway] {
            m_isBrokerAway = isAway;
            return CommandAnswer::Ok();
        });
    }
    m_login = std::make_unique<CLoginHost>(m_context);
    m_broker = std::make_unique<CBrokerHost>(m_context, *m_market, m_feed->PastDays());
    m_pacer = std::make_unique<CPacer>(m_context, *m_market, *m_feed, notBefore);

    OpenPages();
    OpenContentServer();
    m_pacer->Start();
    if (morning == Morning::HasPassed)
        m_feed->Deliver();  // drops the events of the hours since the opening: no client listens yet
    RunStartCommands();
    OpenControlSocket();
}

CEmbeddedServices::~CEmbeddedServices() = default;

std::shared_ptr<IQuoteFeed> CEmbeddedServices::OpenQuoteFeed()
{
    return {shared_from_this(), m_feed.get()};
}

std::shared_ptr<ILoginServer> CEmbeddedServices::OpenLoginServer()
{
    return MakeEmbeddedLoginServer(shared_from_this());
}

std::unique_ptr<IBrokerSession> CEmbeddedServices::OpenBrokerSession(cstr applicationId)
{
    return std::make_unique<CEmbeddedSession>(shared_from_this(), applicationId);
}

std::unique_ptr<IOrderRouter> CEmbeddedServices::OpenOrderRouter(IOrderRouter::Follower follower)
{
    return std::make_unique<CEmbeddedRouter>(shared_from_this(), std::move(follower));
}

std::string CEmbeddedServices::Do(std::string_view command)
{
    std::unique_lock lock(m_context.mutex);
    const CTime before = m_context.clock.Now();
    const std::string answer = m_context.commands.Run(command);
    const bool hasTimePassed = m_context.clock.Now() != before;
    lock.unlock();

    m_feed->Deliver();
    if (hasTimePassed)
        m_feed->TellTime();
    return answer;
}

ITradingMarket& CEmbeddedServices::Market()
{
    return *m_market;
}

IQuoteFeed& CEmbeddedServices::Feed()
{
    return *m_feed;
}

void CEmbeddedServices::OpenFolder(const EmbeddedOptions& options)
{
    m_context.folder = options.folder.empty() ? DefaultFolder() : options.folder;
    if (const Result<> made = MakeFolders(m_context.folder); !made)
        m_context.settings.Complain(made.error().detail);

    if (const Path file = m_context.folder / "embedded.ini"; FileExists(file)) {
        if (const Result<std::string> text = ReadFile(file, MOST_SETTINGS_BYTES))
            m_context.settings.AddLines(*text);
        else
            m_context.settings.Complain(text.error().detail);
    }
    m_context.settings.AddLines(options.settings);
}

void CEmbeddedServices::OpenPages()
{
    auto pages = CPageServer::Open({m_broker->Core(), m_login->Service(), m_login->Line(), m_context.habits,
                                    [this] { return m_context.clock.Now(); }});
    if (pages)
        m_pages = std::move(*pages);
    else
        m_context.settings.Complain(pages.error().detail);
}

void CEmbeddedServices::RunStartCommands()
{
    for (const std::string& command : m_context.settings.All("Do")) {
        if (const std::string answer = Do(command); !answer.starts_with("ok"))
            m_context.settings.Complain(fmt::format("Do = {}: {}", CCommandArguments(command).Word(0), answer));
    }
}

void CEmbeddedServices::OpenContentServer()
{
    m_downloads = std::make_unique<CDownloadShelf>(m_context);
    m_cloud = std::make_unique<CCloudShelf>(m_context);
    m_content = std::make_unique<CContentServer>(
        Content::Sources{m_context, m_market->Instruments(), m_feed->PastDays(), m_feed->Data(), *m_feed,
                         m_login->Service(), m_market->Seed(), m_broker->Core(), *m_downloads, *m_cloud});
}

void CEmbeddedServices::OpenControlSocket()
{
    if (m_context.settings.Integer("Control", 0, 0, 1) == 0)
        return;
    auto socket =
        CControlSocket::Open(m_context.folder / "control", [this](std::string_view command) { return Do(command); });
    if (socket)
        m_socket = std::move(*socket);
    else
        m_context.settings.Complain(socket.error().detail);
}
