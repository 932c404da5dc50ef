/*
 * Declares the function that registers the pointer types for scripts.
 */
#pragma once

namespace Engine {

class ClassRegistry;

void DescribePointer(ClassRegistry& registry);

}  // namespace Engine
