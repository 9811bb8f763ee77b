#pragma once

#include "platform/core/Files.h"
#include "platform/resources/StyleColors.h"

#include <array>
#include <functional>
#include <map>

// The colours that the user chose for quote fields or for classes of symbols. The key is the number of the field or
// class, which has one colour for each style.
using UserColors = std::map<int, std::array<std::optional<COLORREF>, colorStyleCount>>;

// The user's system parameters, with their defaults. Members carry the names they have in the file.
struct SysParamValues {
    enum class InvalidSymbolAction { Beep, OpenTrendPage, OpenTechnicalPage };
    enum class GridLines { None, All, Upright };
    // RedUp: the style's own colours; GreenUp: the two exchanged; Own: chosen by the user
    enum class UpDownScheme { RedUp, GreenUp, Own };
    enum class ChangeHint { Frame, Ground, None, Underline };
    static constexpr int HOME_PAGE_SYSTEM = 0, HOME_PAGE_CUSTOM = 2;
    static constexpr int HOME_PAGE_COUNT = 2;

    // Returns whether work-space 0 or 1 begins with the program's page, HOME_PAGE_SYSTEM, or with one that the user has
    // chosen. The other work-spaces have no such choice.
    int GetHomePageType(int workspace) const;
    CString GetHomePageUrl(int workspace) const;
    void SetHomePage(int workspace, int type, cstr url);

    // action for symbols that the active pane cannot show
    InvalidSymbolAction InvalidIDType = InvalidSymbolAction::OpenTrendPage;
    bool Custom0 = true;
    bool Custom1 = true;
    CString CustomPage0;  // file of the user's own trend page
    CString CustomPage1;  // file of the user's own technical page
    int DefaultFont = 0;  // size of the letters in pixels; 0: by the screen's width
    int NewsFont = 0;
    CString TextFont;  // name of the font for texts; empty: the program's own
    CString DigitFont;
    bool AutoSavePage = true;
    int KeyBoardType = 1;
    bool RemRecentSymbol = true;
    int DefExchMode = 0;  // 1: the user has chosen default exchanges of his own, in UserDefExch and UserDefExchOrder
    std::vector<int> UserDefExch;
    std::vector<int> UserDefExchOrder;
    std::vector<int> HomePageType{0, 0};  // type of the home page, for each work-space
    CString HomePageUrl = "$";            // home pages of the work-spaces as "title@address", with "$" between them
    bool LastPage = false;                // ask before the last pages are opened again
    bool UseLastPage = true;
    bool LastTVMode = true;
    bool SingleTab = true;
    bool SingleBigTab = false;
    bool SingleFrameDockingInspect = true;
    bool MiniWarningMsg = false;
    bool SaveSettingByAcc = false;
    GridLines GridLineType = GridLines::None;
    ChangeHint ShowDataUpdateBkClr = ChangeHint::Frame;
    bool AutoRegulateTime = true;
    bool FieldAutoSort = false;
    int FieldAutoSortSecs = 10;
    bool ShowTSEKData = false;
    bool FixCursorCommodity = false;  // true: when a table sorts itself, the cursor moves with its symbol
    bool AlertHistDlgShow = false;
    bool ShowSimQuote = true;
    UpDownScheme UpDownColors = UpDownScheme::RedUp;  // how prices show that they rise or fall
    COLORREF UpColor = 0;                             // the user's own colours of the rise and of the fall
    COLORREF DownColor = 0;

    UserColors SymbolColor;
    UserColors FieldColor;
};

// Keeps the parameters in SysParam.xml and SysColor.xml of one folder.
class CSysParam : public SysParamValues {
public:
    // Loads the parameters. Returns false, and uses the defaults, if there is no readable file. Addresses of the user's
    // own pages are adapted if the folder was moved or copied. Older files do not name the old folder: for them it is
    // `formerUserFolder`.
    bool Load(const Path& folder, const Path& formerUserFolder = {});
    bool Reload(const Path& formerUserFolder = {});
    bool Save() const;
    void ResetToDefaults();

    const Path& GetFolder() const { return m_folder; }
    void SetSavedNotice(std::function<void()> notice) { m_onSaved = std::move(notice); }

    // Adapts the addresses of the user's own pages after their folder was moved.
    void RelocateFolderPaths(const Path& oldFolder, const Path& newFolder);

    // True when tables may sort themselves as quotes arrive. The login grants this right.
    bool IsRealTimeSortEnabled() const { return m_realTimeSort; }
    void SetRealTimeSortEnabled(bool enabled) { m_realTimeSort = enabled; }

private:
    bool LoadColors();
    bool SaveColors() const;

    Path m_folder;
    // the file as it was read: settings that this version does not know are copied from here when it is saved
    CString m_storedXml;
    bool m_realTimeSort = false;
    std::function<void()> m_onSaved;
};

CSysParam& GetSysParam();
