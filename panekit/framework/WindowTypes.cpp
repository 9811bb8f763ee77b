/*
 * Keeps a table, indexed by mode number, of what is needed to name and create each window type.
 * Static WindowType objects fill it through RegisterWindowType during static initialization, and
 * the other functions look modes up in it. A mode counts as built once its entry has a window
 * maker; for the rest, placeholder settings and CUnassignedPaneWnd stand in.
 */
#include "panekit/framework/WindowTypes.h"

#include "panekit/framework/PaneServices.h"
#include "panekit/framework/UnassignedPaneWnd.h"
#include "platform/resources/Resources.h"

namespace {

constexpr UINT IDS_UNASSIGNED = 36001;  // 請設定欄框內容
constexpr int WITHDRAWN_MODES[] = {PaneMode::Effect, PaneMode::KeloTrade};

struct Makers {
    UINT name = 0;
    std::unique_ptr<CModeData> (*data)() = nullptr;
    std::unique_ptr<CPaneWnd> (*window)() = nullptr;
    // Applies to modes that nobody registered, so the font size commands stay off for them.
    ModeTraits traits{.hasFont = false};
};

Makers& MakersOf(int mode)
{
    // Created on first use, because registrations run from static initializers of several source
    // files, whose order is not defined. A namespace-level table might not exist yet.
    static std::array<Makers, PaneMode::Count> makers;
    return makers.at(mode);
}

bool IsMode(int mode)
{
    return mode >= 0 && mode < PaneMode::Count;
}

// Settings of a window type that this version doesn't know. They are saved exactly as they were read.
class CUnbuiltModeData : public CModeData {
public:
    explicit CUnbuiltModeData(int mode)
        : CModeData(mode)
    {
    }

    // Throws std::bad_cast if the source is settings of another class.
    void CopyFrom(const CModeData* source) override { *this = dynamic_cast<const CUnbuiltModeData&>(*source); }
    BOOL LoadAttr(IAttrSet*, int) override { return TRUE; }
    BOOL SaveAttr(IAttrSet*, int) const override { return TRUE; }
};

}  // namespace

const ModeTraits& GetModeTraits(int mode)
{
    return MakersOf(IsMode(mode) ? mode : PaneMode::Unassigned).traits;
}

CString GetModeName(int mode)
{
    return mode == PaneMode::Unassigned ? LoadString(IDS_UNASSIGNED)
           : IsModeBuilt(mode)          ? LoadString(MakersOf(mode).name)
                                        : CString();
}

bool IsModeHidden(int mode)
{
    const auto isHidden = GetModeTraits(mode).isHidden;
    // Withdrawn modes are hidden from everybody. For others isHidden is asked on each call, so the
    // answer may change while the program runs.
    return std::ranges::count(WITHDRAWN_MODES, mode) > 0 || (isHidden && isHidden());
}

bool IsModeBuilt(int mode)
{
    return IsMode(mode) && MakersOf(mode).window;
}

std::unique_ptr<CModeData> MakeModeData(int mode)
{
    if (!IsMode(mode) || mode == PaneMode::Unassigned)
        return nullptr;
    return IsModeBuilt(mode) ? MakersOf(mode).data() : std::make_unique<CUnbuiltModeData>(mode);
}

std::unique_ptr<CPaneWnd> MakePaneWnd(int mode)
{
    return IsModeBuilt(mode) ? MakersOf(mode).window() : std::make_unique<CUnassignedPaneWnd>();
}

void RegisterWindowType(int mode, UINT name, std::unique_ptr<CModeData> (*makeData)(),
                        std::unique_ptr<CPaneWnd> (*makeWindow)(), const ModeTraits& traits)
{
    // Thrown from the constructor of a static WindowType, this ends the program at startup.
    if (MakersOf(mode).window)
        throw std::logic_error(fmt::format("two window types have the number {}", mode));
    MakersOf(mode) = {name, makeData, makeWindow, traits};
}

PaneServices& GetPaneServices()
{
    static PaneServices services;
    return services;
}
