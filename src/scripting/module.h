/*
 * Declares the scripting registration; a forward declaration of ClassRegistry is enough for it.
 */
#pragma once

namespace Engine {
class ClassRegistry;
}

void DescribeScripting(Engine::ClassRegistry& registry);
