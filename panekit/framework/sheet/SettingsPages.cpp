/*
 * Keeps, for each window type, the function that describes its settings pages, and offers helpers
 * that build their fields. A SettingsSheet object registers the function; GetSettingsPages calls
 * it anew each time, so no page is built at registration.
 */
#include "panekit/framework/sheet/SettingsPages.h"

#include "platform/resources/Resources.h"

namespace {

using PagesFunction = std::vector<SettingsPage> (*)();

// The table is a local static, so it exists even when a static SettingsSheet in another source
// file registers very early. at() throws for a mode outside the table.
PagesFunction& PagesOf(int mode)
{
    static std::array<PagesFunction, PaneMode::Count> pages{};
    return pages.at(mode);
}

}  // namespace

ChoiceItem::ChoiceItem(int number, UINT textId)
    : ChoiceItem(number, LoadString(textId))
{
}

ChoiceItem::ChoiceItem(SettingValue itemValue, cstr itemText)
    : value(std::move(itemValue))
    , text(itemText)
{
}

ChoiceItems NumberedItems(int first, int last, UINT firstTextId)
{
    ChoiceItems items;
    // With first 2, last 4 and text id 100, the ids are 100, 101 and 102.
    for (int number = first; number <= last; ++number)
        items.emplace_back(number, firstTextId + (number - first));
    return items;
}

SettingField FontField()
{
    return MemberField(SettingField::Kind::Font, 0, &CModeData::m_font);
}

SettingField ButtonField(UINT labelId, std::function<void(CWnd& page, CModeData&)> press)
{
    return {.kind = SettingField::Kind::Button, .labelId = labelId, .press = std::move(press), .isBeside = true};
}

SettingsSheet::SettingsSheet(int mode, std::vector<SettingsPage> (*pages)())
{
    PagesOf(mode) = pages;
}

bool HasSettingsPages(int mode)
{
    return IsModeBuilt(mode) && PagesOf(mode);
}

std::vector<SettingsPage> GetSettingsPages(int mode)
{
    return HasSettingsPages(mode) ? PagesOf(mode)() : std::vector<SettingsPage>();
}
