#pragma once

#include "simulator/control/ServiceContext.h"

#include <latch>
#include <thread>

class CMarket;
class CMarketFeed;

// The services' thread: it moves the market in step with real time and delivers its events.
// Also the commands that steer time: speed, pause, run, step, time.
class CPacer {
public:
    // `time` never goes back before `earliest`.
    CPacer(ServiceContext& context, CMarket& market, CMarketFeed& feed, CTime earliest);

    // The market has been opened; its thread lives the day so far through. Whoever takes the services' lock from now
    // on gets it when that is done.
    void Start();

    // How far an earlier start came, to half a minute.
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

    // Guarded by the services' lock
    double m_speed;             // simulated seconds a second
    double m_runningSpeed = 1;  // speed to which the command "run" returns
    double m_beatsDue = 0;

    std::latch m_holdsLock{1};
    std::jthread m_thread;
};
