/*
 * Declares the one call that registers the device classes.
 */
#pragma once

namespace Engine {

class ClassRegistry;

void DescribeDevice(ClassRegistry& registry);

}  // namespace Engine
