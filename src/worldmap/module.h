#pragma once

namespace Engine {
class ClassRegistry;
}

void DescribeWorldMap(Engine::ClassRegistry& registry);

// Its folders.
void DescribeWorldMarches(Engine::ClassRegistry& registry);
void DescribeWorldLooks(Engine::ClassRegistry& registry);
void DescribeWorldEffects(Engine::ClassRegistry& registry);
