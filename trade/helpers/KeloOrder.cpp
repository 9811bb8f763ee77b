#include "trade/helpers/KeloOrder.h"

#include "modules/trade/logic/OrderUtil.h"

COrder OrderOf(const KeloOrderParam& given)
{
    COrder order{.dealType = given.dealType,
                 .tradeType = given.tradeType,
                 .bs = given.side,
                 .priceType = given.priceType,
                 .cond = given.condition,
                 .price = given.price,
                 .prodId = given.product,
                 .prodName = given.productName,
                 .serviceId = given.serviceId,
                 .accountId = given.accountId,
                 .sourceCode = OrderSource::OtherModule};
    // Limits the quantity to 100,000 units. That is more than any market accepts, so the checks refuse such an order,
    // and the multiplication can't overflow.
    order.vol = std::clamp(given.units, 0, 100'000) * order.GetVolUnit();
    if (COrderUtil::AccountKindOf(order.dealType) == AccountKind::Futures)
        order.offset = given.offset;
    else
        order.orderType = given.orderType;
    if (order.HasTwoLegs()) {
        order.prodId2 = given.secondProduct;
        order.bs2 = given.secondSide;
        order.offset2 = given.secondOffset;
    }
    return order;
}

KeloOrderParam ParamOf(const COrder& order)
{
    return {.dealType = order.dealType,
            .tradeType = order.tradeType,
            .side = order.bs,
            .secondSide = order.bs2,
            .offset = order.offset,
            .secondOffset = order.offset2,
            .orderType = order.orderType,
            .priceType = order.priceType,
            .condition = order.cond,
            .serviceId = order.serviceId,
            .accountId = order.accountId,
            .product = order.prodId,
            .productName = order.prodName,
            .secondProduct = order.prodId2,
            .units = order.vol / order.GetVolUnit(),
            .price = order.price,
            .oid = order.oid};
}
