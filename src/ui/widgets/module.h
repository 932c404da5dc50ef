/*
 * Declares the entry point that registers the widget classes, and the functions, one per folder,
 * that it calls. ClassRegistry is only declared, which is enough for parameters taken by
 * reference; a source file that calls its methods needs the full definition.
 */
#pragma once

namespace Engine {
class ClassRegistry;
}

void DescribeWidgets(Engine::ClassRegistry& registry);

// Its folders.
void DescribeWidgetTexts(Engine::ClassRegistry& registry);
void DescribeWidgetHud(Engine::ClassRegistry& registry);
void DescribeWidgetPictures(Engine::ClassRegistry& registry);
void DescribeOlderWindows(Engine::ClassRegistry& registry);
void DescribeWidgetEffects(Engine::ClassRegistry& registry);
void DescribeWidgetBars(Engine::ClassRegistry& registry);
void DescribeWidgetPool(Engine::ClassRegistry& registry);
void DescribeWidgetLayout(Engine::ClassRegistry& registry);
void DescribeWidgetWindows(Engine::ClassRegistry& registry);
void DescribeWidgetPointer(Engine::ClassRegistry& registry);
void DescribeWidgetScroll(Engine::ClassRegistry& registry);
void DescribeWidgetList(Engine::ClassRegistry& registry);
void DescribeWidgetGroups(Engine::ClassRegistry& registry);
void DescribeWidgetStatus(Engine::ClassRegistry& registry);
