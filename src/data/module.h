#pragma once

namespace Engine {
class ClassRegistry;
}

void DescribeData(Engine::ClassRegistry& registry);

// Its folders.
void DescribeServerTables(Engine::ClassRegistry& registry);
void DescribeTables(Engine::ClassRegistry& registry);
