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
#include "engine/device/Log.h"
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

// Different for each action of each player.
std::string GetClientActionId(int64_t userId, int64_t sequence, int64_t offset) {
  return Engine::ToText((userId << 32) + 4'000'000'000 + sequence + offset);
}

Coder::Output GetStaticFile(std::string_view name) {
  const auto packed = PackageFiles::Current().LoadBytes("static_files", name);
  if (!packed) {
    Engine::Log::Error(
        Engine::Format("GetStaticFile: the package \"static_files\" has no \"{0}\" on this device", name));
    return std::nullopt;
  }
  Coder::Output bytes = Coder::GzipRead(Coder::SetBytes(*packed));
  if (!bytes) {
    Engine::Log::Error(Engine::Format(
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
  type.Method<[] { return Engine::FormatNumber(Const::CLIENT_VERSION, "0.0"); }>("GetVersion")
      .Method<&IsBackEnd<BackEnd::dev>>("IsDevEnv")
      .Method<&IsBackEnd<BackEnd::test>>("IsTestEnv")
      .Method<&IsBackEnd<BackEnd::num>>("IsOpEnv")
      .Method<&UrlReplaceModel::GetEnvName>("GetEnvName")
      .Method<[] { return false; }>("IsLuaInjectionEnable")
      .Method<&GetClientBattleVersionCode>("GetClientBattleVersionCode")
      .Method<&GetClientActionId>("GetClientActionId");

  type.Method<&GetStaticFile>("GetStaticFile")
      .Method<[] { return GuardedFiles::LoadDecryptString(GetStreamingAssetsPath() + "config/build_param_info.txt"); }>(
          "GetBuildParamInfoStr")
      .Method<&DoFile>("DoFile");

  type.Method<[](const Engine::Bytes& bytes) { return GetMd5(bytes); }>("GetMd5")
      .Method<&GetFileMd5>("GetFileMd5")
      .Method<&GetStreamMd5>("GetStreamMd5")
      .Method<&Change<&CryptCompress::EncryptString>>("EncryptString")
      .Method<&Change<&CryptCompress::DecryptString>>("DecryptString")
      .Method<&RegexIsMatch>("RegexIsMatch")
      .Method<&Engine::WithoutPairs>("FilterEmoji")
      .Method<&StringToUri>("StringToUri")
      .Method<&Scripting::Choose>("Choose")
      .Defaults(nullptr);

  type.Method<&Engine::Clock::RealTime>("GetRealtimeSinceStartup")
      .Method<&Engine::Clock::Delta>("GetRealDeltaTime")
      .Method<&Engine::Clock::TimeScale>("GetTimeScale")
      .Method<&ReleaseMemory>("ReleaseMemory")
      .Method<[](bool) {}>("SetAutoSimulation")  // there is no physics simulation
      .Method<&SetForScripts<&ScriptState::SetCollectorPause>>("SetLuaGCPause")
      .Method<&SetForScripts<&ScriptState::SetCollectorStep>>("SetLuaGCStepMul")
      .Method<&Manager::GetManagerObj>("GetManagerObj")
      .Method<&Quit>("Quit")
      .Method<&Engine::Clipboard::SetText>("SetClipBoard")
      .Method<&Engine::Clipboard::SetText>("CopyStr")
      .Method<&Engine::Clipboard::Text>("GetClipBoard");
}
