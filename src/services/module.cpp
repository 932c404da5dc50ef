/*
 * Registers the classes of all service folders by calling each folder's function in turn.
 */
#include "services/module.h"

void DescribeServices(Engine::ClassRegistry& registry) {
  DescribeServiceReports(registry);
  DescribeServiceDevice(registry);
  DescribePurchases(registry);
  DescribeAds(registry);
  DescribeConsent(registry);
  DescribeSignIn(registry);
  DescribeSocial(registry);
}
