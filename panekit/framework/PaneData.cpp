/*
 * Keeps the contents of a pane and its tabs and moves them to and from the page file.
 * CMultiPaneDataSet::Load reads the pane's attributes and then each tab through LoadActive, which
 * must read "Param" first, because the window type found there selects the settings to read next.
 * Save takes the same path back and writes the kept unknown parts again. A tab owns its settings
 * objects, one slot per window type, so copying a tab or pane means cloning them.
 */
#include "panekit/framework/PaneData.h"

#include "panekit/framework/ModeDefaults.h"
#include "panekit/framework/OldDrawings.h"

#include <pugixml.hpp>

namespace {

// The attributes of the element "Pane", in the order in which they are written.
const SettingsTable<CMultiPaneDataSet> paneSettings{
    {"Active", &CMultiPaneDataSet::Active},
    {"MultiSync", &CMultiPaneDataSet::MultiSync, Optional, Range{0, 1}, WriteIfChanged},
    {"AssignTab", &CMultiPaneDataSet::AssignTab, Optional, Range{0, 1}, WriteIfChanged},
    {"ShowTab", &CMultiPaneDataSet::ShowTab, Optional, Range{0, 1}, WriteIfChanged},
    {"Rotate", &CMultiPaneDataSet::Rotate, Optional, Range{0, 1}, WriteIfChanged},
    {"RotateTime", &CMultiPaneDataSet::RotateTime, Optional, CMultiPaneDataSet::ROTATE_SECS},
    {"ShowModeTB", &CMultiPaneDataSet::ShowModeTB, Optional, Range{0, 1}, WriteIfChanged},
};

}  // namespace

int NewPartId()
{
    static std::atomic<int> last;
    return ++last;
}

CPaneData::CPaneData(const CPaneData& other)
    : partId(other.partId)
    , m_rect(other.m_rect)
    , m_mode(other.m_mode)
    , m_syncID(other.m_syncID)
    , m_paneName(other.m_paneName)
    , m_toolDataCommand(other.m_toolDataCommand)
    , m_unknownMode(other.m_unknownMode)
    , m_unknown(other.m_unknown)
    , m_unknownOfParam(other.m_unknownOfParam)
{
    // The slots hold unique pointers, so each object is cloned; empty slots stay empty. The copy
    // keeps partId and is therefore recognised as the same tab.
    for (const auto& settings : other.m_settings) {
        if (settings)
            AddModeData(settings->Clone());
    }
}

CModeData* CPaneData::GetModeData(int mode) const
{
    return mode >= 0 && mode < PaneMode::Count ? m_settings[mode].get() : nullptr;
}

CModeData* CPaneData::EnsureModeData(int mode)
{
    if (!GetModeData(mode) && mode > PaneMode::Unassigned && mode < PaneMode::Count) {
        std::unique_ptr<CModeData> settings = GetDefaultModeData(mode).Clone();
        settings->SetDefault();
        settings->Validate();
        // SaveSettings skips settings whose Init is 0, so without this the new ones would not be
        // written.
        settings->SetInit(1);
        AddModeData(std::move(settings));
    }
    return GetModeData(mode);
}

void CPaneData::AddModeData(std::unique_ptr<CModeData> settings)
{
    // The object's own mode picks the slot, without a range check. Settings already there are
    // destroyed, so pointers that GetModeData returned for this mode become invalid.
    const int mode = settings->GetMode();
    m_settings[mode] = std::move(settings);
}

void CPaneData::ApplyInitParam(cstr text, BOOL respectLock)
{
    if (CModeData* settings = EnsureModeData(m_mode))
        settings->SetInitParam(text, respectLock);
}

void CPaneData::ResetUnpinned()
{
    for (const auto& settings : m_settings) {
        if (settings)
            settings->ResetUnpinned();
    }
}

BOOL CPaneData::LoadActive(IAttrSet* set, int version)
{
    if (!LoadParam(*set))
        return FALSE;
    m_toolDataCommand = UpgradeDrawings(m_toolDataCommand, version);
    LoadSettings(*set, m_mode, version);
    // The shown type counts as initialised whatever the file says: a stored Init of 0 becomes 1,
    // and SaveActive writes the settings again.
    if (CModeData* settings = GetActiveModeData())
        settings->SetInit(1);
    const pugi::xml_node element = ElementOf(*set);
    // "Mode" is listed as known only if the window type was understood. Otherwise its element goes
    // to the unknown parts, so that settings of that type survive a load and save.
    m_unknown.Take(element, {"Index"}, {"Param", m_unknownMode == PaneMode::Unassigned ? "Mode" : ""});
    m_unknownOfParam.Take(element.child("Param"), {"Rect", "Mode", "SyncID", "ToolDataCommand", "PaneName"});
    return TRUE;
}

BOOL CPaneData::SaveActive(IAttrSet* set, int version) const
{
    if (!SaveParam(*set))
        return FALSE;
    SaveSettings(*set, m_mode, version);
    // False only if a tab whose stored type was unknown has been given another type. The kept
    // parts include the old type's settings, so they are dropped then.
    if (m_mode == PaneMode::Unassigned || m_unknownMode == PaneMode::Unassigned)
        m_unknown.WriteTo(ElementOf(*set));
    m_unknownOfParam.WriteTo(ElementOf(*set).child("Param"));
    return TRUE;
}

BOOL CPaneData::LoadAll(IAttrSet* set, int version)
{
    // The settings are read before "Param", so they are kept even if that cannot be read and the
    // result is FALSE.
    for (int mode = 1; mode < PaneMode::Count; ++mode)
        LoadSettings(*set, mode, version);
    return LoadParam(*set);
}

BOOL CPaneData::SaveAll(IAttrSet* set, int version) const
{
    if (!SaveParam(*set))
        return FALSE;
    for (int mode = 1; mode < PaneMode::Count; ++mode)
        SaveSettings(*set, mode, version);
    return TRUE;
}

bool CPaneData::LoadParam(IAttrSet& set)
{
    const auto param = set.GetChild("Param");
    const auto rect = param ? param->Get<CRect>("Rect") : std::nullopt;
    // "Rect" is the only required attribute. Returning before any member is set leaves the tab as
    // it was.
    if (!rect)
        return false;
    const int mode = param->Get<int>("Mode").value_or(PaneMode::Unassigned);
    const int syncID = param->Get<int>("SyncID").value_or(NO_SYNC);
    m_rect = *rect;
    // A type that is out of range or hidden leaves the tab Unassigned, and the next line remembers
    // its number for SaveParam.
    m_mode = mode >= 0 && mode < PaneMode::Count && !IsModeHidden(mode) ? mode : PaneMode::Unassigned;
    m_unknownMode = m_mode == mode ? PaneMode::Unassigned : mode;
    // Valid IDs are 0 to 8; a stored 9 becomes NO_SYNC.
    m_syncID = syncID >= 0 && syncID < SYNC_GROUP_COUNT ? syncID : NO_SYNC;
    m_toolDataCommand = param->GetText("ToolDataCommand").value_or("");
    m_paneName = param->GetText("PaneName").value_or("");
    return true;
}

bool CPaneData::SaveParam(IAttrSet& set) const
{
    const auto param = set.GetChild("Param");
    if (!param)
        return false;
    param->Set("Rect", m_rect);
    param->Set("Mode", m_mode == PaneMode::Unassigned ? m_unknownMode : m_mode);
    param->Set("SyncID", m_syncID);
    if (!m_toolDataCommand.empty())
        param->SetText("ToolDataCommand", m_toolDataCommand);
    if (!m_paneName.empty())
        param->SetText("PaneName", m_paneName);
    return true;
}

void CPaneData::LoadSettings(IAttrSet& set, int mode, int version)
{
    const auto stored = set.GetKeyedChild("Mode", "Index", mode);
    std::unique_ptr<CModeData> settings = stored ? MakeModeData(mode) : nullptr;
    if (!settings)
        return;
    settings->SetInit(stored->Get<int>("Init").value_or(1));
    settings->Load(*stored, version);
    AddModeData(std::move(settings));
}

void CPaneData::SaveSettings(IAttrSet& set, int mode, int version) const
{
    const CModeData* settings = GetModeData(mode);
    if (!settings || !settings->GetInit())
        return;
    const auto stored = set.GetKeyedChild("Mode", "Index", mode);
    stored->Set("Init", settings->GetInit());
    settings->Save(*stored, version);
}

std::shared_ptr<CMultiPaneDataSet> CMultiPaneDataSet::Clone() const
{
    auto copy = std::make_shared<CMultiPaneDataSet>(*this);
    copy->frame = nullptr;
    // The copied vector still points to the original's tabs. Without this loop, a change in the
    // copy would show in the original.
    for (auto& tab : copy->tabs)
        tab = std::make_shared<CPaneData>(*tab);
    return copy;
}

BOOL CMultiPaneDataSet::Load(IAttrSet* set, int version)
{
    paneSettings.Load(*this, *set);
    const int storedActive = std::exchange(Active, 0);
    tabs.clear();
    for (int index = 0; index < MAX_TABS; ++index) {
        const auto stored = set->GetKeyedChild("Modes", "Index", index);
        auto tab = std::make_shared<CPaneData>();
        if (!stored || !tab->LoadActive(stored.get(), version))
            continue;
        // Positions shift when a tab is left out. With a stored index of 2 and an unreadable tab
        // 1, GetTabCount() is 1 here, so Active becomes 1. If the active tab itself is unreadable,
        // Active stays 0.
        if (index == storedActive)
            Active = GetTabCount();
        tabs.push_back(std::move(tab));
    }
    // In the oldest page files the element "Pane" describes its only tab itself.
    if (auto tab = std::make_shared<CPaneData>(); tabs.empty() && tab->LoadActive(set, version))
        tabs.push_back(std::move(tab));
    else
        unknown.Take(ElementOf(*set),
                     {"Index", "ModeNo", "Active", "MultiSync", "AssignTab", "ShowTab", "Rotate", "RotateTime",
                      "ShowModeTB", "SyncID"},
                     {"Modes"});
    // A pane loaded with several tabs thus keeps its strip when only one tab is left, until
    // ShowTab is turned off.
    ShowTab |= GetTabCount() > 1;
    return !tabs.empty();
}

BOOL CMultiPaneDataSet::Save(IAttrSet* set, int version) const
{
    set->Set("ModeNo", GetTabCount());
    paneSettings.Save(*this, *set);
    for (int index = 0; index < GetTabCount(); ++index) {
        const auto stored = set->GetKeyedChild("Modes", "Index", index);
        // A failure stops here, with the count and the earlier tabs already in `set`.
        if (!stored || !tabs[index]->SaveActive(stored.get(), version))
            return FALSE;
    }
    unknown.WriteTo(ElementOf(*set));
    return TRUE;
}
