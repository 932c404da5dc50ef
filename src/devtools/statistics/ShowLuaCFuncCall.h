#pragma once

#include <cstdint>
#include <string>
#include <string_view>

#include "engine/scene/Component.h"
#include "engine/values/TypeInfoFwd.h"

namespace DevTools {
class CallStatistics;
}

// Counts which members of described classes the scripts call or read, by names such as "Engine.Node.Find", and saves
// the counts as JSON. Counting runs from the moment that one of these is enabled until any of them is disabled; the
// counts are shared and outlive the components.
class ShowLuaCFuncCall final : public Engine::Component {
 public:
  static void Describe(Engine::TypeInfo<ShowLuaCFuncCall>& type);
  static void AddNewLuaCallFunc(std::string_view name);  // one call, while counting is on

  std::string scene_name;    // the file's name, without ".json"
  bool show_general = true;  // the file has the averages per frame

  // Writes the counts since the last save into the content store's folder, begins anew, and gives the file's path.
  // After a failure, which is logged, the path is empty and the counts are kept.
  std::string Save();

  void OnEnabled() override;
  void OnDisabled() override;
  // After the scripts' LateUpdate, so that calls are filed under the frame in which they were made.
  int LateOrder() const override { return INT32_MAX; }
  void OnLateFrame() override;
  void OnGui() override;

 private:
  static bool IsCounting();
  static DevTools::CallStatistics& Statistics();
};
