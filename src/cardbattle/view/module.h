/*
 * Declares the entry points that describe the battle view's classes.
 */
#pragma once

namespace Engine {
class ClassRegistry;
}

void DescribeCardBattleView(Engine::ClassRegistry& registry);

// Its folders.
void DescribeCardBattleEffects(Engine::ClassRegistry& registry);
