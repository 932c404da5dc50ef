/*
 * Declares the function that registers the classes of the render module.
 */
#pragma once

namespace Engine {

class ClassRegistry;

void DescribeRender(ClassRegistry& registry);

}  // namespace Engine
