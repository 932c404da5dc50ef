#pragma once

#include <memory>

#include "engine/scene/Routine.h"
#include "net/selection/MeasuringPass.h"

namespace MV::NetSelection {

// Begins a pass over the endpoints from time to time, unless one is under way, and ends its own with the program and
// its restart.
class NetSelectionHelper : public Engine::Component {
 public:
  void OnStart() override;
  void OnDestroyed() override { EndPass(); }
  void OnQuitting() override { EndPass(); }

  static void Describe(Engine::TypeInfo<NetSelectionHelper>& type);

 private:
  Engine::Routine Measure();
  void EndPass() const {
    if (m_pass) m_pass->End();
  }

  // The configuration of the helper that started last, shared by all.
  static inline NetSelectionConfig m_config;
  static inline Engine::Wait seconds;

  std::shared_ptr<MeasuringPass> m_pass;
};

}  // namespace MV::NetSelection
