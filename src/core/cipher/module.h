/*
 * Declares the function that adds Coder to a class registry.
 */
#pragma once

namespace Engine {
class ClassRegistry;
}

void DescribeCipher(Engine::ClassRegistry& registry);
