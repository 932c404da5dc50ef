/*
 * Declares DescribeJson; the forward declaration suffices for a reference parameter.
 */
#pragma once

namespace Engine {
class ClassRegistry;
}

void DescribeJson(Engine::ClassRegistry& registry);
