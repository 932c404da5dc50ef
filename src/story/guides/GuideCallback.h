#pragma once

#include <utility>

#include "engine/values/Callback.h"

namespace BTGuide {

// A callback that the scripts install for all trees. It stays until they replace it; nil brings the default back.
template <class Signature>
class GuideCallback {
 public:
  using Function = Engine::Callback<Signature>;

  explicit GuideCallback(Function fallback) : m_default(std::move(fallback)) {}

  const Function& Get() const { return m_installed.IsEmpty() ? m_default : m_installed; }
  void Set(Function function) { m_installed = std::move(function); }

 private:
  Function m_default, m_installed;
};

// A question about the game's state, to which the answer is yes until the scripts say otherwise.
template <class Argument>
struct GuideCheck : GuideCallback<bool(Argument)> {
  GuideCheck() : GuideCallback<bool(Argument)>([](const Argument&) { return true; }) {}
};

}  // namespace BTGuide
