#pragma once

#include <memory>

#include "engine/values/TypeInfoFwd.h"

namespace Engine {
class ScriptState;
}

// What the worlds need of the folders that this test program links. The build makes the definitions for each program
// from LinkedFolders.cpp.in. All but the first do nothing in a program that ends before core/.
namespace LinkedFolders {

void Describe(Engine::ClassRegistry& registry);
void LoadSecrets();
std::shared_ptr<Engine::ScriptState> HostedScripts();  // those of the living LuaManager, or null

}  // namespace LinkedFolders
