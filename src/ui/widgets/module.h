#pragma once

namespace Engine {
class ClassRegistry;
}

void DescribeWidgets(Engine::ClassRegistry& registry);

// Its folders.
void DescribeWidgetLayout(Engine::ClassRegistry& registry);
