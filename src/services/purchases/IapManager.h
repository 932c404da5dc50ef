#pragma once

#include "services/purchases/ProductCatalogue.h"
#include "services/purchases/PurchaseFlow.h"
#include "services/purchases/PurchaseRecords.h"
#include "services/purchases/ServerRecharge.h"

// Sells the game's products: one name over four static classes. The store takes the money, the game server credits the
// purchase, and whatever happens to the process, the disk or the connection, the player gets it exactly once:
//
// 1. The store is asked to sell only when the details of the purchase are on disk.
// 2. Details leave a file only after the server has settled their token, after another file has them, or after 30 days
//    without a payment. Of those that the store has refused, the last 20 stay.
// 3. The store is told to confirm only a token that the server has settled.
// 4. A paid token that is not confirmed is sent again with its details, in this run or the next, until it is settled.
class IapManager : public Services::PurchaseFlow,
                   public Services::PurchaseRecords,
                   public Services::ServerRecharge,
                   public Services::ProductCatalogue {
 public:
  static void Describe(Engine::TypeInfo<IapManager>& type);
};
