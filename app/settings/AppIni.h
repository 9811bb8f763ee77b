#pragma once

#include "platform/core/Files.h"

// The switches of "vel.ini" in the data folder, with their defaults. The program never writes this file.
struct AppIni {
    static AppIni Read(const Path& file);

    // [App]
    int lang = 0;  // 0 by the desktop's language, 1 traditional, 2 simplified Chinese
    int logLevel = 255;
    int logPeriodDays = 30;
    bool showSplash = true;
    bool checkSanity = true;  // refuse page files with a wrong checksum
    bool editSystemPage = false;
    bool debugPage = false;
    int systemTimeIntervalMs = 200;
    int execOrder = 0;
    int extraFrames = 0;
    bool showConnectionMessages = true;
    int ddeDelayAdviseOnceNum = 300;
    int ddeDelayAdviseMs = 1000;
    bool logPerformance = false;
    CString partnerHtmlServer;
    CString buildId = "1000";  // these four must agree with the content servers
    int keyMultiplier = 31;
    int keyAddend = 7;
    int keyModulus = 9973;

    // [RT]
    int quoteApi = 0;
    int quoteApiEnable = -1;
    int quoteApiCount = -1;
    int echo = 1;
    int noDelay = 0;
    int echoPeriod = 100;
    CString monitor;
    bool supportHkDelayRt = false;

    // [User]
    int userLevel = 0;
};

// The defaults, until the start of the program has read the file.
AppIni& GetAppIni();
