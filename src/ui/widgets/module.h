#pragma once

namespace Engine {
class ClassRegistry;
}

void DescribeWidgets(Engine::ClassRegistry& registry);

// Its folders.
void DescribeWidgetBars(Engine::ClassRegistry& registry);
void DescribeWidgetPool(Engine::ClassRegistry& registry);
void DescribeWidgetLayout(Engine::ClassRegistry& registry);
