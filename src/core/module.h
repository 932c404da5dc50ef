#pragma once

namespace Engine {
class ClassRegistry;
}

void DescribeCore(Engine::ClassRegistry& registry);
