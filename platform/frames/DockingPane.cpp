#include "platform/frames/DockingPane.h"

#include "platform/frames/DockingPaneContainer.h"
#include "platform/resources/Resources.h"

void CXTPDockingPane::SetTitle(cstr title)
{
    m_title = title;
    m_container->Refresh();
}

void CXTPDockingPane::SetOptions(DWORD options)
{
    m_options = options;
    m_container->Refresh();
}

void CXTPDockingPane::SetTrackSizes(CSize least, CSize most)
{
    m_leastSize = least;
    m_mostSize = most;
    m_container->Refresh();
}

void CXTPDockingPane::Attach(CWnd* window)
{
    if (CWnd* old = GetChild(); old && old != window)
        old->ShowWindow(SW_HIDE);
    m_child = HandleOf(window);
    m_container->Refresh();
}

BOOL CXTPDockingPane::IsFloating() const
{
    return m_container->IsFloating();
}

BOOL CXTPDockingPane::IsSelected() const
{
    return m_container->GetSelected() == this;
}

void CXTPDockingPane::SetCaptionButton(UINT iconId)
{
    m_captionIcon = iconId;
    m_container->Refresh();
}

const MessageMap CXTPDockingPaneManager::s_messages{&CWnd::s_messages,
                                                    {
                                                        {WM_SIZEPARENT, &CXTPDockingPaneManager::OnSizeParent},
                                                    }};

CXTPDockingPaneManager::CXTPDockingPaneManager() = default;
CXTPDockingPaneManager::~CXTPDockingPaneManager() = default;

BOOL CXTPDockingPaneManager::InstallDockingPanes(CWnd* site)
{
    return Create("DockingPanes", "", WS_CHILD, {}, site, 0);
}

CXTPDockingPane* CXTPDockingPaneManager::CreatePane(UINT id, const CRect& rect, XTPDockingPaneDirection direction)
{
    CXTPDockingPane& pane = *m_panes.emplace_back(OnCreatePane());
    const CString texts = LoadString(id);
    pane.m_id = id;
    pane.m_title = texts.substr(0, texts.find('\n'));
    NewContainer(direction, rect.Size()).Add(pane);
    return &pane;
}

CXTPDockingPane* CXTPDockingPaneManager::FindPane(UINT id) const
{
    const auto found = std::ranges::find(m_panes, id, &CXTPDockingPane::GetID);
    return found == m_panes.end() ? nullptr : found->get();
}

std::vector<CXTPDockingPane*> CXTPDockingPaneManager::GetPaneList() const
{
    std::vector<CXTPDockingPane*> panes;
    for (const auto& pane : m_panes)
        panes.push_back(pane.get());
    return panes;
}

void CXTPDockingPaneManager::DestroyAll()
{
    std::exchange(m_containers, {}).clear();
    m_panes.clear();
    RecalcFrameLayout();
}

void CXTPDockingPaneManager::ShowPane(CXTPDockingPane* pane)
{
    pane->m_closed = false;
    pane->m_container->Select(*pane);
}

void CXTPDockingPaneManager::ClosePane(CXTPDockingPane* pane)
{
    pane->m_closed = true;
    pane->m_container->Refresh();
}

void CXTPDockingPaneManager::DockPane(CXTPDockingPane* pane, XTPDockingPaneDirection direction)
{
    ContainerOfItsOwn(*pane).Dock(direction);
}

void CXTPDockingPaneManager::FloatPane(CXTPDockingPane* pane, const CRect& screenRect)
{
    ContainerOfItsOwn(*pane).Float(screenRect);
}

void CXTPDockingPaneManager::AttachPane(CXTPDockingPane* pane, CXTPDockingPane* neighbour)
{
    neighbour->m_container->Add(*pane);
}

XTPDockingPaneDirection CXTPDockingPaneManager::GetPaneDirection(const CXTPDockingPane* pane) const
{
    return pane->m_container->GetDirection();
}

std::unique_ptr<CXTPDockingPane> CXTPDockingPaneManager::OnCreatePane()
{
    return std::make_unique<CXTPDockingPane>();
}

void CXTPDockingPaneManager::OnSizeParent(FrameLayout* layout)
{
    if (layout->layer != FrameLayer::DockingPanes)
        return;
    for (const auto& container : m_containers)
        container->TakeRoom(layout->free);
}

bool CXTPDockingPaneManager::Allows(XTP_DOCKINGPANE_ACTION action) const
{
    GetSite()->SendMessage(XTPWM_DOCKINGPANE_NOTIFY, XTP_DPN_ACTION, ToParam(&action));
    return !action.bCancel;
}

CDockingPaneContainer& CXTPDockingPaneManager::NewContainer(XTPDockingPaneDirection direction, CSize size)
{
    auto unused = std::ranges::find(m_containers, 0, &CDockingPaneContainer::GetPaneCount);
    if (unused == m_containers.end())
        unused = m_containers.insert(unused, std::make_unique<CDockingPaneContainer>(*this));
    (*unused)->SetContentSize(size);
    (*unused)->Dock(direction);
    return **unused;
}

CDockingPaneContainer& CXTPDockingPaneManager::ContainerOfItsOwn(CXTPDockingPane& pane)
{
    if (const CDockingPaneContainer& shared = *pane.m_container; shared.GetPaneCount() > 1)
        NewContainer(shared.GetDirection(), shared.GetContentSize()).Add(pane);
    return *pane.m_container;
}

void CXTPDockingPaneManager::RecalcFrameLayout() const
{
    ::SendMessage(HandleOf(GetSite()), WM_RECALCPARENT);
}
