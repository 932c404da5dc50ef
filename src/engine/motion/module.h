/*
 * Declares the function that enters the motion types in a registry.
 */
#pragma once

namespace Engine {

class ClassRegistry;

void DescribeMotion(ClassRegistry& registry);

}  // namespace Engine
