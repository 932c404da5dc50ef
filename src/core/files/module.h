/*
 * Declares the function that registers the file class for scripts.
 */
#pragma once

namespace Engine {
class ClassRegistry;
}

void DescribeFiles(Engine::ClassRegistry& registry);
