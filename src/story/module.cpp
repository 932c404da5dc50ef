/*
 * Hands one class registry to each of the story's describing functions in turn.
 */
#include "story/module.h"

void DescribeStory(Engine::ClassRegistry& registry) {
  DescribeStoryGraphs(registry);
  DescribeStoryPlayer(registry);
  DescribeStoryScreens(registry);
  DescribeTutorial(registry);
  DescribeGuides(registry);
}
