#include "pages/config/CommonPages.h"

#include "app/settings/Config.h"
#include "modules/xml/XmlDoc.h"

namespace {

Path CommonPagesFile()
{
    return GetConfig().GetUserDataFolder() / "CommonPage.xml";
}

bool IsComplete(const CommonPage& page)
{
    return !page.url.empty() && !page.name.empty();
}

}  // namespace

CommonPages LoadCommonPages()
{
    CommonPages pages;
    CXmlDoc document;
    document.LoadSettingsFile(CommonPagesFile());
    for (const pugi::xml_node element : document.GetRoot().children("PAGE")) {
        const CommonPage page{element.attribute("Url").value(), element.attribute("Name").value()};
        if (const size_t index = element.attribute("Index").as_int(-1); index < pages.size() && IsComplete(page))
            pages[index] = page;
    }
    return pages;
}

bool SaveCommonPages(const CommonPages& pages)
{
    CXmlDoc document("COMMONUSEPAGE");
    for (size_t index = 0; index < pages.size(); ++index) {
        if (!IsComplete(pages[index]))
            continue;
        pugi::xml_node element = document.GetRoot().append_child("PAGE");
        element.append_attribute("Index") = index;
        element.append_attribute("Url") = pages[index].url.c_str();
        element.append_attribute("Name") = pages[index].name.c_str();
    }
    return document.SaveFile(CommonPagesFile()).has_value();
}
