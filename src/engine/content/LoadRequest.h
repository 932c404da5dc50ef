#pragma once

#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "engine/content/Asset.h"
#include "engine/values/TypeInfoFwd.h"

namespace Engine {

// An asynchronous load, which finishes in the next frame at the earliest. C++ routines may wait for it; scripts ask
// IsDone in each frame.
class LoadRequest {
 public:
  static void Describe(TypeInfo<LoadRequest>& type);
  // What does the loading; what it throws is logged, and the result is null.
  using Work = std::function<std::vector<Asset*>()>;
  static std::shared_ptr<LoadRequest> Begin(std::string_view name, Work work);

  const std::string& Name() const { return m_name; }
  // The load has ended, with or without a result.
  bool IsDone() const { return m_isDone; }
  float Progress() const { return m_progress; }  // 0, and 1 when it is done
  // Null until it is done, and when there was nothing to be found.
  Asset* Result() const { return m_results.empty() ? nullptr : m_results[0].Get(); }
  // All that was loaded.
  std::vector<Asset*> Results() const;

 private:
  friend class LoadControl;
  void Finish();

  std::string m_name;
  Work m_work;
  std::vector<Ref<Asset>> m_results;
  float m_progress = 0;
  bool m_isDone = false;
};

}  // namespace Engine
