#pragma once

#include <utility>

#include "core/cipher/Secrets.h"
#include "core/module.h"
#include "engine/content/Resources.h"
#include "engine/device/Files.h"
#include "engine/module.h"
#include "engine/values/ClassInfo.h"
#include "support/Repository.h"
#include "support/World.h"

// A world in which the core can run: its classes are known, and the built-in resources are the files that the test
// writes, or those of the game.
struct CoreWorld : World {
  CoreWorld() {
    Secrets::Load(InRepository("content"));
    Engine::ClassRegistry& registry = Engine::ClassRegistry::Instance();
    if (!registry.Find("MsgManager")) {
      Engine::DescribeEngine(registry);
      DescribeCore(registry);
    }
    Engine::Resources::SetFolder(folder / "resources");
  }

  void Write(const std::string& name, std::string_view text) const {
    const std::filesystem::path path = folder / name;
    Engine::Files::CreateFolder(path.parent_path());
    Engine::Files::Write(path, text);
  }
  static void UseResourcesOfGame() { Engine::Resources::SetFolder(InRepository("content/resources")); }
};

// A global value that is another one during a test: Temporarily release(Const::IS_RELEASE, false);
template <class T>
class Temporarily {
 public:
  Temporarily(T& place, std::type_identity_t<T> value) : m_place(place), m_before(std::exchange(place, value)) {}
  ~Temporarily() { m_place = std::move(m_before); }
  Temporarily(const Temporarily&) = delete;
  Temporarily& operator=(const Temporarily&) = delete;

 private:
  T& m_place;
  T m_before;
};
