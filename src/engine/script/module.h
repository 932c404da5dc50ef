/*
 * Declares the registration of script types, with the registry only forward-declared.
 */
#pragma once

namespace Engine {

class ClassRegistry;

void DescribeScript(ClassRegistry& registry);

}  // namespace Engine
