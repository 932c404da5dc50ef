#pragma once

#include <algorithm>
#include <cstdint>
#include <functional>
#include <memory>
#include <mutex>
#include <string>
#include <typeinfo>
#include <vector>

#include "engine/values/Dictionary.h"

namespace MavoGame {

// What the pools of rented objects hold, by type.
class ObjectPoolTracer {
 public:
  using TraceCallback = std::function<int32_t()>;
  struct Callback {
    TraceCallback RentCount, ReturnCount;
  };

  static void Register(const std::type_info& type, TraceCallback rentCountCallback, TraceCallback returnCountCallback);
  static void Trace(std::string& sb);  // a line for each type

  // The pools' warnings.
  static void LogManyRents(const std::type_info& type, int32_t count);
  static void LogNullReturn(const std::type_info& type);

 private:
  static std::mutex s_mutex;
  static Engine::Dictionary<std::string, Callback> s_stats;
};

// Objects that are rented and given back instead of being made and thrown away: one pool for each type, for any thread.
// T is a value or a shared pointer.
template <class T>
class ObjectPool {
 public:
  static constexpr int32_t MaxPoolNum = 1024;

  // Chooses among the free objects and makes new ones.
  class IObject {
   public:
    virtual ~IObject() = default;
    virtual T Create() = 0;
    virtual bool Find(const T& t) = 0;
  };

  static T Rent(IObject* custom = nullptr) {
    State& state = Shared();
    const std::scoped_lock lock(state.mutex);
    if (++state.counterCheck >= MaxPoolNum) {
      ObjectPoolTracer::LogManyRents(typeid(T), state.counterCheck);
      state.counterCheck = 1;
    }
    for (size_t index = 0; index < state.pool.size(); ++index) {
      if (custom && !custom->Find(state.pool[index])) continue;
      T object = std::move(state.pool[index]);
      state.pool.erase(state.pool.begin() + static_cast<std::ptrdiff_t>(index));
      return object;
    }
    return custom ? custom->Create() : MakeNew();
  }

  // An object that is in the pool already, or finds it full, is dropped.
  static void Return(T obj) {
    State& state = Shared();
    if constexpr (requires { obj == nullptr; }) {
      if (obj == nullptr) return ObjectPoolTracer::LogNullReturn(typeid(T));
    }
    const std::scoped_lock lock(state.mutex);
    if (state.pool.size() >= MaxPoolNum) return;
    if (std::find(state.pool.begin(), state.pool.end(), obj) != state.pool.end()) return;
    state.pool.push_back(std::move(obj));
    --state.counterCheck;
  }

 private:
  struct State {
    // Re-entrant, because the finder and the maker run under it.
    std::recursive_mutex mutex;
    std::vector<T> pool;
    int32_t counterCheck = 0;  // rented and not given back since the last complaint

    State() {
      pool.reserve(8);
      const auto locked = [this](auto read) {
        return [this, read] {
          const std::scoped_lock lock(mutex);
          return static_cast<int32_t>(read(*this));
        };
      };
      ObjectPoolTracer::Register(typeid(T), locked([](const State& state) { return state.counterCheck; }),
                                 locked([](const State& state) { return state.pool.size(); }));
    }
  };

  static State& Shared() {
    static State state;
    return state;
  }

  static T MakeNew() {
    if constexpr (requires { typename T::element_type; }) {
      return std::make_shared<typename T::element_type>();
    } else {
      return T();
    }
  }
};

}  // namespace MavoGame
