/*
 * Declares one entry point that describes the world map to a class registry, and the functions it
 * calls for each folder. A new folder needs its function declared here and called in
 * DescribeWorldMap.
 */
#pragma once

namespace Engine {
class ClassRegistry;
}

void DescribeWorldMap(Engine::ClassRegistry& registry);

// Its folders.
void DescribeWorldFog(Engine::ClassRegistry& registry);
void DescribeWorldMasks(Engine::ClassRegistry& registry);
void DescribeWorldBorders(Engine::ClassRegistry& registry);
void DescribeWorldMarches(Engine::ClassRegistry& registry);
void DescribeWorldLooks(Engine::ClassRegistry& registry);
void DescribeWorldEffects(Engine::ClassRegistry& registry);
void DescribeWorldMath(Engine::ClassRegistry& registry);
void DescribeWorldPasses(Engine::ClassRegistry& registry);
void DescribeWorldMapHelpers(Engine::ClassRegistry& registry);
void DescribeWorldView(Engine::ClassRegistry& registry);
