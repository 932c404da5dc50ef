#pragma once

#include <GLES3/gl3.h>

#include <cstdint>
#include <map>

#include "engine/render/Mesh.h"
#include "engine/scene/Ref.h"

namespace Desktop {

// The graphics card's copies of the game's meshes. Each is uploaded at its first use and after its Changes(), and freed
// when its asset is gone.
class GlMeshes {
 public:
  struct Copy {
    GLsizei indexCount = 0;   // 0 when it has nothing that can be drawn
    int32_t turn = 0;         // TurnOfClosedMesh; 0 also for a mesh that is large or has changed
    Engine::Bounds bounds{};  // of a closed one
  };
  // Binds its vertex array.
  const Copy& Bind(const Engine::Mesh& mesh);
  void FreeDestroyed();

 private:
  struct Entry {
    Engine::Ref<const Engine::Mesh> asset;
    GLuint vertexArray = 0, buffers[2] = {};
    Copy copy;
    bool isFirst = true;    // nothing was uploaded yet
    int32_t uploaded = -1;  // its Changes() at that time
    ~Entry();
  };
  static void Upload(const Engine::Mesh& mesh, Entry& entry);

  std::map<int32_t, Entry> m_entries;  // by the asset's id
};

}  // namespace Desktop
