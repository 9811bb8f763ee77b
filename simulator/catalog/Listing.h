#pragma once

#include "simulator/catalog/Exchanges.h"

constexpr const char* MARKET_INDEX_ID = "TSE.TW";
constexpr const char* OTC_INDEX_ID = "OTC.TW";
constexpr const char* DETAIL_INDEX_ID = "TSEADV.TW";
constexpr const char* EMERGING_INDEX_ID = "XVEI.TE";
constexpr const char* BLOCK_TABLES_ID = "BLOCK.TF";
constexpr const char* NEAR_FUTURES_ID = "FITXN*1.TF";
constexpr const char* WHOLE_DAY_FUTURES_ID = "FITXA*1.TF";
constexpr const char* NEXT_FUTURES_ID = "FITXN*2.TF";
constexpr const char* NEAR_MINI_FUTURES_ID = "FIMTX00.TF";
constexpr const char* OPTION_PRODUCT_ID = "TXO.TF";
constexpr const char* MINI_OPTION_PRODUCT_ID = "MXO.TF";

constexpr double INTEREST_RATE = 0.016;
constexpr double INDEX_VOLATILITY = 0.18;
constexpr double WARRANT_VOLATILITY = 0.36;

// Pricing: the source of a symbol's price.
enum class Pricing {
    None,      // a symbol without quotes
    Wander,    // follows the market and its sector, and a random walk of its own
    Members,   // an index: the sum of its members, weighted by market value
    Tracker,   // moves in step with the market index
    Follower,  // moves in step with the symbol `sourceId`
    Futures,   // futures on `sourceId`, or on the market index if that is empty
    Spread,
    Option,
    Warrant,
    Carrier,  // has no price, only tables, such as the symbol for block trades
    Mirror,   // shows the quotes of the symbol `sourceId`
};

// Profile: how the market makes a symbol's prices and volumes.
struct Profile {
    static constexpr int NO_SECTOR = -1;

    Pricing pricing = Pricing::None;
    double startPrice = 0;  // the close before the first day, scaled
    double beta = 0;
    double dailyMove = 0;  // daily move of the symbol's own random walk, as a fraction
    double activity = 0;   // how often the symbol trades, compared with all others
    double shares = 0;     // shares that were issued; for a warrant: shares that one unit gives
    int sector = NO_SECTOR;
    int farExpiry = 0;  // last trading day of a spread's later contract
    bool isMadeUp = false;
    CString sourceId;       // ID of the symbol whose price this one follows or shows
    CString sectorIndexId;  // ID of the sector index to which a Hong Kong stock belongs
    // IDs of the members of an index, the legs of a spread, the rates of bill trades, or the symbols of a text page
    std::vector<CString> memberIds;
};

struct Listing {
    BaseAttr attr;
    Profile profile;
};

// Makes a listing with the fields that every symbol has. `price` is in dollars or points.
Listing MakeListing(const CString& code, int exchange, const CString& name, int type, PriceGrid grid, double price);

bool IsIndex(const BaseAttr& attr);
bool IsHongKongStock(const BaseAttr& attr);

// Returns the ID of the symbol's underlying: for a warrant or a stock's futures that stock, for all others the market
// index.
CString UnderlyingIdOf(const BaseAttr& attr);

// Sets earnings, dividends and the like, so that they fit the price in dollars.
void SetCompanyFigures(Listing& stock, double price);
// sets the figures that change with the price
void SetPriceFigures(BaseAttr& attr, const Profile& profile, double price);

// Returns how many members an index has. If its members are not listed here, the number is made up.
int MemberCountOf(const Profile& profile);

// 10 to the power of the symbol's decimals.
double PriceScale(const BaseAttr& attr);

// Writes a price with the symbol's decimals.
CString PriceText(const BaseAttr& attr, int price);

// The symbols that never expire, and `madeUpCount` made-up ones for tests under load. Each comes after the symbols on
// which its price depends.
std::vector<Listing> ListLastingSymbols(int date, int madeUpCount);

// The futures and options of a day on which the index starts from `indexLevel`. The list also has symbols such as "near
// month", which show the quotes of one of these contracts.
std::vector<Listing> ListContracts(int date, double indexLevel);

// The contracts on the index and the futures on single stocks.
std::vector<Listing> ListAllContracts(int date, double indexLevel);

// Reads the expiry from the month code at the end of the trade code. The same code comes back every ten years, so
// `listedOn` decides. 0: no expiry.
int ExpiryOfContract(std::string_view tradeCode, int listedOn);

Listing MadeUpOption(int number, int date, double indexLevel);
