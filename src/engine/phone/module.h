/*
 * Declares the function that registers the phone module's types.
 */
#pragma once

namespace Engine {

class ClassRegistry;

void DescribePhone(ClassRegistry& registry);

}  // namespace Engine
