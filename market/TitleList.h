#pragma once

#include "modules/lists/Title.h"

class CVELTitleMgr;

// A pane's own copy of a column set.
class CTitleList : public CVELTitle {
public:
    // How the manager's set of the same ID differs.
    struct Changes {
        bool isGone = false;
        bool name = false;
        bool cycleTime = false;
        bool fields = false;

        bool Any() const { return isGone || name || cycleTime || fields; }
    };

    CTitleList(const CVELTitle& title, const CVELTitleMgr& titles);

    CString GetFieldName(int level, int column) const;
    Changes CheckChanged() const;

private:
    const CVELTitleMgr& m_titles;
};
