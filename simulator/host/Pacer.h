#pragma once

#include "simulator/control/ServiceContext.h"

#include <latch>
#include <thread>

class CMarket;
class CMarketFeed;

// CPacer: the services' thread, which moves the market in step with real time and delivers its events. Also has the
// commands that steer time: speed, pause, run, step, time.
class CPacer {
public:
    // The command "time" never sets the clock to a moment before `earliest`.
    CPacer(ServiceContext& context, CMarket& market, CMarketFeed& feed, CTime earliest);

    // Starts the thread, which first makes up today's trades until now. Meanwhile it holds the services' lock.
    void Start();

    // The market's time when the program last ran, to half a minute.
    static std::optional<CTime> LastMoment(const ServiceContext& context);

private:
    void Run(std::stop_token stop);
    void CatchUp();
    void KeepMoment();
    void RunDueBeats(std::stop_token stop);

    CommandAnswer OnSpeed(const CCommandArguments& arguments);
    CommandAnswer OnStep(const CCommandArguments& arguments);
    CommandAnswer OnTime(const CCommandArguments& arguments);
    CommandAnswer SetSpeed(double speed);

    ServiceContext& m_context;
    CMarket& m_market;
    CMarketFeed& m_feed;
    const CTime m_earliest;

    // Use these members only with the services' lock (m_context.mutex) held.
    double m_speed;             // simulated seconds in a real second
    double m_runningSpeed = 1;  // the speed to which the command "run" returns
    double m_beatsDue = 0;

    std::latch m_holdsLock{1};
    std::jthread m_thread;
};
