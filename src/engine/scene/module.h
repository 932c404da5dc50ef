/*
 * Declares the call that adds the scene's classes to a registry.
 */
#pragma once

namespace Engine {

class ClassRegistry;

void DescribeScene(ClassRegistry& registry);

}  // namespace Engine
