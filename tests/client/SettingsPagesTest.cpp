#include "panekit/framework/sheet/SettingsPages.h"
#include "modules/xml/XmlDoc.h"
#include "panekit/framework/WindowTypes.h"
#include "platform/resources/Resources.h"
#include "tests/client/TestClient.h"
#include "tests/support/Testing.h"

namespace {

constexpr UINT IDS_LIST = 5001;          // 商品組合
constexpr UINT IDS_LOCK_SYMBOL = 23202;  // 鎖定商品
constexpr UINT IDS_SYMBOL = 40362;       // 商品

// Another value that the user could choose for this field.
std::optional<SettingValue> FindOtherValue(const SettingField& field, const SettingValue& value)
{
    using enum SettingField::Kind;
    switch (field.kind) {
    case Check: return std::get<int>(value) == 0 ? 1 : 0;
    case Number: return static_cast<int>(std::get<int>(value) == field.range.max ? field.range.min : field.range.max);
    case Text: return field.set ? std::optional<SettingValue>(std::get<CString>(value) + "x") : std::nullopt;
    case List: return CListID(ListType::Symbols, "x");
    case Choice:  // takes the last choice, not the first one: a chart of ticks opens as one of minutes
        for (const ChoiceItems items = field.items(); const ChoiceItem& item : std::views::reverse(items)) {
            if (item.value != value)
                return item.value;
        }
        return std::nullopt;
    default: return std::nullopt;
    }
}

// Returns the stored fields of a window type. A type that shows a symbol also stores the symbol, whether its sheet
// offers it or not.
std::vector<SettingsPage> GetStoredFields(int mode)
{
    std::vector<SettingsPage> pages = GetSettingsPages(mode);
    const std::unique_ptr<CModeData> settings = MakeModeData(mode);
    if (dynamic_cast<const CSymbolModeData*>(settings.get())) {
        pages.push_back({.fields = {TextField(IDS_SYMBOL, &CSymbolModeData::m_symbolID),
                                    ListField(IDS_LIST, &CSymbolModeData::m_listID),
                                    CheckField(IDS_LOCK_SYMBOL, &CSymbolModeData::m_lockSymbol)}});
    }
    return pages;
}

}  // namespace

TEST_CASE("whatever the settings sheet of a window type changes is stored")
{
    const CFreshDataFolder folder;
    const CTestClient client;
    for (int mode = PaneMode::Unassigned + 1; mode < PaneMode::Count; ++mode) {
        CHECK_MESSAGE(HasSettingsPages(mode) == IsModeBuilt(mode), GetModeName(mode), " has no settings sheet");
        bool offersFonts = false;
        for (const SettingsPage& page : GetStoredFields(mode)) {
            for (const SettingField& field : page.fields) {
                offersFonts |= field.kind == SettingField::Kind::Font;
                const std::unique_ptr<CModeData> settings = MakeModeData(mode), edited = settings->Clone();
                const auto other = field.get ? FindOtherValue(field, field.get(*settings)) : std::nullopt;
                if (!other)
                    continue;
                field.set(*edited, *other);
                // reads the value back, because a date field does not accept every text
                const auto chosen = field.get(*edited);
                CXmlDoc document("Settings");
                edited->Save(*CXmlAttrSet::Create(document.GetRoot(), CXmlAttrSet::Access::Write), PAGE_VERSION);
                const std::unique_ptr<CModeData> reloaded = MakeModeData(mode);
                reloaded->Load(*CXmlAttrSet::Create(document.GetRoot(), CXmlAttrSet::Access::Read), PAGE_VERSION);
                INFO(GetModeName(mode), ": the table of its settings does not store ", LoadString(field.labelId));
                CHECK(field.get(*reloaded) == chosen);
            }
        }
        CHECK_MESSAGE(offersFonts == GetModeTraits(mode).hasFont, GetModeName(mode),
                      ": FontField() belongs into the settings sheet of a type with `hasFont`, and of no other");
    }
}
