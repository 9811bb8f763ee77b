/*
 * Keeps the default settings of the window types in one store, which is created at first use.
 * GetDefaultModeData adds built-in settings for a type that has none, LoadModeDefaults replaces
 * the whole store, and SaveModeDefault puts in a copy and writes the store to the file.
 */
#include "panekit/framework/ModeDefaults.h"

#include "app/settings/Config.h"
#include "modules/xml/XmlDoc.h"
#include "panekit/framework/PaneData.h"

namespace {

std::unique_ptr<CPaneData>& Store()
{
    static auto store = std::make_unique<CPaneData>();
    return store;
}

}  // namespace

const CModeData& GetDefaultModeData(int mode)
{
    if (!Store()->GetModeData(mode))
        Store()->AddModeData(MakeModeData(mode));
    return *Store()->GetModeData(mode);
}

void LoadModeDefaults()
{
    // Begins with an empty store, so that nothing from an earlier load remains if the file cannot
    // be read.
    Store() = std::make_unique<CPaneData>();
    if (CXmlDoc document; document.LoadSettingsFile(GetConfig().GetModeDefaultsFile()))
        Store()->LoadAll(CXmlAttrSet::Create(document.GetRoot(), CXmlAttrSet::Access::Read).get(), PAGE_VERSION);
}

bool SaveModeDefault(const CModeData& settings)
{
    std::unique_ptr<CModeData> copy = settings.Clone();
    // Settings whose GetInit is 0 are not saved, so the copy is marked even if `settings` was not.
    copy->SetInit(1);
    Store()->AddModeData(std::move(copy));

    CXmlDoc document("Default");
    return Store()->SaveAll(CXmlAttrSet::Create(document.GetRoot(), CXmlAttrSet::Access::Write).get(), PAGE_VERSION)
           && document.SaveSettingsFile(GetConfig().GetModeDefaultsFile());
}
