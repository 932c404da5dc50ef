#pragma once

#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

namespace Services {

// What the game knows of its products without the store: their ids, and what an id says. "300gems14" is a pack of 300
// product gems, which the server credits as 7000; "30days" is a subscription. A part of IapManager.
class ProductCatalogue {
 public:
  static std::vector<std::string> ProductIds();

  // Whether the product is a subscription, such as "30days".
  static bool IsSubScriptProduct(std::string_view productId) { return productId.find('d') != productId.npos; }
  // Whether the product is the gift for players who registered before the game came out.
  static bool IsPreregisterProduct(std::string_view productId);

  // The back ends "dev", "test" and "num" have subscriptions of their own: 30 days are 1030 in "dev". A build for
  // players turns only 7 days into another number, 40007.
  static int32_t GetEnvProductIdDays(int32_t days);
  // Throws FormatError for a subscription's id that does not begin with a number.
  static std::string GetEnvProductId(const std::string& productId);

  // How many gems the player gets for a product: 7000 for "300gems14".
  static int32_t GetGemByProductId(std::string_view productId);
  // How many gems the player gets for the pack whose id begins with this number: 7000 for 300, as in "300gems14".
  static int32_t ProductGemToRealGems(int32_t productGems);
  // The number with which the id of the pack begins that gives the player so many gems: "300" for 7000.
  static std::string RealGemToProductGems(int32_t gems);
  // For tests and for display while the store is silent. Purchases have the store's own prices.
  static float GetPriceByProductId(const std::string& productId);
};

}  // namespace Services
