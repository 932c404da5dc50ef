/*
 * Declares the call that registers the base types in a registry.
 */
#pragma once

namespace Engine {
class ClassRegistry;
}

void DescribeBase(Engine::ClassRegistry& registry);
