/*
 * Declares a function that works on a class registry, which is known here by reference alone.
 */
#pragma once

namespace Engine {

class ClassRegistry;

void DescribeGraphs(ClassRegistry& registry);

}  // namespace Engine
