/*
 * Adds the asset, bundle and loading classes to a registry.
 */
#pragma once

namespace Engine {

class ClassRegistry;

void DescribeContent(ClassRegistry& registry);

}  // namespace Engine
