/*
 * Compares in whole price units; the lower neighbour is found from the upper one, and `<=` settles
 * ties.
 */
#include "modules/trade/logic/PriceGrid.h"

#include "modules/records/StockAttr.h"

double NearestOnGrid(const CStockAttr& symbol, double price)
{
    const int wanted = symbol.PriceFromDouble(price);
    const int above = symbol.FindUpperPrice(wanted), below = symbol.FindLowerPrice(above);
    return symbol.PriceToDouble(wanted - below <= above - wanted ? below : above);
}
