/*
 * Declares the one call that registers the services' classes, and the functions of the single
 * folders that it is made of.
 */
#pragma once

namespace Engine {
// A declaration is enough for references, so this header needs no engine header.
class ClassRegistry;
}

void DescribeServices(Engine::ClassRegistry& registry);

// Its folders.
void DescribeServiceReports(Engine::ClassRegistry& registry);
void DescribeServiceDevice(Engine::ClassRegistry& registry);
void DescribePurchases(Engine::ClassRegistry& registry);
void DescribeAds(Engine::ClassRegistry& registry);
void DescribeConsent(Engine::ClassRegistry& registry);
void DescribeSignIn(Engine::ClassRegistry& registry);
void DescribeSocial(Engine::ClassRegistry& registry);
