/*
 * Builds trade views from the numbered sections of a definition and owns them by tab index.
 * AddTabs makes the tabs, MakeView fills them one at a time, and RemoveAll takes everything down.
 * m_enabled remembers which views were told of a login, so that MakeView and EnableDeal together
 * report each change once.
 */
#include "trade/frame/views/ViewTabs.h"

#include "modules/log/Log.h"
#include "modules/trade/logic/DealMgr.h"
#include "modules/xml/AttrSet.h"
#include "trade/frame/ActReportConfig.h"

namespace {

constexpr int mostViews = 64;

std::unique_ptr<IAttrSet> SectionOf(IAttrSet& definition, int index)
{
    return definition.GetChild(fmt::format("View-{}", index));
}

}  // namespace

CViewTabs::~CViewTabs() = default;

void CViewTabs::AddTabs(IAttrSet& definition, int count)
{
    for (int index = 0; index < std::min(count, mostViews); ++index) {
        const auto section = SectionOf(definition, index);
        // A missing section still gets a tab, without text, so that tab indexes and section
        // numbers stay equal.
        InsertView(index, section ? section->GetText("Description").value_or("") : CString());
    }
}

CViewBase* CViewTabs::MakeView(IAttrSet& definition, int index, CWnd& owner, CVeltViewInterface* host)
{
    // For an index without a tab this returns null, as no view can be stored there.
    if (GetView(index) || index < 0 || index >= GetItemCount())
        return GetView(index);
    const CString tsid = DealMgr()->GetActServiceTSID();
    const auto section = SectionOf(definition, index);
    auto view = section ? CViewBase::CreateView(*section, {*this, index, &owner, host}) : nullptr;
    if (!view) {
        TradeLog().Error("CVeltView AddView failed. ClassName:{}, TabText:{}, ActServiceTSID:{}",
                         section ? section->GetText("Class").value_or("") : CString(), GetItemCaption(index), tsid);
        return nullptr;
    }
    CViewBase* made = (m_views[index] = std::move(view)).get();
    SetItemPage(index, made->m_hWnd);
    const bool isOn = DealMgr()->TradeConnState(tsid) == ConnState::In;
    // The view is entered here because it is told of the login just below; a later EnableDeal for
    // the same login then skips it.
    if (isOn)
        m_enabled.insert(made);
    made->EnableDeal(tsid, isOn);
    return made;
}

// Destroys the windows at once, but the view objects only later: the call may come from a handler of one of these
// views.
void CViewTabs::RemoveAll()
{
    DeleteAllItems();
    // The set holds plain pointers to the views, so it is emptied before they go.
    m_enabled.clear();
    const auto retired = std::make_shared<decltype(m_views)>(std::exchange(m_views, {}));
    for (const auto& [index, view] : *retired) {
        view->ResetQuest();
        view->DestroyWindow();
    }
    // The empty call does nothing but hold the shared map. The view objects are deleted when the
    // last holder, usually this posted call, lets go of it.
    if (!retired->empty())
        PostCall(m_hWnd, [retired] {});
}

CViewBase* CViewTabs::GetView(int index) const
{
    return m_views.contains(index) ? m_views.at(index).get() : nullptr;
}

std::vector<CViewBase*> CViewTabs::GetViews() const
{
    std::vector<CViewBase*> views;
    for (const auto& [index, view] : m_views)
        views.push_back(view.get());
    return views;
}

void CViewTabs::StoreSettings(IAttrSet& definition) const
{
    // Without a chosen tab the stored choice is left as it was.
    if (GetCurSel() >= 0)
        definition.Set("InitView", GetCurSel());
    for (const auto& [index, view] : m_views) {
        if (const auto section = SectionOf(definition, index))
            view->StoreSettings(*section);
    }
}

void CViewTabs::EnableDeal(cstr tsid, bool isOn)
{
    for (CViewBase* view : GetViews()) {
        // insert reports true only for a view not yet in the set, and erase returns 1 only for one
        // that was in it, so a repeated login or logout reaches no view twice.
        if (isOn ? m_enabled.insert(view).second : m_enabled.erase(view) > 0)
            view->EnableDeal(tsid, isOn);
    }
}
