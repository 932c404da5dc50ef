/*
 * Declares DescribeCore and the functions it calls in turn. A further one must be declared here
 * and also called in core/module.cpp, or its classes won't reach the registry.
 */
#pragma once

namespace Engine {
class ClassRegistry;
}

void DescribeCore(Engine::ClassRegistry& registry);

// The descriptions of the subfolders.
void DescribeAccount(Engine::ClassRegistry& registry);
void DescribeBus(Engine::ClassRegistry& registry);
void DescribeCipher(Engine::ClassRegistry& registry);
void DescribeClocks(Engine::ClassRegistry& registry);
void DescribeDevices(Engine::ClassRegistry& registry);
void DescribeFiles(Engine::ClassRegistry& registry);
void DescribeJson(Engine::ClassRegistry& registry);
void DescribeLua(Engine::ClassRegistry& registry);
void DescribeSettings(Engine::ClassRegistry& registry);
