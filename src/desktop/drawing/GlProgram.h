#pragma once

#include <GLES3/gl3.h>

#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "desktop/drawing/BatchList.h"
#include "engine/render/PropertyValues.h"

namespace Desktop {

class GlTextures;

// A compiled pass: the one vertex function, and a fragment function from content or the built-in one. The uniforms that
// the function declares are filled by name: from the renderer's block, else the material, else the global values.
class GlProgram {
 public:
  // What only some draw calls need, so that the others don't pay for it.
  struct Kind {
    bool isClipped = false;  // by the look's clip
    bool isMesh = false;     // moves the vertices into the world and lights them
    bool isFogged = false;   // fades into the scene's fog
  };
  // An empty text is the built-in function. Throws Engine::FormatError with the compiler's message.
  GlProgram(std::string_view fragment, Kind kind);
  ~GlProgram() { glDeleteProgram(m_program); }
  GlProgram(const GlProgram&) = delete;
  GlProgram& operator=(const GlProgram&) = delete;

  // The main texture is bound to unit 0 by the caller, who also tells its size.
  void Use(const Look& look, const Engine::Matrix4& worldToScreen, Engine::Vector2 mainSize,
           GlTextures& textures) const;
  void Place(const Engine::Matrix4& toWorld) const;  // of a mesh, after Use
  void SetFog(const Engine::Node& camera) const;     // as deep as things lie in front of the camera, after Use

  bool LeavesHoles() const { return m_leavesHoles; }  // it may discard pixels

  // The values that hold a property for this look; null when nobody has it.
  static const Engine::PropertyValues* HolderOf(const Look& look, Engine::PropertyKey key);

 private:
  struct Uniform {
    Engine::PropertyKey key;
    GLenum type;
    GLint location;
    std::optional<Engine::PropertyKey> texelSizeOf;  // "_Mask_TexelSize" has that of "_Mask"
  };
  void FindUniforms();
  void SetClip(const Clip& clip) const;
  static Engine::Vector4 VectorOf(const Uniform& uniform, const Look& look, Engine::Vector2 mainSize);

  GLuint m_program = 0;
  bool m_leavesHoles;
  GLint m_worldToScreen = -1, m_toWorld = -1, m_normalsToWorld = -1;
  GLint m_worldToClip = -1, m_clipBox = -1, m_clipSoftness = -1;
  GLint m_fogColour = -1, m_fogMode = -1, m_fogByPlace = -1;
  std::vector<Uniform> m_uniforms;
};

}  // namespace Desktop
