#pragma once

#include "engine/content/Resources.h"
#include "engine/script/ScriptFixture.h"
#include "support/World.h"

// A scene whose resources the test writes itself.
class MediaTest : public ScriptTest {
 protected:
  // After the test has written its files.
  void ReadResources() { Engine::Resources::SetFolder(world.folder.Path()); }

  template <class T>
  T* Add(std::string_view name = "thing") {
    return world.Make(name)->Add<T>();
  }
  World world;
};
