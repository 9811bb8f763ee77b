// The commands that a main frame handles or looks for.
#pragma once

#include "platform/core/Types.h"

namespace FrameCommand {
enum : UINT {
    // Of the application manager
    FirstOfManager = 1900,
    NetworkSettings = 1912,
    LogIn = 1940,
    LogOut = 1941,
    LastOfManager = 1943,

    // Handed out to the items of menus that are built at run time
    FirstConfigured = 2001,
    LastConfigured = 3499,
    FirstOfSymbolMenu = 3501,
    LastOfSymbolMenu = 3999,
    FirstFavorite = 50001,
    LastFavorite = 57000,

    // Fields of the tool bars. A group's number stands for all its controls in a tool bar's resource.
    ListGroup = 5001,
    ListCaption = 5002,
    CategoryBox = 5003,
    ListBox = 5004,
    ShowList = 5005,
    SymbolGroup = 5011,
    SymbolCaption = 5012,
    SymbolBox = 5013,
    ShowSymbol = 5014,
    SearchSymbol = 5015,
    ShowSymbolTrend = 5016,
    ShowSymbolTechnical = 5017,
    ContentGroup = 5021,
    ContentCaption = 5022,
    ContentBox = 5023,
    PaneContentBase = 6150,  // plus a window type

    // Popups
    FirstTopMenuButton = 5031,
    LastTopMenuButton = 5039,
    ColorStylesPopup = 5040,
    LineToolsPopup = 6227,
    TrendToolsPopup = 6228,
    NoteToolsPopup = 6229,
    FavoritesPopup = 6257,
    FunctionsPopup = 6258,
    DrawingToolsPopup = 6259,
    FullMenuPopup = 6260,
    CommonPagesPopup = 6269,
    FirstTopMenu = 6450,
    LastTopMenu = 6458,
    TradeSettingsMenu = 7007,
    SettingsMenu = 7008,

    // Pages
    FirstCommonPage = 5955,
    LastCommonPage = 5974,
    EditCommonPages = 6000,
    NewPage = 6001,
    OpenPage = 6002,
    PageNumbers = 6006,
    AutoPlay = 6017,
    LogOutButton = 6018,
    ImportLists = 6020,
    CopyToNewPage = 6117,
    Back = 6201,
    Forward = 6202,
    Refresh = 6203,
    BackBase = 6300,     // plus the number of steps
    ForwardBase = 6350,  // the same
    AddFavorite = 6430,
    EditFavorites = 6431,
    ShowFavorites = 6432,
    PageNumberList = 6437,
    MyTrendPage = 6475,
    MyTechnicalPage = 6476,
    SubmitSymbol = 6483,
    ExportSettings = 6497,
    ImportSettings = 6498,
    Escape = 6490,
    FirstStockPage = 7051,
    LastStockPage = 7076,
    RelatedWarrants = 8070,
    RelatedFutures = 8071,
    FirstRecentPage = 57616,
    LastRecentPage = 57631,

    // Bars and display
    FullScreen = 6207,
    ToggleGeneralBar = 6211,
    ToggleToolsBar = 6212,
    ToggleEditBar = 6213,
    ToggleFirstCustomBar = 6215,
    ToggleSecondCustomBar = 6216,
    CustomizeBars = 6220,
    ToggleStockPagesBar = 6222,
    ToggleCommandWindow = 6223,
    StandardMenu = 6225,
    SimpleMenu = 6226,
    PlainFullScreen = 6251,
    ToggleReportBar = 6262,
    ReportBarSettings = 6263,
    MinimizeFullScreen = 6445,
    LeaveFullScreen = 6446,
    CloseFullScreen = 6447,
    ToggleStatusBar = 59393,

    // Work-spaces and frames
    FirstWorkspaceTab = 6460,
    LastWorkspaceTab = 6468,
    LastWorkspaceLink = 6471,
    NewQuoteFrame = 6491,
    FirstDigitKey = 9242,  // a K-line pane takes these for itself
    LastDigitKey = 9250,
    FirstWorkspace = 9450,
    LastWorkspace = 9459,
    Exit = 57665,

    // Settings and help
    FirstColorStyle = 6401,
    LastColorStyle = 6406,
    EditSymbolLists = 6410,
    EditColumnSets = 6411,
    AlertSettings = 6412,
    AlertHistory = 6413,
    SystemMessages = 6414,
    CommunicationStatus = 6415,
    UserDetails = 6416,
    ChangePassword = 6417,
    SystemParameters = 6418,
    SymbolColors = 6419,
    FieldColors = 6420,
    Help = 6435,
    Agreement = 6441,
    MacInfo = 25178,
    About = 57664,
};
}
