#pragma once

#include <cstdint>
#include <vector>

#include "engine/render/RenderPass.h"

namespace Engine {

// A record of what was drawn, for tests. Nothing is recorded until Begin is called.
class RenderRecord {
 public:
  struct Entry {
    RenderCommand command;
    DrawSettings settings;             // of a Draw
    std::vector<Ref<Drawable>> drawn;  // by it, in order
  };
  static void Begin();  // clears the record
  static void End();
  static bool IsOn();
  static void Add(Entry entry);
  static const std::vector<Entry>& Entries();
  static std::vector<RenderCommand> Of(RenderCommand::Kind kind);
};

// The temporary textures that command buffers know by name.
class TemporaryTargets {
 public:
  static void Take(int32_t name, const RenderTextureSize& size);
  static void Release(int32_t name);
  static RenderTexture* Find(int32_t name);
};

}  // namespace Engine
