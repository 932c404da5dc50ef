#include "base/containers/Stream.h"
#include "cardbattle/sim/battle/LogicBattleManager.h"
#include "cardbattle/sim/core/RandomGenerator.h"
#include "cardbattle/sim/data/BattleConfig.h"
#include "cardbattle/sim/data/BattleConst.h"
#include "cardbattle/sim/data/SkillShow.h"
#include "core/account/UrlReplaceModel.h"
#include "core/bus/Manager.h"
#include "core/cipher/Coder.h"
#include "core/cipher/CryptCompress.h"
#include "core/cipher/Digests.h"
#include "core/device/DevicePaths.h"
#include "core/device/DeviceTexts.h"
#include "core/device/Program.h"
#include "core/files/GuardedFiles.h"
#include "core/files/PackageFiles.h"
#include "core/lua/LuaManager.h"
#include "core/lua/LuaResourceLoader.h"
#include "core/settings/Const.h"
#include "core/text/Patterns.h"
#include "engine/device/Clipboard.h"
#include "engine/device/Clock.h"
#include "engine/device/ContentMistakes.h"
#include "engine/scene/Node.h"
#include "engine/script/ScriptState.h"
#include "engine/values/Characters.h"
#include "engine/values/Error.h"
#include "engine/values/Format.h"
#include "engine/values/Numbers.h"
#include "engine/values/Text.h"
#include "engine/values/TypeInfo.h"
#include "scripting/Choose.h"
#include "scripting/MVUtil.h"

using Engine::ScriptState;

namespace {

template <BACKSTAGE_SELECT_TYPE BackEnd>
bool IsBackEnd() {
  return UrlReplaceModel::BACKSTAGE_SELECT == BackEnd;
}

std::string GetClientBattleVersionCode() {
  const std::string versions[] = {
      Engine::ToText(RPGBattleSkillShowModel::GetBuffEffectVersion()),
      Engine::ToText(LogicBattleManager::Version),
      Engine::ToText(RPGBattleConfig::GetConfig().version),
      Engine::ToText(RPGBattleSkillShowModel::GetSkillAnimationTimeVersion()),
      Engine::ToText(RPGBattleSkillShowModel::GetSkillShowVersion()),
      Engine::ToText(RPGBattleConst::NumericalBattleVersion()),
  };
  return Engine::Join(versions, "-");
}

// Differs between players, and between two actions of one whose sums of `sequence` and `offset` differ.
std::string GetClientActionId(int64_t userId, int64_t sequence, int64_t offset) {
  return Engine::ToText((userId << 32) + 4'000'000'000 + sequence + offset);
}

Coder::Output GetStaticFile(std::string_view name) {
  const auto packed = PackageFiles::Current().LoadBytes("static_files", name);
  if (!packed) {
    Engine::ReportMistake(
        Engine::Format("GetStaticFile: the package \"static_files\" has no \"{0}\" on this device", name));
    return std::nullopt;
  }
  Coder::Output bytes = Coder::GzipRead(Coder::SetBytes(*packed));
  if (!bytes) {
    Engine::ReportMistake(Engine::Format(
        "GetStaticFile: \"{0}\" is not gzipped and enciphered; its source needs \"---.coded\" behind its name", name));
  }
  return bytes;
}

// A missing string gives a missing one, which scripts see as nil.
template <std::string (*Cipher)(std::string_view)>
std::optional<std::string> Change(const std::optional<std::string>& text) {
  std::string changed = text ? Cipher(*text) : "";
  return changed.empty() ? std::nullopt : std::optional(std::move(changed));
}

void DoFile(std::string name) {
  ScriptState* scripts = LuaManager::GameLua();
  if (!scripts) throw Engine::NullReference("No scripts are running.");
  const std::string module = name;
  const auto source = LuaResourceLoader::Instance().ReadFile(name);
  if (!source) throw Engine::ArgumentError("There is no module " + module);
  scripts->Load(Engine::WithoutByteOrderMark(Engine::TextOf(*source)), name)();
}

template <void (ScriptState::*Set)(int32_t)>
void SetForScripts(int32_t percent) {
  if (ScriptState* scripts = LuaManager::GameLua()) (scripts->*Set)(percent);
}

}  // namespace

void MVUtil::DescribeProgram(Engine::TypeInfo<MVUtil>& type) {
  using BackEnd = BACKSTAGE_SELECT_TYPE;
  // The program's version as text, such as "1.0".
  type.Method<[] { return Engine::FormatNumber(Const::CLIENT_VERSION, "0.0"); }>("GetVersion")
      // The game talks to the servers of the developers.
      .Method<&IsBackEnd<BackEnd::dev>>("IsDevEnv")
      // The game talks to the servers of the testers.
      .Method<&IsBackEnd<BackEnd::test>>("IsTestEnv")
      // The game talks to the servers of the designers.
      .Method<&IsBackEnd<BackEnd::num>>("IsOpEnv")
      .Method<&UrlReplaceModel::GetEnvName>("GetEnvName")
      // Always false: scripts replace no functions of the program.
      .Method<[] { return false; }>("IsLuaInjectionEnable")
      // The versions of all that decides a card battle, as one text. Two devices with the same text get the same
      // result.
      .Method<&GetClientBattleVersionCode>("GetClientBattleVersionCode")
      // The number of a player's action, as text. It is made of `userId` and the sum of `sequence` and `offset`, so no
      // other action has it as long as each action of the player has another sum, from 0 to 4294967295.
      .Method<&GetClientActionId>("GetClientActionId");

  // The bytes of a file of the package "static_files", unpacked; nil, with an error in the log, when it isn't there.
  type.Method<&GetStaticFile>("GetStaticFile")
      // What was noted when the program was built.
      .Method<[] { return GuardedFiles::LoadDecryptString(GetStreamingAssetsPath() + "config/build_param_info.txt"); }>(
          "GetBuildParamInfoStr")
      // Runs a module of the scripts anew, also one that has run before. A missing one is an error.
      .Method<&DoFile>("DoFile");

  // The MD5 digest of the bytes, in hexadecimal digits.
  type.Method<[](const Engine::Bytes& bytes) { return GetMd5(bytes); }>("GetMd5")
      .Method<&GetFileMd5>("GetFileMd5")
      .Method<&GetStreamMd5>("GetStreamMd5")
      // The text without white space at its end, enciphered as the game stores secrets; nil when nothing is left.
      .Method<&Change<&CryptCompress::EncryptString>>("EncryptString")
      // What EncryptString has made, readable again. Throws an error for any other text; nil for nil and the empty one.
      .Method<&Change<&CryptCompress::DecryptString>>("DecryptString")
      .Method<&RegexIsMatch>("RegexIsMatch")
      // The text without the characters outside the basic plane, as most emoji are.
      .Method<&Engine::WithoutPairs>("FilterEmoji")
      .Method<&StringToUri>("StringToUri")
      // Draws an index from 0, where each index is as likely as its weight says. With a generator the draw can be
      // repeated.
      .Method<&Scripting::Choose>("Choose")
      .Defaults(nullptr);

  // Seconds since the game was started, which also run while it is minimised.
  type.Method<&Engine::Clock::RealTime>("GetRealtimeSinceStartup")
      // Seconds since the last frame, at the game's speed.
      .Method<&Engine::Clock::Delta>("GetRealDeltaTime")
      // The game's speed; 1 is normal and 0 stands still.
      .Method<&Engine::Clock::TimeScale>("GetTimeScale")
      .Method<&ReleaseMemory>("ReleaseMemory")
      // Has no effect: there is no physics simulation.
      .Method<[](bool) {}>("SetAutoSimulation")
      // When the scripts' memory is cleaned up again, in percent of what the last clean-up left: 200 lets it double.
      .Method<&SetForScripts<&ScriptState::SetCollectorPause>>("SetLuaGCPause")
      // How fast the clean-up of the scripts' memory works, compared with how fast they take memory; 100 is usual.
      .Method<&SetForScripts<&ScriptState::SetCollectorStep>>("SetLuaGCStepMul")
      .Method<&Manager::GetManagerObj>("GetManagerObj")
      .Method<&Quit>("Quit")
      // Puts a text into the clipboard.
      .Method<&Engine::Clipboard::SetText>("SetClipBoard")
      // Puts a text into the clipboard.
      .Method<&Engine::Clipboard::SetText>("CopyStr")
      // The text in the clipboard, or "".
      .Method<&Engine::Clipboard::Text>("GetClipBoard");
}
