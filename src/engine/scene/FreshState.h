#pragma once

#include <memory>
#include <type_traits>

#include "engine/values/CompilerNames.h"

namespace Engine {

// The functions that reset each FreshState. SceneControl::Reset runs them when the scene is empty.
class FreshStates {
 public:
  static void Add(void (*reset)());  // on any thread
  static void ResetAll();
};

// The one way to keep static state: the single instance of a struct, made at its first use. It lives as long as the
// program and never moves. Between two tests it is put back to `State()`, so no test sees what another one left.
//
//   namespace {
//   struct DoorState { std::vector<Ref<Door>> open; };
//   DoorState& Doors() { return FreshState<DoorState>(); }
//   }
//
// The instance is keyed by its type, so the type must be one that no other file can name. What needs an end (a thread,
// a socket) is a member that ends it when it is replaced or destroyed, such as a unique_ptr. A state that
// other threads share, or that must end things in an order, has a method ResetForTests(), which is called instead.
template <class State>
State& FreshState() {
  static_assert(std::is_class_v<State> && IsPrivateType<State>(),
                "FreshState takes a struct of an anonymous namespace, or one declared inside a function");
  static State& instance = []() -> State& {
    // Never destroyed: it may lead to scripts, and workers may still use it while the program ends.
    static State& state = *new State();
    FreshStates::Add([] {
      if constexpr (requires { state.ResetForTests(); }) {
        state.ResetForTests();
      } else if constexpr (std::is_move_assignable_v<State>) {
        state = State();
      } else {  // it holds a mutex or an atomic
        std::destroy_at(&state);
        std::construct_at(&state);
      }
    });
    return state;
  }();
  return instance;
}

}  // namespace Engine
