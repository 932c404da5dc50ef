#pragma once

#include <map>
#include <memory>

#include "desktop/drawing/GlProgram.h"
#include "desktop/drawing/GlTextures.h"
#include "engine/render/Shader.h"

namespace Desktop {

// Executes batch lists with OpenGL, into whatever framebuffer and viewport are set.
class GlDrawer {
 public:
  GlDrawer();
  ~GlDrawer();

  void Draw(const BatchList& list, const Engine::Matrix4& worldToScreen, bool testsDepth);
  // Replaces all pixels of the viewport. The look's texture is the source, unless a surface is given.
  void Fill(const Look& look, const GlSurface* source);
  void FreeDestroyed();

  GlTextures& Textures() { return m_textures; }

 private:
  struct CompiledPass {
    Engine::Ref<const Engine::Shader> shader;
    std::unique_ptr<GlProgram> program;  // null when it does not compile
  };
  void Upload(const BatchList& list);
  void DrawBatch(const Batch& batch, const Engine::Matrix4& worldToScreen, const GlSurface* source);
  const GlProgram& ProgramOf(const Look& look);

  GlTextures m_textures;
  GlProgram m_builtIn{""};
  std::map<std::pair<int32_t, int32_t>, CompiledPass> m_passes;  // by the shader's id and the pass
  GLuint m_vertexArray = 0, m_buffers[2] = {};
  BatchList m_wholeViewport;
};

}  // namespace Desktop
