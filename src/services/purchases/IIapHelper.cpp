/*
 * Fills a store helper's id lists from the product catalogue and makes a dollar price from the
 * catalogue's number.
 */
#include "services/purchases/IIapHelper.h"

#include "engine/values/Numbers.h"
#include "services/purchases/ProductCatalogue.h"

// The debug list copies the release list, which is declared before it and so is already filled.
IIapHelper::IIapHelper()
    : m_release_product_id_list(Services::ProductCatalogue::ProductIds()),
      m_debug_product_id_list(m_release_product_id_list) {}

std::string IIapHelper::GetProductPriceByIdForTest(const std::string& productId) const {
  return "$" + Engine::ToText(Services::ProductCatalogue::GetPriceByProductId(productId));
}
