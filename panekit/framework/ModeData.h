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

// The format of page files that this program writes.
constexpr int PAGE_VERSION = 117;

template <>
struct AttrText<CListID> {
    static CString Write(const CListID& list) { return list.ToString(); }
    static std::optional<CListID> Read(cstr text);
};

// CModeData: settings of a window type. The framework asks any type only what stands here.
class CModeData : public CObject {
public:
    int GetMode() const { return m_mode; }

    // Init: the settings were loaded or chosen. Others are not saved.
    int GetInit() const { return m_init; }
    int SetInit(int init) { return std::exchange(m_init, init); }

    // Copying and comparing; the other object must be of the same class.
    virtual void CopyFrom(const CModeData* source) = 0;
    std::unique_ptr<CModeData> Clone() const;
    bool HasSameSettings(const CModeData& other) const;  // compares the settings in their stored form

    // Overrides call the base first.
    virtual void Validate();    // called after every load and edit
    virtual void SetDefault();  // called for the copy of the user's defaults that a new pane starts with
    // For defaults that a pane takes over: pins, symbol and list stay those of the pane, as `before` has them.
    virtual void KeepIdentity(CModeData& before);

    // Storing. Load takes what is sound, gives the rest its defaults and validates; Save also writes back the
    // attributes and children that Load did not know.
    void Load(IAttrSet& set, int version);
    void Save(IAttrSet& set, int version) const;
    // Fonts, pins and the table. To be extended for children, and for files of older versions.
    virtual BOOL LoadAttr(IAttrSet* set, int version);
    virtual BOOL SaveAttr(IAttrSet* set, int version) const;

    // The start parameter of a page's address: "symbol|list;what the type makes of it"
    virtual void SetInitParam(cstr text, BOOL respectLock);
    virtual void SetInitSymbolParam(cstr /*head*/) {}
    virtual void SetInitModeParam(cstr /*tail*/) {}

    // Symbol
    virtual BOOL GetSymbol(CString& /*id*/) const { return FALSE; }
    virtual BOOL GetSyncSymbol(CString& id) const { return GetSymbol(id); }  // the symbol that other panes are handed
    virtual BOOL SetSymbol(cstr /*id*/, BOOL /*force*/ = FALSE, BOOL /*testOnly*/ = FALSE) { return TRUE; }
    virtual BOOL IsSymbolLocked() const { return FALSE; }
    virtual void ClearSymbol() {}

    // Symbol list and column set
    virtual BOOL HasListID() const { return FALSE; }
    virtual CListID* GetListID(BOOL /*refresh*/ = FALSE) { return nullptr; }  // refresh: mends an ID that names nothing
    virtual void SetListID(const CListID&) {}
    virtual BOOL AcceptsListType(ListType type) const { return type != ListType::Special; }
    virtual BOOL GetTitleID(CString& /*id*/) const { return FALSE; }

    // Whether the pane goes along with its group, its page and the tool bar. A locked pane does not, shown or hidden.
    bool FollowsSymbol() const { return !IsSymbolLocked(); }
    bool FollowsList(const CListID& list) const { return FollowsSymbol() && AcceptsListType(list.GetType()); }

    virtual int GetFreqType() const;  // days unless overridden

    // Called before a system page is saved: forgets what its author did not pin.
    virtual void ResetUnpinned();
    virtual bool* GetContentPin() { return nullptr; }
    virtual bool* GetComparedSymbolPin() { return nullptr; }

    // Getting a font is a search: ask once for a paint.
    const CFontRef& GetFont(FontKind kind) const { return m_font.GetFont(kind); }
    const CFontRef& GetLargerFont(FontKind kind) const { return m_font.GetLargerFont(kind); }
    const CFontRef& GetSmallerFont(FontKind kind) const { return m_font.GetSmallerFont(kind); }

    CFontSize m_font;
    bool m_useUserFont = false;  // pinned
    bool m_useUserList = false;
    bool m_useUserSymbol = false;
    bool m_syncTradeBar = false;  // stored by the types that list it in their table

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

// For the window types that show a symbol out of a list. Their tables give the three members their stored names.
class CSymbolModeData : public CModeData {
public:
    void Validate() override;
    void SetInitParam(cstr text, BOOL respectLock) override;
    void SetInitSymbolParam(cstr head) override;

    BOOL GetSymbol(CString& id) const override;
    BOOL SetSymbol(cstr id, BOOL force = FALSE, BOOL testOnly = FALSE) override;  // force: takes an unknown symbol, too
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

// Gives `Data` its mode number, copying, and loading and saving by `Data::s_settings`.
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
