/*
 * Declares the function that adds the physics types to a registry.
 */
#pragma once

namespace Engine {

class ClassRegistry;

void DescribePhysics(ClassRegistry& registry);

}  // namespace Engine
