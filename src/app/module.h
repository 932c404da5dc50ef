/*
 * Declares the function that adds the application's class to a registry.
 */
#pragma once

namespace Engine {
class ClassRegistry;
}

void DescribeApp(Engine::ClassRegistry& registry);
