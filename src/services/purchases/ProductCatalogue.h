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

  static bool IsSubScriptProduct(std::string_view productId) { return productId.find('d') != productId.npos; }
  static bool IsPreregisterProduct(std::string_view productId);

  // Each back end has subscriptions of its own: 30 days are 1030 in "dev".
  static int32_t GetEnvProductIdDays(int32_t days);
  // Throws FormatError for a subscription's id that does not begin with a number.
  static std::string GetEnvProductId(const std::string& productId);

  static int32_t GetGemByProductId(std::string_view productId);
  static int32_t ProductGemToRealGems(int32_t productGems);
  static std::string RealGemToProductGems(int32_t gems);
  // For tests and for display while the store is silent. Purchases have the store's own prices.
  static float GetPriceByProductId(const std::string& productId);
};

}  // namespace Services
