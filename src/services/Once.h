#pragma once

#include <utility>

#include "engine/values/Callback.h"

namespace Services {

// Outside services may answer twice. This passes only the first answer on; its copies count together.
//
//   Store::Current().restore(Once<bool>([](bool isDone) { ... }));
template <class... Args, class Function>
Engine::Callback<void(Args...)> Once(Function function) {
  return [callback = Engine::Callback<void(Args...)>(std::move(function))](Args... args) mutable {
    std::exchange(callback, {})(std::move(args)...);
  };
}

}  // namespace Services
