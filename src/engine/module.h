#pragma once

namespace Engine {

class ClassRegistry;

// All classes of the platform.
void DescribeEngine(ClassRegistry& registry);

}  // namespace Engine
