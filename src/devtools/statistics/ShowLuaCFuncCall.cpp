/*
 * Counts script calls while a component is enabled, and writes the counts to a JSON file on
 * request. The engine's call listener reports each call with its class and member name; the call
 * gets an id and goes into the statistics. At the end of a frame the new calls are filed under its
 * number, and a save writes the period and begins the next. All components share one CallCounting,
 * so they also share its switch and its counts.
 */
#include "devtools/statistics/ShowLuaCFuncCall.h"

#include <functional>

#include "assets/files/CFileUtil.h"
#include "assets/update/AssetUpdateManager.h"
#include "base/runtime/Debuger.h"
#include "devtools/statistics/CallStatistics.h"
#include "engine/device/Application.h"
#include "engine/device/Clock.h"
#include "engine/render/Gui.h"
#include "engine/scene/FreshState.h"
#include "engine/script/ScriptState.h"
#include "engine/values/ClassInfo.h"

namespace {

// The name points into the class's description, which never moves, so two addresses identify a member.
struct CalledMember {
  const Engine::ClassInfo* owner;
  const char* name;
  bool operator==(const CalledMember&) const = default;
};

}  // namespace

template <>
struct std::hash<CalledMember> {
  // The name's address is enough for the hash; members that share it are told apart by the owner
  // in the comparison.
  size_t operator()(const CalledMember& member) const { return std::hash<const void*>()(member.name); }
};

namespace {

struct CallCounting {
  void Count(const Engine::ClassInfo& owner, std::string_view name) {
    const CalledMember member{&owner, name.data()};
    const DevTools::CallStatistics::Id* id = ids.Find(member);
    // Only a member's first call builds the full name, such as "Engine.Node.Find". Later calls
    // find the id by the two addresses and build no string.
    if (!id) id = &ids.Add(member, statistics.IdOf(std::string(owner.FullName()) + '.' + std::string(name)));
    statistics.Count(*id);
  }

  bool isOn = false;
  DevTools::CallStatistics statistics;
  Engine::Dictionary<CalledMember, DevTools::CallStatistics::Id> ids;
};
CallCounting& Counting() {
  return Engine::FreshState<CallCounting>();
}

}  // namespace

bool ShowLuaCFuncCall::IsCounting() {
  return Counting().isOn;
}

DevTools::CallStatistics& ShowLuaCFuncCall::Statistics() {
  return Counting().statistics;
}

void ShowLuaCFuncCall::AddNewLuaCallFunc(std::string_view name) {
  // Names given here share the ids of the listener's names, so the same full name adds to the same
  // count.
  if (IsCounting()) Statistics().Count(Statistics().IdOf(name));
}

void ShowLuaCFuncCall::OnEnabled() {
  CallCounting& counting = Counting();
  counting.isOn = true;
  Engine::SetCallListener(
      [&counting](const Engine::ClassInfo& owner, std::string_view name) { counting.Count(owner, name); });
}

void ShowLuaCFuncCall::OnDisabled() {
  Counting().isOn = false;
  Engine::SetCallListener(nullptr);
}

void ShowLuaCFuncCall::OnLateFrame() {
  // With two of these components enabled, the second one files only what was called since the
  // first one's snapshot, usually nothing.
  Statistics().TakeSnapshot(Engine::Clock::FrameNumber());
}

void ShowLuaCFuncCall::OnGui() {
  // The button comes before the field, so a press saves under the name from before this pass's
  // typing.
  if (Engine::Gui::Button({0, 50, 100, 50}, "save")) Save();
  scene_name = Engine::Gui::TextField({0, 100, 100, 50}, scene_name);
}

std::string ShowLuaCFuncCall::Save() {
  // A NUL would cut the path short, and with it the ending that keeps the store's other files safe.
  if (scene_name.find_first_of("/\\") != std::string::npos || scene_name.find('\0') != std::string::npos) {
    Debuger::LogError("The call statistics were not saved: \"" + scene_name + "\" is not a plain file name.");
    return {};
  }
  std::string folder = AssetUpdateManager::GetAssetPath();
  // The store has no folder until the loading has chosen a back end.
  if (folder.empty()) folder = Engine::Application::current.persistentDataPath + "/";
  // The name is appended as it is, so the folder has to end with a separator: "/data/" and "city"
  // give "/data/city.json".
  const std::string path = folder + scene_name + ".json";
  // Read once, so that the saved period ends at the very frame where the next begins.
  const int32_t frame = Engine::Clock::FrameNumber();
  if (CFileUtil::CreateDirectory(folder) != 0 ||
      CFileUtil::SaveFile(path, Statistics().ToJson(frame, show_general)) != 0) {
    Debuger::LogError("The call statistics could not be written to " + path);
    return {};
  }
  // Reached only after the file has been written, so that a failed save can be repeated with the
  // same counts.
  Statistics().BeginPeriod(frame);
  return path;
}
