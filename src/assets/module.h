/*
 * Declares the entry point that registers the asset classes, and the function for each folder that
 * it calls in turn.
 */
#pragma once

#include "engine/values/TypeInfoFwd.h"

void DescribeAssets(Engine::ClassRegistry& registry);

// Its folders.
void DescribeAssetFiles(Engine::ClassRegistry& registry);
void DescribeAssetUpdate(Engine::ClassRegistry& registry);
void DescribeAssetPools(Engine::ClassRegistry& registry);
void DescribeAssetResources(Engine::ClassRegistry& registry);
// Defined in legacy/module.cpp.
void DescribeOlderLoaders(Engine::ClassRegistry& registry);
void DescribeAssetBundles(Engine::ClassRegistry& registry);
void DescribeAudio(Engine::ClassRegistry& registry);
