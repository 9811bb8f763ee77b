/*
 * Carries out one action after another in a running client and checks that each leaves something
 * to see. Visit is the centre: it runs the action, deals with new windows, reads the log and waits
 * for the panes to fill. Try adds a comparison with the look before, and ChooseEachEntry repeats
 * Try until a menu has no new entry left. Dialogs and menus come in from the side, through the
 * handler of StandByForDialogs, while the action is still running. That is why the name of the
 * present stop, the count of answers and the look before are members.
 */
#include "tests/client/Tour.h"

#include "app/commands/FrameCommands.h"
#include "app/commands/TradeCommands.h"
#include "app/settings/AppIni.h"
#include "app/settings/SysParam.h"
#include "frame/manager/FrameMgr.h"
#include "modules/log/Log.h"
#include "modules/records/StockAttr.h"
#include "modules/trade/logic/DealMgr.h"
#include "modules/trade/logic/OrderUtil.h"
#include "pages/config/MenuConfig.h"
#include "pages/view/ChildViewWnd.h"
#include "pages/view/VelDoc.h"
#include "panekit/framework/PaneWnd.h"
#include "panes/tick/TickPaneWnd.h"
#include "platform/controls/Button.h"
#include "platform/controls/Edit.h"
#include "platform/core/Encoding.h"
#include "platform/dialogs/MessageBox.h"
#include "platform/dialogs/PropertySheet.h"
#include "platform/resources/Resources.h"
#include "platform/web/WebEngine.h"
#include "platform/web/WebViewHost.h"
#include "platform/windows/WindowPicture.h"
#include "simulator/host/EmbeddedServices.h"
#include "tests/support/Testing.h"
#include "trade/frame/SendOrders.h"

namespace {

using namespace std::chrono_literals;

constexpr auto stopLimit = 10s;  // long enough for a busy machine
constexpr int fewestTexts = 2;

// True for message boxes that do not count as a fault: questions, requests to the user, and complaints that another
// program, such as a spreadsheet, is missing.
bool IsExpected(CWnd& box)
{
    constexpr const char* missingPrograms[] = {"無法開啟試算表", "無法開啟郵件程式"};
    return box.GetDlgItem(IDNO) || FindPaintedText(box, "?")
           || std::ranges::any_of(GetPaintedTexts(box), [&](const PaintedText& text) {
                  return text.text.starts_with(TranslateText("請"))
                         || std::ranges::any_of(missingPrograms, [&](const char* missing) {
                                return text.text.Contains(TranslateText(missing));
                            });
              });
}

// Each painted text adds at least a space, so the result is empty only when nothing was painted;
// LookAt relies on this. The cut keeps failure messages short.
CString AllTexts(CWnd& window)
{
    CString all;
    for (const PaintedText& text : GetPaintedTexts(window))
        all += text.text + " ";
    return all.substr(0, 300);
}

// True while a trade view waits for the broker: its button is grey until then.
bool IsQueryRunning(CWnd& frame)
{
    return std::ranges::any_of(FindShown<CButton>(frame), [](const CButton* button) {
        return !button->IsWindowEnabled() && button->GetWindowText() == TranslateText("查詢");
    });
}

// Empty texts do not count: a window that paints "" and "2330" has one text and is not filled. A
// null window is not filled either.
bool IsFilled(CWnd* window)
{
    const auto hasLetters = [](const PaintedText& text) { return !text.text.empty(); };
    return window && std::ranges::count_if(GetPaintedTexts(*window), hasLetters) >= fewestTexts
           && !ShowsText(*window, "找不到相關資料");
}

// True when the window shows a text or a drawing. Texts such as "尚無" or "讀取中", which say that there is nothing
// yet, do not count.
bool ShowsAnything(CWnd* window)
{
    constexpr const char* excuses[] = {"尚無", "找不到", "讀取中", "不支援", "不提供"};
    if (!window)
        return false;
    // Once any text is painted, the texts alone decide. A window that says only "讀取中" shows
    // nothing, even with a drawing around it.
    const std::vector<PaintedText> texts = GetPaintedTexts(*window);
    if (!texts.empty())
        return std::ranges::any_of(texts, [&](const PaintedText& text) {
            return !text.text.empty() && std::ranges::none_of(excuses, [&](const char* excuse) {
                return text.text.Contains(TranslateText(excuse));
            });
        });
    // Without texts, one pixel that differs from the top left one is enough. A window of a single
    // colour, or without any area, shows nothing.
    const CBitmap picture = TakeClientPicture(*window);
    const CSize size = picture.GetSize();
    for (CPoint point; point.y < size.cy; ++point.y) {
        for (point.x = 0; point.x < size.cx; ++point.x) {
            if (picture.GetPixel(point) != picture.GetPixel({}))
                return true;
        }
    }
    return false;
}

// A variable that is not set gives the same empty string as one set to nothing. The test is needed
// because a string can't be made from a null pointer.
CString EnvironmentValue(const char* name)
{
    const char* const value = std::getenv(name);
    return value ? value : "";
}

// Waits until `condition` holds. It is called only now and then, since looking at windows takes long and may itself
// cause messages.
bool WaitUntil(const std::function<bool()>& condition, std::chrono::milliseconds limit = stopLimit)
{
    using Clock = std::chrono::steady_clock;
    const auto end = Clock::now() + limit;
    auto nextLook = Clock::now();
    bool holds = false;
    RunLoopUntil(
        [&] {
            // The loop may ask far more often than every 50 ms. Between two looks it gets false
            // without a call of `condition`.
            if (Clock::now() < nextLook)
                return false;
            holds = condition();
            nextLook = Clock::now() + 50ms;
            return holds || Clock::now() >= end;
        },
        limit);
    // The last look in the loop may be a little old when the time is up, so a condition that was
    // false gets one more chance.
    return holds || condition();
}

// True when the text contains U+FFFD, or a "?" that may replace a Chinese character: a conversion has then lost a
// character.
bool HasLostCharacter(const std::u32string& text)
{
    constexpr char32_t replacement = 0xFFFD, firstIdeograph = 0x3400;
    for (std::size_t at = 0; at < text.size(); ++at) {
        const char32_t before = at > 0 ? text[at - 1] : U' ', after = at + 1 < text.size() ? text[at + 1] : U' ';
        if (text[at] == replacement
            || (text[at] == U'?' && (after == U'?' || (before >= firstIdeograph && after >= firstIdeograph))))
            return true;
    }
    return false;
}

void CheckLetters(CWnd& window, cstr name)
{
    // FAIL_CHECK notes the failure and goes on, so one run reports all damaged texts of the
    // window.
    for (const PaintedText& text : GetPaintedTexts(window)) {
        if (HasLostCharacter(ToUtf32(text.text)))
            FAIL_CHECK(name, ": a lost character in ", text.text);
    }
}

// The parent of a sub-menu can be another menu, so this climbs until it reaches a window that is
// not a menu.
CWnd& OwnerOf(const CPopupMenuWnd& menu)
{
    CWnd* owner = menu.GetParent();
    while (dynamic_cast<CPopupMenuWnd*>(owner))
        owner = owner->GetParent();
    return *owner;
}

CString Describe(CWnd* window)
{
    return window ? CString(typeid(*window).name()) + " shows only [" + AllTexts(*window) + "]" : "no window";
}

// Returns handles and not pointers, because a handle can still be compared after its window was
// destroyed.
std::vector<HWND> ShownWindows()
{
    std::vector<HWND> windows = CWnd::GetTopLevelWindows();
    std::erase_if(windows, [](HWND handle) { return !CWnd::FromHandle(handle)->IsWindowVisible(); });
    return windows;
}

}  // namespace

// The data folder is an earlier member than the client, so it is there before the client starts
// and outlives it. Without $PELM_EDITION the client keeps the edition that the settings already
// name.
CTour::CTour()
    : m_client(EnvironmentValue("PELM_EDITION").empty() ? AppIni().edition : EnvironmentValue("PELM_EDITION"))
{
    AllowWebEngine(false);
    GetSysParam().DefaultFont = ToInt(EnvironmentValue("PELM_FONT"));
    GetSysParam().Save();
    // "sales" has all that other users have, and the customers' reports, but not the web work-spaces.
    LogInAs(EnvironmentValue("PELM_USER").empty() ? "sales" : EnvironmentValue("PELM_USER"));
    // $PELM_SCREEN has the form "1280x800". In this example the height of 800 is below 900, so the
    // report bar is toggled.
    if (const std::vector<CString> size = Split(EnvironmentValue("PELM_SCREEN"), 'x'); size.size() == 2) {
        Frame().MoveWindow(0, 0, ToInt(size[0]), ToInt(size[1]));
        if (constexpr int lowScreen = 900; ToInt(size[1]) < lowScreen)
            // on a low screen the client starts without the report bar
            Client().Command(TradeCommand::ToggleReportBar);
    }
    ChooseStyle();
    // Passes over what the start and the login have logged, so that only later entries can fail a
    // stop.
    ReadLog(false);
    // Comes last, because LogInAs registers its own handler for the login dialog.
    StandByForDialogs();
}

// The destructor shows a last message box, because StandByForDialogs still waits for a dialog. Otherwise it would
// answer the first dialog of the next test.
CTour::~CTour()
{
    // Must be set before the box opens: the handler then presses OK and does not register itself
    // again.
    m_isOver = true;
    AfxMessageBox("");
}

void CTour::ChooseStyle() const
{
    Client().Command(FrameCommand::FirstColorStyle + ToInt(EnvironmentValue("PELM_STYLE")));
}

void CTour::BuyShares() const
{
    COrder order{.bs = NyT_BS::Buy, .vol = 1000, .prodId = "2317.TW", .accountId = "SIM0-0000001"};
    // The limit-up price is asked for the order's own symbol, so `prodId` must be set before.
    order.price = COrderUtil::GetExpectedPrice({.priceType = NyT_PT::LimitUp, .prodId = order.prodId});
    SendTradeOrders(COrderTicket::WithoutPress({&order}), nullptr);
    REQUIRE(order.sendState == SendState::Accepted);
    CEmbeddedServices::Shared()->Do("step 10");
}

std::set<int> CTour::ForEachTickView(const std::function<void(int kind, CTickModeData& settings)>& visit)
{
    constexpr const char* symbols[] = {"2330.TW",  "0050.TW", "TSE.TW",  "FITXN*1.TF",
                                       "BLOCK.TF", "0005.HK", "7801.TE", "SIRQ.TW"};
    const std::vector<int> built = GetTickKindsInDefaultOrder();
    std::set<int> missing(built.begin(), built.end());
    for (const char* symbol : symbols) {
        const CStaticKey key(symbol);
        for (const int kind : GetMenuConfig().GetTickModeList(key.GetSymbolType(), key.GetSubType())) {
            // The order of the two tests matters. A view that this symbol does not support stays
            // in `missing` for a later symbol. `erase` returns 0 for a view that was visited
            // before or is not built, so no view is visited twice.
            if (!DoesTickViewSupport(kind, key) || !missing.erase(kind))
                continue;
            CTickModeData settings;
            settings.m_htType = 1;
            settings.m_layout = TickLayout::Single;
            settings.m_subchart = kind;
            settings.SetSymbol(symbol, TRUE);
            visit(kind, settings);
        }
    }
    return missing;
}

CvelDoc& CTour::Doc() const
{
    return *Frame().GetWorkspaces().GetActiveDoc();
}

CString CTour::GetPageUrl() const
{
    const CvelDoc* page = Frame().GetWorkspaces().GetActiveDoc();
    return page ? page->GetPageUrl().GetUrl() : "";
}

void CTour::Visit(cstr name, const std::function<void()>& open, const Finder& places, Wanted wanted)
{
    INFO(name);
    m_stop = name;
    // Both are taken before the action, since new windows and a new page are recognised only by
    // comparison with them.
    const std::vector<HWND> before = ShownWindows();
    const CString page = GetPageUrl();
    open();
    PumpMessages();
    for (const HWND handle : ShownWindows()) {
        // The window may be gone by now, for instance because dealing with an earlier one closed
        // it, so the handle is looked up again.
        if (CWnd* window = CWnd::FromHandle(handle); window && std::ranges::count(before, handle) == 0) {
            ++m_answers;
            // the main frame comes back after the mini mode, and does not count as a new window
            if (window != &Frame())
                OnWindow(*window);
        }
    }
    const bool hasOpenedPage = GetPageUrl() != page;
    // Adds 1 when the address has changed, so that Try accepts a new page as an effect.
    m_answers += hasOpenedPage;
    ReadLog(true);
    // Without `places` and without a new page there is nothing to wait for. Dialogs and windows
    // were checked when they came up.
    if (!places && (!hasOpenedPage || GetPageUrl().empty()))
        return;
    const auto find = [&] { return places ? places() : FindPanes(); };
    const auto isFilled = wanted == Wanted::Texts ? IsFilled : ShowsAnything;
    // The windows are looked up at each try, since a page may still be building its panes. An
    // empty list has to be excluded, because all_of is true for it.
    const auto areFilled = [&] {
        const std::vector<CWnd*> found = find();
        return !found.empty() && std::ranges::all_of(found, isFilled);
    };
    // With Wanted::Nothing the wait still takes place, but its outcome does not matter.
    if (!WaitUntil(areFilled) && wanted != Wanted::Nothing) {
        for (CWnd* place : find()) {
            if (!isFilled(place))
                FAIL_CHECK(name, ": ", Describe(place));
        }
    }
    // Gives web views and broker queries time to end, so that the letters and the picture are
    // those of the final state. Running out of time here is no failure.
    WaitUntil([&] {
        return std::ranges::none_of(FindShown<CWebViewHost>(Frame()), &CWebViewHost::IsLoading)
               && !IsQueryRunning(Frame());
    });
    for (CWnd* place : find())
        CheckLetters(*place, name);
    KeepPicture(Frame(), Format("%03d-", ++m_pictures) + name);
}

void CTour::Try(cstr name, const CWnd& subject, const std::function<void()>& act)
{
    const int answers = m_answers;
    m_subject = subject.m_hWnd;
    m_before.emplace(subject);
    Visit(name, act, {}, Wanted::Anything);
    // The handlers clear m_before when no visible change may be demanded, and raise m_answers when
    // something has opened. Only if neither happened must the subject itself look different.
    if (m_before && m_answers == answers && !WaitUntil([&] { return m_before->HaveChanged(); }))
        FAIL_CHECK(m_stop, ": nothing happened");
    m_before.reset();
}

// The menu is read and closed by OnMenu while the click is still being handled. Clearing m_menu
// first keeps an earlier menu from being returned when none opens.
CString CTour::ReadMenu(const CWnd& window, CPoint rightClicked)
{
    m_menu.clear();
    RightClick(window, rightClicked);
    return m_menu;
}

void CTour::ChooseEachEntry(cstr name, const std::function<CWnd*()>& prepare,
                            const std::function<void(CWnd& subject)>& openMenu)
{
    // Each round chooses at most one entry, and a round that adds none ends the loop: three
    // entries take four rounds.
    std::size_t chosen = 0;
    do {
        chosen = m_chosen.size();
        CWnd* const subject = prepare();
        if (!subject)
            return;  // the window can't be opened again, because only an earlier entry could do so
        m_isChoosing = true;
        Try(name, *subject, [&] { openMenu(*subject); });
        // OnMenu has already taken the flag back if a menu opened. If none did, the next menu must
        // not be taken for this one.
        m_isChoosing = false;
    } while (m_chosen.size() != chosen);
}

std::vector<CWnd*> CTour::FindPanes() const
{
    CWnd* root = Doc().GetRootWindow();
    std::vector<CWnd*> panes;
    // FindShown does not search below a match, so a pane inside another pane is not listed. A page
    // without panes is judged by its root window.
    for (CPaneWnd* pane : FindShown<CPaneWnd>(*root))
        panes.push_back(pane);
    return panes.empty() ? std::vector<CWnd*>{root} : panes;
}

void CTour::OpenPage(cstr url, Wanted wanted)
{
    CString name = url;
    for (const char* part : {"page://", "module://", "[PELM.RCFILE]\\", "http://", "[PELM.HTMLSERVER]"})
        name.Replace(part, "");
    for (const char sign : std::string_view("/\\?"))
        name.Replace(sign, '_');
    // The finder is passed explicitly, so the panes are checked even if the address stays the
    // same, as when a page is opened twice.
    Visit(
        name, [&] { CHECK(Frame().ExecuteCommandString(url, 0)); }, [&] { return FindPanes(); }, wanted);
}

void CTour::StandByForDialogs()
{
    WhenModal([this](CWnd& topmost) {
        if (m_isOver)
            return static_cast<void>(CWnd::GetInnermostModal()->PostMessage(WM_COMMAND, IDOK));
        StandByForDialogs();  // closing a dialog may open another
        if (auto* menu = dynamic_cast<CPopupMenuWnd*>(&topmost))
            return OnMenu(*menu);
        // The innermost modal window is the one that has to be closed first; the topmost window
        // may be something else, such as a notice.
        CWnd* const modal = CWnd::GetInnermostModal();
        if (!modal && &topmost == &Frame())
            return;  // no dialog is open yet, because the command is still running
        ++m_answers;
        OnModal(modal ? *modal : topmost);
    });
}

bool CTour::IsMessageBox(const CWnd& window)
{
    constexpr int messageId = 100;
    // Apart from the text, only children with the ids from IDOK (1) to IDNO (7) are allowed. A
    // single other control makes it a dialog that is looked at.
    return window.GetDlgItem(messageId) && std::ranges::all_of(window.GetChildren(), [](HWND handle) {
               const int id = CWnd::FromHandle(handle)->GetDlgCtrlID();
               return id == messageId || (id >= IDOK && id <= IDNO);
           });
}

void CTour::OnModal(CWnd& window)
{
    if (IsMessageBox(window)) {
        if (!IsExpected(window))
            FAIL_CHECK(m_stop, ": unexpected message: ", AllTexts(window));
        // A question is declined with No, so that the tour does not start what it asks about.
        // Close would send IDCANCEL instead.
        if (window.GetDlgItem(IDNO))
            return static_cast<void>(window.SendMessage(WM_COMMAND, IDNO));
    } else if (auto* sheet = dynamic_cast<CPropertySheet*>(&window); sheet && !sheet->IsWizard()) {
        // Each page is shown and looked at under its own name, such as "name-0" and "name-1". A
        // wizard is left out here and is looked at once, as it opens.
        for (int page = 0; page < sheet->GetPageCount(); ++page) {
            CHECK(sheet->SetActivePage(page));
            LookAt(window, m_stop + "-" + std::to_string(page));
        }
    } else
        LookAt(window, m_stop);
    Close(window);
}

void CTour::OnWindow(CWnd& window)
{
    const HWND handle = window.m_hWnd;
    LookAt(window, m_stop);
    // LookAt pumps messages, and a notice may close itself meanwhile. `window` may be used again
    // only if the handle still leads to a window.
    if (CWnd::FromHandle(handle))
        Close(window);
}

bool CTour::Wants(const MenuItem& /*entry*/, CWnd& /*owner*/)
{
    return true;
}

void CTour::OnMenu(CPopupMenuWnd& menu)
{
    // The flag is used up here, so a further menu that opens in the same round is only read.
    const bool isChoosing = std::exchange(m_isChoosing, false);
    m_menu.clear();
    for (int index = 0; const MenuItem* item = menu.GetItem(index); ++index)
        m_menu += item->text + "\n";
    // Replaces the look that Try took. What the opening click has changed, such as a selection,
    // then does not pass for an effect of the entry.
    if (const CWnd* subject = CWnd::FromHandle(m_subject); isChoosing && subject)
        m_before.emplace(*subject);
    // Entries without a check mark are tried in the whole menu first, and only when none is left
    // the checked ones.
    if (isChoosing && (ChooseNext(menu, m_stop, false) || ChooseNext(menu, m_stop, true)))
        return;
    // A menu that was only read counts as an answer. If nothing was left to choose, the look
    // before is dropped, so that Try does not report a missing effect.
    m_answers += !isChoosing;
    m_before.reset();
    PressKey(VK_ESCAPE);
}

// Chooses the next entry that was not chosen yet. Checked entries are left out unless `evenChecked` is true: they have
// no effect until another entry of their group was chosen.
bool CTour::ChooseNext(CPopupMenuWnd& menu, cstr path, bool evenChecked)
{
    // Entries are known by their path of labels, so equal labels in two sub-menus are two entries.
    // `item->checked <= evenChecked` lets unchecked entries pass in both rounds, and checked ones
    // only when `evenChecked` is true.
    for (int index = 0; const MenuItem* item = menu.GetItem(index); ++index) {
        if (item->separator || !item->enabled)
            continue;
        const CString name = path + "-" + StripMnemonics(item->text);
        if (item->subMenu) {
            menu.Select(index);
            PressKey(VK_RIGHT);
            auto* subMenu = dynamic_cast<CPopupMenuWnd*>(TopmostShownWindow());
            // The sub-menu did not open, so its entries can't be reached this time.
            if (!subMenu || subMenu == &menu)
                continue;
            if (ChooseNext(*subMenu, name, evenChecked))
                return true;
            // Leaves the sub-menu, so that the next Select and key go to this menu again.
            PressKey(VK_LEFT);
        } else if (item->checked <= evenChecked && !m_chosen.contains(name) && Wants(*item, OwnerOf(menu))) {
            // Noted before the key is pressed, because the command may open a dialog, whose
            // messages and pictures need the new m_stop. An entry is also not tried again after a
            // failure.
            m_chosen.insert(name);
            m_stop = name;
            // Choosing what is already in force may change nothing, so no effect is demanded.
            if (item->checked)
                m_before.reset();
            menu.Select(index);
            PressKey(VK_RETURN);
            return true;
        }
    }
    return false;
}

void CTour::ReadLog(bool errorsFail)
{
    std::error_code ignored;
    for (const auto& entry : std::filesystem::directory_iterator(VELLogFolder(), ignored)) {
        // Starts at 0 for a file seen for the first time. If 500 bytes were read before and the
        // log now has 620, only the last 120 are examined.
        std::size_t& read = m_readLogs[entry.path()];
        // Other files count as empty and are skipped by the next test.
        const Result<std::string> log = entry.path().extension() == ".log" ? ReadFile(entry.path()) : std::string();
        if (!log || log->size() <= read)
            continue;
        for (cstr line : Split(log->substr(read), '\n')) {
            // An entry of the level "info" also speaks of an error where a busy machine was slow to pass on a message.
            if (errorsFail && line.Contains(" error ") && !line.Contains(" info "))
                FAIL_CHECK(m_stop, ": the log says ", line);
        }
        read = log->size();
    }
}

void CTour::LookAt(CWnd& window, cstr name)
{
    const HWND handle = window.m_hWnd;  // needed because a notice may close by itself, and `window` is then deleted
    // A form with an input field is ready with a single text, since its fields may rightly be
    // empty. A window that has closed by itself is done as well.
    const auto isDone = [&] {
        CWnd* const still = CWnd::FromHandle(handle);
        return !still || IsFilled(still) || (!FindShown<CEdit>(*still).empty() && !AllTexts(*still).empty());
    };
    if (!WaitUntil(isDone))
        FAIL_CHECK(name, ": ", Describe(&window));
    if (!CWnd::FromHandle(handle))
        return;
    CheckLetters(window, name);
    KeepPicture(window, Format("%03d-", ++m_pictures) + name + "-window");
}

void CTour::Close(CWnd& window)
{
    const HWND handle = window.m_hWnd;
    if (dynamic_cast<CDialog*>(&window))
        window.SendMessage(WM_COMMAND, IDCANCEL);
    else
        window.SendMessage(WM_CLOSE);
    // A dialog that does not close would keep the tour waiting for ever.
    PostCall(handle, [handle, stop = m_stop] {
        CWnd* const still = CWnd::FromHandle(handle);
        if (!still || still != CWnd::GetInnermostModal())
            return;
        FAIL_CHECK(stop, ": ", typeid(*still).name(), " does not close");
        still->EndModalLoop(IDCANCEL);
    });
}
