// The settings of a window type are members and one table:
//
//     class CTickModeData : public CModeDataOf<CTickModeData, PaneMode::Tick, CSymbolModeData> {
//     public:
//         int m_lineWidth = 2;
//         static const SettingsTable<CTickModeData> s_settings;
//     };
//
//     const SettingsTable<CTickModeData> CTickModeData::s_settings{
//         {"SymbolID", &CTickModeData::m_symbolID},
//         {"WatchListID", &CTickModeData::m_listID},
//         {"LineWidth", &CTickModeData::m_lineWidth, Optional, Range{1, 5}},
//     };
#pragma once

#include "modules/lists/ListID.h"
#include "modules/xml/SettingsTable.h"
#include "panekit/framework/WindowTypes.h"
#include "platform/core/Object.h"
#include "ui/style/FontSize.h"

#include <utility>

// The page file version that this program writes.
constexpr int PAGE_VERSION = 117;

template <>
struct AttrText<CListID> {
    static CString Write(const CListID& list) { return list.ToString(); }
    static std::optional<CListID> Read(cstr text);
};

// CModeData: the settings of a window type. The framework knows only this interface.
class CModeData : public CObject {
public:
    int GetMode() const { return m_mode; }

    // GetInit returns 0 for settings that were neither loaded nor chosen by the user. Such settings are not saved.
    int GetInit() const { return m_init; }
    int SetInit(int init) { return std::exchange(m_init, init); }

    // Copies all settings of `source`, which must be of the same class.
    virtual void CopyFrom(const CModeData* source) = 0;
    std::unique_ptr<CModeData> Clone() const;
    bool HasSameSettings(const CModeData& other) const;  // compares the settings as they would be stored

    // Overrides of Validate and SetDefault must call the base first.
    virtual void Validate();    // corrects invalid settings; called after every load and edit
    virtual void SetDefault();  // adjusts the copy of the user's defaults that a new pane starts with
    // Called when a pane gets default settings. Copies its symbol, its list and flags such as m_useUserFont from
    // `before`, its own settings.
    virtual void KeepIdentity(CModeData& before);

    // Load replaces missing or invalid values with their defaults. Save also writes back what Load did not know, so
    // that settings of newer versions survive.
    void Load(IAttrSet& set, int version);
    void Save(IAttrSet& set, int version) const;
    // Reads the settings from `set`. The base reads the fonts, the settings table, and what the author of a system page
    // has chosen to save. Overrides add child elements and conversions from older versions.
    virtual BOOL LoadAttr(IAttrSet* set, int version);
    virtual BOOL SaveAttr(IAttrSet* set, int version) const;

    // Sets the pane's symbol, list and other settings from a page's address: "symbol|list;parameters of the window
    // type". With `respectLock` a locked pane keeps its symbol.
    virtual void SetInitParam(cstr text, BOOL respectLock);
    virtual void SetInitSymbolParam(cstr /*head*/) {}
    virtual void SetInitModeParam(cstr /*tail*/) {}

    // Symbol
    virtual BOOL GetSymbol(CString& /*id*/) const { return FALSE; }
    // Returns the symbol that other panes must show when they follow this one. For a table of options this is the
    // underlying.
    virtual BOOL GetSyncSymbol(CString& id) const { return GetSymbol(id); }
    virtual BOOL SetSymbol(cstr /*id*/, BOOL /*force*/ = FALSE, BOOL /*testOnly*/ = FALSE) { return TRUE; }
    virtual BOOL IsSymbolLocked() const { return FALSE; }
    virtual void ClearSymbol() {}

    virtual BOOL HasListID() const { return FALSE; }
    // Returns the pane's list; null: it has none. With `refresh`, a list that no longer exists is replaced first.
    virtual CListID* GetListID(BOOL /*refresh*/ = FALSE) { return nullptr; }
    virtual void SetListID(const CListID&) {}
    virtual BOOL AcceptsListType(ListType type) const { return type != ListType::Special; }
    virtual BOOL GetTitleID(CString& /*id*/) const { return FALSE; }

    // True if the pane follows the symbol or list chosen in its group, its page or the tool bar. A locked pane does
    // not.
    bool FollowsSymbol() const { return !IsSymbolLocked(); }
    bool FollowsList(const CListID& list) const { return FollowsSymbol() && AcceptsListType(list.GetType()); }

    virtual int GetFreqType() const;  // the chart's frequency; days unless overridden

    // Called before a system page is saved: resets whatever its author did not choose to save, such as fonts and list.
    virtual void ResetUnpinned();
    virtual bool* GetContentPin() { return nullptr; }
    virtual bool* GetComparedSymbolPin() { return nullptr; }

    // GetFont searches a map: call it once for each paint, not for each cell.
    const CFontRef& GetFont(FontKind kind) const { return m_font.GetFont(kind); }
    const CFontRef& GetLargerFont(FontKind kind) const { return m_font.GetLargerFont(kind); }
    const CFontRef& GetSmallerFont(FontKind kind) const { return m_font.GetSmallerFont(kind); }

    CFontSize m_font;
    bool m_useUserFont = false;  // true: the font chosen here is saved with a system page
    bool m_useUserList = false;
    bool m_useUserSymbol = false;
    // true: the pane also shows the symbols that are chosen in the order bar
    bool m_syncTradeBar = false;

protected:
    explicit CModeData(int mode)
        : m_mode(mode)
    {
    }

    virtual void LoadTable(const IAttrSet&) {}
    virtual void SaveTable(IAttrSet&) const {}

private:
    int m_mode;
    int m_init = 0;
    CString m_unknownXml;
};

// Settings of window types that show a symbol out of a list. Each type's own table gives the three members their stored
// names.
class CSymbolModeData : public CModeData {
public:
    void Validate() override;
    void SetInitParam(cstr text, BOOL respectLock) override;
    void SetInitSymbolParam(cstr head) override;

    BOOL GetSymbol(CString& id) const override;
    // Sets the symbol; with `testOnly`, only tells whether that is possible. `force`: accepts an unknown symbol, too.
    BOOL SetSymbol(cstr id, BOOL force = FALSE, BOOL testOnly = FALSE) override;
    BOOL IsSymbolLocked() const override { return m_lockSymbol; }
    void ClearSymbol() override { m_symbolID.clear(); }

    BOOL HasListID() const override { return TRUE; }
    CListID* GetListID(BOOL refresh = FALSE) override;
    void SetListID(const CListID& list) override { m_listID = list; }

    void ResetUnpinned() override;

    CString m_symbolID;
    CListID m_listID;
    bool m_lockSymbol = false;

protected:
    using CModeData::CModeData;
};

// Implements mode number, copying, loading and saving for `Data`, using its table `Data::s_settings`.
template <class Data, int mode, class Base = CModeData>
class CModeDataOf : public Base {
public:
    static constexpr int MODE = mode;

    CModeDataOf()
        : Base(mode)
    {
    }

    void CopyFrom(const CModeData* source) override { static_cast<Data&>(*this) = dynamic_cast<const Data&>(*source); }

protected:
    void LoadTable(const IAttrSet& set) override { Data::s_settings.Load(static_cast<Data&>(*this), set); }
    void SaveTable(IAttrSet& set) const override { Data::s_settings.Save(static_cast<const Data&>(*this), set); }
};
