/*
 * Declares the functions that register the developer tools' classes: DescribeDevTools for the
 * whole, which calls the others, one for each part.
 */
#pragma once

#include "engine/values/TypeInfoFwd.h"

void DescribeDevTools(Engine::ClassRegistry& registry);

// The parts of it, each in its subfolder.
void DescribeOverlays(Engine::ClassRegistry& registry);
void DescribeStatistics(Engine::ClassRegistry& registry);
void DescribeGizmos(Engine::ClassRegistry& registry);
void DescribeGraphEditor(Engine::ClassRegistry& registry);
void DescribeTestPanels(Engine::ClassRegistry& registry);
void DescribeSceneTools(Engine::ClassRegistry& registry);
