/*
 * Declares the call that enters the kit's types in a registry.
 */
#pragma once

namespace Engine {

class ClassRegistry;

void DescribeKit(ClassRegistry& registry);

}  // namespace Engine
