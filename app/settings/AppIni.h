#pragma once

#include "platform/core/Files.h"

// The switches of "vel.ini" in the data folder, with their defaults. The program never writes this file.
struct AppIni {
    static AppIni Read(const Path& file);

    // [App]
    CString edition = "broker";  // see Edition.h
    int lang = 0;                // 0 by the desktop's language, 1 traditional, 2 simplified Chinese
    int logLevel = 255;
    int logPeriodDays = 30;
    bool logPerformance = false;  // the slow steps of charts
    bool showSplash = true;
    bool checkSanity = true;  // refuse page files with a wrong checksum
    bool editSystemPage = false;
    int systemTimeIntervalMs = 200;
    int extraFrames = 0;
    int ddeAdviseCount = 300;  // live links to spreadsheets: changed symbols a turn
    int ddeAdviseMs = 1000;    // ... and the length of a turn
    int execOrder = 0;         // passed on to the broker
    bool openMessageChannels = true;
    bool webEngine = true;  // false: web pages are shown as rich text
    CString partnerHtmlServer;
    CString oldProgramFolder;  // an installer takes over the watch lists from there
    CString buildId = "1000";  // buildId and the next three must agree with the content servers
    int keyMultiplier = 31;
    int keyAddend = 7;
    int keyModulus = 9973;

    // [RT]: passed on to the quote servers' line
    int echo = 1;
    int noDelay = 0;
    int echoPeriod = 100;
    CString monitor;
    bool quoteApi = false;  // the module that hands quotes to the user's own programs
};

// The defaults, until the start of the program has read the file.
AppIni& GetAppIni();
