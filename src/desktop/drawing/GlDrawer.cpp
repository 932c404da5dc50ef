#include "desktop/drawing/GlDrawer.h"

#include <cstddef>

#include "engine/device/Log.h"
#include "engine/render/Material.h"
#include "engine/values/Error.h"

namespace Desktop {
namespace {

const void* BufferOffset(size_t bytes) {
  return reinterpret_cast<const void*>(bytes);
}

// Materials choose it by a number: 0 and 8 draw over everything, 5 only where something else stands in front.
GLenum DepthFunctionOf(const Look& look) {
  static const Engine::PropertyKey key("_UIShaderZTest");
  const Engine::PropertyValues* holder = GlProgram::HolderOf(look, key);
  const float test = holder ? holder->GetFloat(key) : 4;
  return test == 0 || test == 8 ? GL_ALWAYS : test == 5 ? GL_GREATER : GL_LEQUAL;
}

const Engine::Texture* MainTextureOf(const Look& look) {
  static const Engine::PropertyKey key("_MainTex");
  const Engine::PropertyValues* holder = look.texture ? nullptr : GlProgram::HolderOf(look, key);
  return holder ? holder->GetTexture(key) : look.texture;
}

}  // namespace

GlDrawer::GlDrawer() {
  glGenVertexArrays(1, &m_vertexArray);
  glBindVertexArray(m_vertexArray);
  glGenBuffers(2, m_buffers);
  glBindBuffer(GL_ARRAY_BUFFER, m_buffers[0]);
  glBindBuffer(GL_ELEMENT_ARRAY_BUFFER, m_buffers[1]);
  glVertexAttribPointer(0, 3, GL_FLOAT, GL_FALSE, sizeof(Vertex), BufferOffset(offsetof(Vertex, position)));
  glVertexAttribPointer(1, 2, GL_FLOAT, GL_FALSE, sizeof(Vertex), BufferOffset(offsetof(Vertex, texture)));
  glVertexAttribPointer(2, 4, GL_UNSIGNED_BYTE, GL_TRUE, sizeof(Vertex), BufferOffset(offsetof(Vertex, colour)));
  for (GLuint attribute = 0; attribute < 3; ++attribute) glEnableVertexAttribArray(attribute);
  glBlendFuncSeparate(GL_SRC_ALPHA, GL_ONE_MINUS_SRC_ALPHA, GL_ONE, GL_ONE_MINUS_SRC_ALPHA);
  m_wholeViewport.AddRectangle({}, {-1, -1, 2, 2}, Engine::Matrix4::Identity(), Engine::Colour::White);
}

GlDrawer::~GlDrawer() {
  glDeleteBuffers(2, m_buffers);
  glDeleteVertexArrays(1, &m_vertexArray);
}

void GlDrawer::Upload(const BatchList& list) {
  glBufferData(GL_ARRAY_BUFFER, static_cast<GLsizeiptr>(list.Vertices().size_bytes()), list.Vertices().data(),
               GL_STREAM_DRAW);
  glBufferData(GL_ELEMENT_ARRAY_BUFFER, static_cast<GLsizeiptr>(list.Indices().size_bytes()), list.Indices().data(),
               GL_STREAM_DRAW);
}

void GlDrawer::Draw(const BatchList& list, const Engine::Matrix4& worldToScreen, bool testsDepth) {
  if (list.Batches().empty()) return;
  Upload(list);
  (testsDepth ? glEnable : glDisable)(GL_DEPTH_TEST);
  for (const Batch& batch : list.Batches()) {
    (batch.look.isOpaque ? glDisable : glEnable)(GL_BLEND);
    glDepthMask(batch.look.isOpaque);
    glDepthFunc(DepthFunctionOf(batch.look));
    DrawBatch(batch, worldToScreen, nullptr);
  }
}

void GlDrawer::Fill(const Look& look, const GlSurface* source) {
  Upload(m_wholeViewport);
  glDisable(GL_DEPTH_TEST);
  glDisable(GL_BLEND);
  DrawBatch({look, 0, m_wholeViewport.Batches()[0].indexCount}, Engine::Matrix4::Identity(), source);
}

void GlDrawer::DrawBatch(const Batch& batch, const Engine::Matrix4& worldToScreen, const GlSurface* source) {
  const auto sizeOf = [](const auto* texture) {
    return texture ? Engine::Vector2(static_cast<float>(texture->Width()), static_cast<float>(texture->Height()))
                   : Engine::Vector2();
  };
  const Engine::Texture* texture = MainTextureOf(batch.look);
  if (source) {
    glBindTexture(GL_TEXTURE_2D, source->Texture());
  } else {
    m_textures.Bind(texture);
  }
  ProgramOf(batch.look).Use(batch.look, worldToScreen, source ? sizeOf(source) : sizeOf(texture), m_textures);
  glDrawElements(batch.look.isLines ? GL_LINES : GL_TRIANGLES, static_cast<GLsizei>(batch.indexCount), GL_UNSIGNED_INT,
                 BufferOffset(batch.firstIndex * sizeof(uint32_t)));
}

const GlProgram& GlDrawer::ProgramOf(const Look& look) {
  const Engine::Shader* shader = look.material ? look.material->GetShader() : nullptr;
  if (!shader || look.pass < 0 || look.pass >= shader->PassCount()) return m_builtIn;
  const std::string& fragment = shader->Passes()[static_cast<size_t>(look.pass)].fragment;
  if (fragment.empty()) return m_builtIn;
  const auto [entry, isNew] = m_passes.try_emplace({shader->Id(), look.pass}, CompiledPass{shader, nullptr});
  try {
    if (isNew) entry->second.program = std::make_unique<GlProgram>(fragment);
  } catch (const Engine::FormatError& error) {
    Engine::Log::Error("The shader \"" + shader->Name() + "\" does not compile: " + error.what());
  }
  return entry->second.program ? *entry->second.program : m_builtIn;
}

void GlDrawer::FreeDestroyed() {
  m_textures.FreeDestroyed();
  std::erase_if(m_passes, [](const auto& entry) { return !entry.second.shader; });
}

}  // namespace Desktop
