/*
 * Implements what the settings of different window types share: loading, saving, comparing, and
 * the handling of symbol, list and fonts. Load reads the attributes, corrects them, and then keeps
 * as text whatever a save of the result would not write. Save puts that text back first and writes
 * the current settings over it. A window type's own members take part through LoadTable and
 * SaveTable, which LoadAttr and SaveAttr call. CSymbolModeData adds the symbol and the list, and
 * decides which symbols a pane accepts.
 */
#include "panekit/framework/ModeData.h"

#include "app/StockMgrUtil.h"
#include "modules/quotes/QuoteTypes.h"
#include "modules/utility/Frequency.h"
#include "modules/utility/TextUtil.h"
#include "modules/xml/XmlDoc.h"

namespace {

constexpr int UNSHOWABLE_SYMBOL_TYPE = 5;

// Calls SaveAttr rather than Save, so the text holds neither m_unknownXml nor the value of
// GetInit. HasSameSettings therefore ignores both, and Load can use the text to learn which names
// are known.
CString AttributesOf(const CModeData& settings)
{
    CXmlDoc document("Mode");
    settings.SaveAttr(CXmlAttrSet::Create(document.GetRoot(), CXmlAttrSet::Access::Write).get(), PAGE_VERSION);
    return XmlTextOf(document.GetRoot());
}

// Returns the attributes and children of `stored` whose names `known` does not have. Empty when there are none.
CString UnknownPartOf(cstr stored, cstr known)
{
    // If either text cannot be parsed, nothing is kept.
    CXmlDoc rest;
    CXmlDoc own;
    if (!rest.LoadString(stored) || !own.LoadString(known))
        return {};
    pugi::xml_node element = rest.GetRoot();
    // The base's SaveAttr writes neither name. Left in, they would count as unknown, and Save
    // would write their old values back.
    for (const char* ofTheTab : {"Index", "Init"})
        element.remove_attribute(ofTheTab);
    for (const pugi::xml_attribute attribute : own.GetRoot().attributes())
        element.remove_attribute(attribute.name());
    for (const pugi::xml_node child : own.GetRoot().children()) {
        // remove_child takes away only the first child of that name, so the loop repeats until
        // none is left.
        while (element.remove_child(child.name())) {
        }
    }
    return element.first_attribute() || element.first_child() ? XmlTextOf(element) : CString();
}

// Leaves out a value that equals T{}, unless the attribute is already there. Save may just have
// restored an old one from m_unknownXml: a stored "FontSize" that is read as 0 stays in that text,
// and must be overwritten even when the size is 0.
template <class T>
void SaveUnlessEmpty(IAttrSet& set, cstr name, const T& value)
{
    if (value != T{} || set.GetText(name))
        set.Set(name, value);
}

}  // namespace

// An empty text is valid and gives a default list; only a text that FromString refuses gives
// nullopt.
std::optional<CListID> AttrText<CListID>::Read(cstr text)
{
    CListID list;
    return text.empty() || list.FromString(text) ? std::optional(list) : std::nullopt;
}

std::unique_ptr<CModeData> CModeData::Clone() const
{
    // CopyFrom casts the source to the class of the copy and throws std::bad_cast if it does not
    // fit, so MakeModeData must create the same class for m_mode.
    std::unique_ptr<CModeData> copy = MakeModeData(m_mode);
    copy->CopyFrom(this);
    return copy;
}

bool CModeData::HasSameSettings(const CModeData& other) const
{
    return AttributesOf(*this) == AttributesOf(other);
}

// Corrects an invalid font size. Size 0 and empty font names are valid: the pane then follows the user's default font.
void CModeData::Validate()
{
    const int size = m_font.GetOwnSize();
    if (size != 0 && (size < CFontMgr2::SIZES.front() || size > CFontMgr2::SIZES.back()))
        m_font.SetSize(CFontMgr2::GetScreenDefaultFontSize());
}

void CModeData::SetDefault()
{
    m_font = {};
}

// Runs on the new settings. The symbol is cleared first because SetSymbol ignores an empty one:
// without that, a pane that had no symbol would get the one from the defaults. The symbol is
// forced, so that one unknown to the stock manager survives too.
void CModeData::KeepIdentity(CModeData& before)
{
    SetInit(before.GetInit());
    m_useUserFont = before.m_useUserFont;
    m_useUserList = before.m_useUserList;
    m_useUserSymbol = before.m_useUserSymbol;
    m_syncTradeBar = before.m_syncTradeBar;
    ClearSymbol();
    if (CString symbol; before.GetSymbol(symbol))
        SetSymbol(symbol, TRUE);
    if (const CListID* list = before.GetListID())
        SetListID(*list);
}

void CModeData::Load(IAttrSet& set, int version)
{
    LoadAttr(&set, version);
    Validate();
    // Comes last, because the known names are found by saving the settings just read. With a true
    // "UseUserFont" and an attribute "Foo" in `set`, that save writes "UseUserFont", so only "Foo"
    // is kept.
    m_unknownXml = UnknownPartOf(set.GetXml(), AttributesOf(*this));
}

void CModeData::Save(IAttrSet& set, int version) const
{
    // Must come before SaveAttr, so that a current setting wins over an old attribute of the same
    // name.
    if (!m_unknownXml.empty())
        set.SetXml(m_unknownXml);
    SaveAttr(&set, version);
}

// Sets every member it handles, also when its attribute is missing, so no earlier value remains.
// The names must match those in SaveAttr: one that is only read here would count as unknown.
BOOL CModeData::LoadAttr(IAttrSet* set, int /*version*/)
{
    m_font.SetSize(set->Get<int>("FontSize").value_or(0));
    m_font.SetTextFace(set->GetText("TextFontFace").value_or(""));
    m_font.SetDigitFace(set->GetText("DigitFontFace").value_or(""));
    LoadTable(*set);
    m_useUserFont = set->Get<bool>("UseUserFont").value_or(false);
    m_useUserList = set->Get<bool>("UseUserList").value_or(false);
    m_useUserSymbol = set->Get<bool>("UseUserSymbol").value_or(false);
    return TRUE;
}

BOOL CModeData::SaveAttr(IAttrSet* set, int /*version*/) const
{
    SaveUnlessEmpty(*set, "FontSize", m_font.GetOwnSize());
    SaveUnlessEmpty(*set, "TextFontFace", m_font.GetTextFace());
    SaveUnlessEmpty(*set, "DigitFontFace", m_font.GetDigitFace());
    SaveTable(*set);
    SaveUnlessEmpty(*set, "UseUserFont", m_useUserFont);
    SaveUnlessEmpty(*set, "UseUserList", m_useUserList);
    SaveUnlessEmpty(*set, "UseUserSymbol", m_useUserSymbol);
    return TRUE;
}

// Splits "2330.TW|list;rest" into "2330.TW|list" and "rest". An empty part is skipped and leaves
// its settings as they are.
void CModeData::SetInitParam(cstr text, BOOL /*respectLock*/)
{
    if (const CString head = GetSubstringBefore(text, ";"); !head.empty())
        SetInitSymbolParam(head);
    if (const CString tail = GetSubstringAfter(text, ";"); !tail.empty())
        SetInitModeParam(tail);
}

int CModeData::GetFreqType() const
{
    return FREQ_DAY;
}

void CModeData::ResetUnpinned()
{
    if (!m_useUserFont)
        m_font = {};
}

void CSymbolModeData::Validate()
{
    CModeData::Validate();
    m_symbolID = Trimmed(m_symbolID);
    // Adds a list that has come with a page file, and so has a name and symbols, to the user's own lists.
    if (GetStockMgr() && m_listID.GetType() == ListType::User && !m_listID.GetName().empty())
        GetStockMgr()->AddSymbolList(m_listID);
}

void CSymbolModeData::SetInitParam(cstr text, BOOL respectLock)
{
    // For a locked pane "2330.TW|list;rest" becomes ";rest". The base then skips the empty head,
    // so the pane keeps its list as well as its symbol.
    const bool keepsSymbol = respectLock && IsSymbolLocked();
    CModeData::SetInitParam(keepsSymbol ? CString(";" + GetSubstringAfter(text, ";")) : text, respectLock);
}

// The symbol and the list are handled separately: a refused symbol does not stop the list. A list
// that cannot be read, or whose type the pane does not accept, leaves the present one.
void CSymbolModeData::SetInitSymbolParam(cstr head)
{
    SetSymbol(GetSubstringBefore(head, "|"), TRUE);
    const CString listText = GetSubstringAfter(head, "|");
    if (CListID list; !listText.empty() && list.FromString(listText) && AcceptsListType(list.GetType()))
        SetListID(list);
}

BOOL CSymbolModeData::GetSymbol(CString& id) const
{
    id = m_symbolID;
    return !id.empty();
}

BOOL CSymbolModeData::SetSymbol(cstr id, BOOL force, BOOL testOnly)
{
    int type = 0;
    // A known symbol is refused only for its type, and then `force` does not help. An unknown one
    // needs `force`. Without a stock manager every symbol counts as unknown.
    const bool isKnown = GetStockMgr() && GetStockMgr()->LookUpSymbolGetInt(Field::SymbolType, id, "", type);
    if (id.empty() || (isKnown ? type == UNSHOWABLE_SYMBOL_TYPE : !force))
        return FALSE;
    if (!testOnly)
        m_symbolID = id;
    return TRUE;
}

CListID* CSymbolModeData::GetListID(BOOL refresh)
{
    if (refresh && GetStockMgr())
        GetStockMgr()->GetValidListID(m_listID);
    // Points to the member itself, so changes made through it change the settings.
    return &m_listID;
}

void CSymbolModeData::ResetUnpinned()
{
    CModeData::ResetUnpinned();
    if (!m_useUserList)
        m_listID = {};
}
