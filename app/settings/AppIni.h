#pragma once

#include "platform/core/Files.h"

// The switches of "vel.ini" in the data folder, with their defaults. The program never writes this file.
struct AppIni {
    static AppIni Read(const Path& file);

    // Values in the section "[App]"
    CString edition = "broker";  // "broker", "broker2" or "quote", which GetEdition returns as an Edition
    int lang = 0;                // 0 by the desktop's language, 1 traditional, 2 simplified Chinese
    int logLevel = 255;
    int logPeriodDays = 30;
    bool logPerformance = false;  // logs the slow steps of charts
    bool showSplash = true;
    bool checkSanity = true;  // refuses page files with a wrong checksum
    bool editSystemPage = false;
    int systemTimeIntervalMs = 200;
    int extraFrames = 0;
    int ddeAdviseCount = 300;  // how many changed symbols are written to linked spreadsheets at a time
    int ddeAdviseMs = 1000;    // milliseconds between two updates of linked spreadsheets
    int execOrder = 0;         // handed to the trade module when the program starts
    bool openMessageChannels = true;
    bool webEngine = true;  // false: web pages are shown as rich text
    CString partnerHtmlServer;
    CString oldProgramFolder;  // an installer takes over the user's watch lists from here
    // buildId and the numbers below make the user's key for web pages; the content servers use the same ones
    CString buildId = "1000";
    int keyMultiplier = 31;
    int keyAddend = 7;
    int keyModulus = 9973;

    // Values in the section "[RT]", for the connection to the quote servers
    int echo = 1;
    int noDelay = 0;
    int echoPeriod = 100;
    CString monitor;
    int realTimeVersion = -1;        // version of the quote servers' protocol; -1: the login names it
    bool holdsBackHongKong = false;  // updates of Hong Kong's symbols wait until the connection is made or resumed

    // The module that passes quotes on to the user's own programs: whether it is loaded, whether it passes anything on,
    // and how many symbols. With -1 the login decides.
    bool quoteApi = false;
    int quoteApiEnable = -1;
    int quoteApiCount = -1;
};

// Holds the defaults until the program has read the file.
AppIni& GetAppIni();
