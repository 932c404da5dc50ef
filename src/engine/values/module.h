/*
 * Declares the function that enters the value types into a class registry.
 */
#pragma once

namespace Engine {

class ClassRegistry;

void DescribeValues(ClassRegistry& registry);

}  // namespace Engine
