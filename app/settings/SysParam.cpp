#include "app/settings/SysParam.h"

#include "modules/xml/SettingsTable.h"
#include "modules/xml/XmlDoc.h"

namespace {

using Values = SysParamValues;

constexpr int OWN_COLOR = -1;  // stored for a colour style in which the user has not chosen a colour
const CString savedIn = "UserFolder";
constexpr Range FONT_SIZES{10, 32};

const SettingsTable<Values> settings{
    {"InvalidIDType", &Values::InvalidIDType, Optional, Range{0, 2}},
    {"Custom0", &Values::Custom0},
    {"Custom1", &Values::Custom1},
    {"CustomPage0", &Values::CustomPage0},
    {"CustomPage1", &Values::CustomPage1},
    {"DefaultFont", &Values::DefaultFont, Optional, FONT_SIZES},
    {"TextFont", &Values::TextFont},
    {"DigitFont", &Values::DigitFont},
    {"AutoSavePage", &Values::AutoSavePage},
    {"KeyBoardType", &Values::KeyBoardType, Optional, Range{0, 1}},
    {"RemRecentSymbol", &Values::RemRecentSymbol},
    {"DefExchMode", &Values::DefExchMode, Optional, Range{0, 1}},
    {"UserDefExch", &Values::UserDefExch},
    {"UserDefExchOrder", &Values::UserDefExchOrder},
    {"HomePageType", &Values::HomePageType},
    {"HomePageUrl", &Values::HomePageUrl},
    {"LastPage", &Values::LastPage},
    {"SingleTab", &Values::SingleTab},
    {"SingleBigTab", &Values::SingleBigTab},
    {"SingleFrameDockingInspect", &Values::SingleFrameDockingInspect},
    {"LastTVMode", &Values::LastTVMode},
    {"MiniWarningMsg", &Values::MiniWarningMsg},
    {"UseLastPage", &Values::UseLastPage},
    {"SaveSettingByAcc", &Values::SaveSettingByAcc},
    {"GridLineType", &Values::GridLineType, Optional, Range{0, 2}},
    {"ShowDataUpdateBkClr", &Values::ShowDataUpdateBkClr, Optional, Range{0, 3}},
    {"AutoRegulateTime", &Values::AutoRegulateTime},
    {"NewsFont", &Values::NewsFont, Optional, FONT_SIZES},
    {"FieldAutoSort", &Values::FieldAutoSort},
    {"FieldAutoSortSecs", &Values::FieldAutoSortSecs, Optional, Range{1, 3600}},
    {"ShowTSEKData", &Values::ShowTSEKData},
    {"FixCursorCommodity", &Values::FixCursorCommodity},
    {"AlertHistDlgShow", &Values::AlertHistDlgShow},
    {"ShowSimQuote", &Values::ShowSimQuote},
    {"UpDownColors", &Values::UpDownColors, Optional, Range{0, 2}, WriteIfChanged},
    {"UpColor", &Values::UpColor, Optional, WriteIfChanged},
    {"DownColor", &Values::DownColor, Optional, WriteIfChanged},
};

constexpr struct {
    const char* element;
    const char* item;
    UserColors Values::*colors;
} colorSections[] = {
    {"SymbolColor", "SymbolItem", &Values::SymbolColor},
    {"FieldColor", "FieldItem", &Values::FieldColor},
};

// Reads the colours of a version that had no SysColor.xml yet: a count, and then three colours for each field or class,
// those of the first three styles.
UserColors ReadFormerColors(cstr list)
{
    constexpr int formerStyleCount = 3;
    CUIntArray2 values;
    values.FromString(list);
    UserColors colors;
    for (int i = 0; i < std::ssize(values); ++i) {
        if (values[i] != OWN_COLOR)
            colors[i / formerStyleCount + 1][i % formerStyleCount] = values[i];
    }
    return colors;
}

}  // namespace

bool CSysParam::Load(const Path& folder, const Path& formerUserFolder)
{
    m_folder = folder;
    const bool loaded = Reload(formerUserFolder);
    AlertHistDlgShow = false;  // the user's choice to show past alerts holds only until the program ends
    return loaded;
}

bool CSysParam::Reload(const Path& formerUserFolder)
{
    const bool byAccount = SaveSettingByAcc;
    ResetToDefaults();
    CXmlDoc document;
    if (!document.LoadSettingsFile(m_folder / "SysParam.xml")) {
        SaveSettingByAcc = byAccount;
        return false;
    }
    const auto stored = CXmlAttrSet::Create(document.GetRoot(), CXmlAttrSet::Access::Read);
    settings.Load(*this, *stored);
    RelocateFolderPaths(stored->GetText(savedIn).value_or(formerUserFolder.string()).c_str(), m_folder.parent_path());
    m_storedXml = stored->GetXml();
    if (!stored->GetText("UseLastPage"))
        UseLastPage = LastPage;
    if (!LoadColors()) {
        for (const auto& section : colorSections)
            this->*section.colors = ReadFormerColors(stored->GetText(section.element).value_or(""));
    }
    return true;
}

bool CSysParam::Save() const
{
    const CXmlDoc document("SysParam");
    const auto stored = CXmlAttrSet::Create(document.GetRoot(), CXmlAttrSet::Access::Write);
    stored->SetXml(m_storedXml);
    settings.Save(*this, *stored);
    stored->SetText(savedIn, m_folder.parent_path().string());
    for (const auto& section : colorSections)
        document.GetRoot().remove_attribute(section.element);
    if (!SaveColors() || !document.SaveSettingsFile(m_folder / "SysParam.xml"))
        return false;
    if (m_onSaved)
        m_onSaved();
    return true;
}

void CSysParam::ResetToDefaults()
{
    static_cast<Values&>(*this) = {
        .UserDefExch = UserDefExch, .UserDefExchOrder = UserDefExchOrder, .ShowSimQuote = ShowSimQuote};
    m_storedXml.clear();
}

void CSysParam::RelocateFolderPaths(const Path& oldFolder, const Path& newFolder)
{
    constexpr std::size_t longest = 2 * PATH_MAX;  // HomePageUrl holds two addresses
    for (CString* address : {&CustomPage0, &CustomPage1, &HomePageUrl}) {
        if (address->size() > longest)  // no address: an imported file could make it grow to hundreds of megabytes here
            address->clear();
        address->Replace(oldFolder.native(), newFolder.native());
    }
}

int SysParamValues::GetHomePageType(int workspace) const
{
    return workspace >= 0 && workspace < HOME_PAGE_COUNT && workspace < std::ssize(HomePageType)
               ? HomePageType[workspace]
               : 0;
}

CString SysParamValues::GetHomePageUrl(int workspace) const
{
    const auto urls = Split(HomePageUrl, '$');
    if (workspace < 0 || workspace >= HOME_PAGE_COUNT || workspace >= std::ssize(urls))
        return {};
    CString url = urls[workspace];
    url.Replace("%24", "$");
    return url;
}

void SysParamValues::SetHomePage(int workspace, int type, cstr url)
{
    if (workspace < 0 || workspace >= HOME_PAGE_COUNT)
        return;
    HomePageType.resize(HOME_PAGE_COUNT);
    HomePageType[workspace] = type;
    auto urls = Split(HomePageUrl, '$');
    urls.resize(HOME_PAGE_COUNT);
    (urls[workspace] = url).Replace("$", "%24");
    HomePageUrl = Join(urls, "$");
}

bool CSysParam::LoadColors()
{
    CXmlDoc document;
    if (!document.LoadSettingsFile(m_folder / "SysColor.xml"))
        return false;
    for (const auto& section : colorSections) {
        for (const auto item : document.GetRoot().child(section.element).children(section.item)) {
            const auto values = AttrText<std::vector<int>>::Read(item.attribute("Value").value());
            auto& colors = (this->*section.colors)[item.attribute("ID").as_int()] = {};
            for (std::size_t style = 0; values && style < std::min(values->size(), colors.size()); ++style) {
                if ((*values)[style] != OWN_COLOR)
                    colors[style] = (*values)[style];
            }
        }
    }
    return true;
}

bool CSysParam::SaveColors() const
{
    const CXmlDoc document("SysColor");
    document.GetRoot().append_attribute("version") = "1.0";
    document.GetRoot().append_attribute("CCS") = colorStyleCount;
    for (const auto& section : colorSections) {
        auto list = document.GetRoot().append_child(section.element);
        for (const auto& [id, colors] : this->*section.colors) {
            std::vector<int> values;
            for (const auto& color : colors)
                values.push_back(color ? static_cast<int>(*color) : OWN_COLOR);
            auto item = list.append_child(section.item);
            item.append_attribute("ID") = id;
            item.append_attribute("Value") = AttrText<std::vector<int>>::Write(values).c_str();
        }
    }
    return document.SaveSettingsFile(m_folder / "SysColor.xml");
}

CSysParam& GetSysParam()
{
    static CSysParam parameters;
    return parameters;
}
