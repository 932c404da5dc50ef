#pragma once

#include "engine/values/TypeInfoFwd.h"

void DescribeStory(Engine::ClassRegistry& registry);

// The parts of it, each in its subfolder.
void DescribeStoryGraphs(Engine::ClassRegistry& registry);
void DescribeStoryPlayer(Engine::ClassRegistry& registry);
void DescribeStoryScreens(Engine::ClassRegistry& registry);
void DescribeTutorial(Engine::ClassRegistry& registry);
void DescribeGuides(Engine::ClassRegistry& registry);
