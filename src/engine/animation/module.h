/*
 * Declares the one function that enters the animation classes in a registry.
 */
#pragma once

namespace Engine {

class ClassRegistry;

void DescribeAnimation(ClassRegistry& registry);

}  // namespace Engine
