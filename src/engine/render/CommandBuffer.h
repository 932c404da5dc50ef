#pragma once

#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

#include "engine/render/Material.h"
#include "engine/render/RenderTexture.h"

namespace Engine {

// Where a command reads or writes: what the camera shows, a temporary texture by its name, or any other one.
struct RenderTarget {
  enum class Kind : uint8_t { Camera, Temporary, Texture };

  Kind kind = Kind::Camera;
  int32_t temporary = 0;
  Ref<Texture> texture;

  RenderTarget() = default;  // the camera's target
  RenderTarget(PropertyKey temporary) : kind(Kind::Temporary), temporary(temporary.id) {}
  RenderTarget(Texture* texture) : kind(Kind::Texture), texture(texture) {}
  RenderTarget(const Ref<RenderTexture>& texture) : RenderTarget(texture.Get()) {}
};

struct RenderCommand {
  enum class Kind : uint8_t {
    TakeTemporary,
    ReleaseTemporary,
    Copy,
    Read,
    SetTarget,
    SetGlobalFloat,
    SetGlobalVector,
    SetGlobalTexture,
    BeginScope,
    EndScope,
    Draw  // see DrawSettings
  };

  Kind kind = Kind::Copy;
  int32_t name = 0;  // of the temporary texture, global value or scope
  RenderTarget source, target;
  Ref<Material> material;  // the material of a copy
  int32_t pass = 0;
  Vector4 value;
  RenderTextureSize size;  // of the target, once it was executed

  const std::string& Name() const { return PropertyKey(name).Name(); }
};

// A list of draw commands, recorded first and executed later, any number of times.
class CommandBuffer {
 public:
  explicit CommandBuffer(std::string_view name = {}) : m_name(name) {}

  void TakeTemporary(PropertyKey name, const RenderTextureSize& size);
  void ReleaseTemporary(PropertyKey name);
  void Copy(const RenderTarget& source, const RenderTarget& target, Material* material = nullptr, int32_t pass = 0);
  void SetTarget(const RenderTarget& target);
  void SetGlobalFloat(PropertyKey name, float value);
  void SetGlobalVector(PropertyKey name, Vector4 value);
  void SetGlobalTexture(PropertyKey name, const RenderTarget& texture);
  void BeginScope(std::string_view name);
  void EndScope(std::string_view name);

  const std::string& Name() const { return m_name; }
  const std::vector<RenderCommand>& Commands() const { return m_commands; }
  void Clear() { m_commands.clear(); }

 private:
  RenderCommand& Add(RenderCommand::Kind kind, int32_t name = 0);

  std::string m_name;
  std::vector<RenderCommand> m_commands;
};

}  // namespace Engine
