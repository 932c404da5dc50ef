#pragma once

#include <array>
#include <map>
#include <memory>

#include "desktop/drawing/GlMeshes.h"
#include "desktop/drawing/GlProgram.h"
#include "desktop/drawing/GlTextures.h"
#include "engine/render/Shader.h"

namespace Desktop {

// Executes batch lists with OpenGL, into whatever framebuffer and viewport are set.
class GlDrawer {
 public:
  GlDrawer();
  ~GlDrawer();

  // The meshes stand in the fog of the scene that this camera sees; without one there is none.
  void Draw(const BatchList& list, const Engine::Matrix4& worldToScreen, bool testsDepth,
            const Engine::Node* fogCamera = nullptr);
  // Replaces all pixels of the viewport. The look's texture is the source, unless a surface is given.
  void Fill(const Look& look, const GlSurface* source);
  void FreeDestroyed();

  GlTextures& Textures() { return m_textures; }

 private:
  // A pass in the kinds that were needed so far.
  struct CompiledPass {
    Engine::Ref<const Engine::Shader> shader;
    std::array<std::unique_ptr<GlProgram>, 8> programs;
    bool isBroken = false;  // it does not compile
    const GlProgram& Find(std::string_view fragment, GlProgram::Kind kind);
  };
  void Upload(const BatchList& list);
  void MarkSeenParts(const BatchList& list, const Engine::Matrix4& worldToScreen);
  void DrawBatch(const Batch& batch, const Engine::Matrix4& worldToScreen, const GlSurface* source);
  bool HidesItsFarSide(const GlMeshes::Copy& mesh, const Look& look, const GlProgram& program) const;
  const GlProgram& ProgramOf(const Look& look, GlProgram::Kind kind);

  GlTextures m_textures;
  GlMeshes m_meshes;
  CompiledPass m_builtIn;
  std::map<std::pair<int32_t, int32_t>, CompiledPass> m_passes;  // by the shader's id and the pass
  GLuint m_vertexArray = 0, m_buffers[2] = {};
  BatchList m_wholeViewport;
  const Engine::Node* m_fogCamera = nullptr;  // during Draw, if there is fog
  bool m_testsDepth = false;                  // during Draw
};

}  // namespace Desktop
