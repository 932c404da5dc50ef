/*
 * Declares the function that adds the canvas types to a class registry.
 */
#pragma once

namespace Engine {

class ClassRegistry;

void DescribeCanvas(ClassRegistry& registry);

}  // namespace Engine
