/*
 * Computes product ids, gem amounts and fallback prices from fixed tables and from the number at
 * the start of an id. A pack's id is its number followed by "gems14", and a subscription's id is
 * recognised by the letter d. Gem conversions look in kGemTable first and otherwise use a factor
 * of ten. Nothing is kept between calls, but the ids of subscriptions depend on the build and the
 * chosen back end.
 */
#include "services/purchases/ProductCatalogue.h"

#include <algorithm>

#include "base/runtime/Debuger.h"
#include "core/account/UrlReplaceModel.h"
#include "core/settings/Const.h"
#include "engine/values/Error.h"
#include "engine/values/Numbers.h"
#include "services/purchases/Track.h"

namespace Services {
namespace {

constexpr int32_t kGemPacks[] = {100,  200,  300,  500,  700,  800,  1000, 1300, 1500, 2000, 2500, 3000, 3500,
                                 4000, 4500, 5000, 5500, 6000, 6500, 7000, 7500, 8000, 8500, 9000, 9500, 10000};
constexpr const char* kRegistrationReward = "registration1";

struct GemRow {
  int32_t productGems, gems;
};
// Of the packs in kGemPacks just 100 and 300 have a row here. The others are converted by the
// factor of ten, so 500 gives 5000.
constexpr GemRow kGemTable[] = {{10, 200},   {20, 400},   {30, 600},   {50, 1050},  {100, 2200},  {130, 2950},
                                {170, 3400}, {240, 4600}, {300, 7000}, {400, 9500}, {665, 12000}, {1600, 25000}};

std::string IdOfPack(int32_t productGems) {
  return std::to_string(productGems) + "gems14";
}

std::string UnusedGemLine(int32_t number) {
  return "Gem id : " + std::to_string(number) + " not use now!";
}

}  // namespace

std::vector<std::string> ProductCatalogue::ProductIds() {
  std::vector<std::string> ids;
  for (const int32_t pack : kGemPacks) ids.push_back(IdOfPack(pack));
  ids.push_back(kRegistrationReward);
  return ids;
}

bool ProductCatalogue::IsPreregisterProduct(std::string_view productId) {
  return productId == Const::IAP_SPECIAL_PRODUCT_ID;
}

// The 7 days are shifted by ten thousands and other numbers by thousands: in "test" 7 becomes
// 20007 and 30 becomes 2030. With any other back end the prefix is 0 and the number stays.
int32_t ProductCatalogue::GetEnvProductIdDays(int32_t days) {
  if (Const::IS_RELEASE) return days == 7 ? 40007 : days;
  using enum BACKSTAGE_SELECT_TYPE;
  const BACKSTAGE_SELECT_TYPE backEnd = UrlReplaceModel::BACKSTAGE_SELECT;
  const int32_t prefix = backEnd == dev ? 1 : backEnd == test ? 2 : backEnd == num ? 3 : 0;
  return days + prefix * (days == 7 ? 10000 : 1000);
}

// Must be applied once to an id: in "dev" "30days" becomes "1030days", and a second pass would
// make "2030days" of it. An id without a d comes back unchanged.
std::string ProductCatalogue::GetEnvProductId(const std::string& productId) {
  if (!IsSubScriptProduct(productId)) return productId;
  const std::optional<int32_t> days = Engine::ReadInt32(productId.substr(0, productId.find('d')));
  if (!days) throw Engine::FormatError("The product id \"" + productId + "\" has a \"d\" but no number of days.");
  return std::to_string(GetEnvProductIdDays(*days)) + "days";
}

int32_t ProductCatalogue::GetGemByProductId(std::string_view productId) {
  const size_t end = productId.find('g');
  // An id without a g, or with no number before it, counts as 0 and gives 0 gems. "registration1"
  // is such a case, as "re" is no number.
  return ProductGemToRealGems(end == productId.npos ? 0 : Engine::ReadInt32(productId.substr(0, end)).value_or(0));
}

int32_t ProductCatalogue::ProductGemToRealGems(int32_t productGems) {
  const auto* row = std::ranges::find(kGemTable, productGems, &GemRow::productGems);
  if (row != std::end(kGemTable)) return row->gems;
  Track(kToConsole, UnusedGemLine(productGems * 10));
  return productGems * 10;
}

std::string ProductCatalogue::RealGemToProductGems(int32_t gems) {
  const auto* row = std::ranges::find(kGemTable, gems, &GemRow::gems);
  if (row != std::end(kGemTable)) return std::to_string(row->productGems);
  Debuger::Log(UnusedGemLine(gems / 10));
  // The division drops the remainder, so 5000 and 5005 both give "500".
  return std::to_string(gems / 10);
}

float ProductCatalogue::GetPriceByProductId(const std::string& productId) {
  if (productId == kRegistrationReward) return 7.77f;
  const int32_t* pack = std::ranges::find(kGemPacks, productId, IdOfPack);
  // A pack costs a cent less than its number in hundredths: 1000 gives 9.99. An id that is not
  // known is logged and gets 0.99.
  if (pack != std::end(kGemPacks)) return static_cast<float>((*pack - 1) / 100.0);
  Track(kToOperationLog, "[IAP_TRACK]GetPriceByProductId error product id, :" + productId);
  return 0.99f;
}

}  // namespace Services
