#pragma once

namespace Engine {
class ClassRegistry;
}

void DescribeData(Engine::ClassRegistry& registry);

// The descriptions of the subfolders.
void DescribeServerTables(Engine::ClassRegistry& registry);
void DescribeTables(Engine::ClassRegistry& registry);
