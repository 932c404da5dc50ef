#pragma once

#include <string>
#include <string_view>

namespace Engine {

// "MavoGame::CameraMgr" is "MavoGame.CameraMgr" in scripts, templates and texts.
std::string ScriptName(std::string_view cppName);
// What follows the last dot.
std::string_view ShortName(std::string_view fullName);

}  // namespace Engine
