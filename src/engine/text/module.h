/*
 * Declares the function that enters the text types into a registry.
 */
#pragma once

namespace Engine {

class ClassRegistry;

void DescribeText(ClassRegistry& registry);

}  // namespace Engine
