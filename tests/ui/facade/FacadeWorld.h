#pragma once

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <string>
#include <string_view>
#include <vector>

#include "engine/values/TypeInfo.h"
#include "support/GameWorld.h"

// A world with the game's resources and a node that the test and its scripts both know as `root`.
class FacadeWorld : public testing::Test {
 protected:
  FacadeWorld() {
    GameWorld::UseResourcesOfGame();
    world.SetGlobal("root", root);
  }

  // The node at that path below the root; it is made with its parents when it is missing.
  Engine::Node* NodeAt(std::string_view path) {
    if (Engine::Node* known = root->Find(path)) return known;
    const size_t slash = path.rfind('/');
    return slash == path.npos ? world.Make(path, root)
                              : world.Make(path.substr(slash + 1), NodeAt(path.substr(0, slash)));
  }
  template <class T>
  T* AddAt(std::string_view path) {
    return NodeAt(path)->Add<T>();
  }
  template <class T>
  T* AddHiddenAt(std::string_view path) {
    NodeAt(path)->SetActive(false);
    return AddAt<T>(path);
  }

  std::vector<std::string> TakeErrors() {
    std::vector<std::string> errors = world.log.Texts(Engine::LogType::Error);
    world.log.Clear();
    return errors;
  }

  GameWorld world;
  Engine::Node* root = world.Make("root");
};
