/*
 * Declares the functions that add the net types to a registry; DescribeNet calls the others.
 */
#pragma once

namespace Engine {
// Declared only by name, which is enough for references.
class ClassRegistry;
}

void DescribeNet(Engine::ClassRegistry& registry);

// The descriptions of the subfolders.
void DescribeProtocol(Engine::ClassRegistry& registry);
void DescribeTransport(Engine::ClassRegistry& registry);
void DescribeDriver(Engine::ClassRegistry& registry);
void DescribeHttp(Engine::ClassRegistry& registry);
void DescribeSelection(Engine::ClassRegistry& registry);
void DescribeLegacy(Engine::ClassRegistry& registry);
