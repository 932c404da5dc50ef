/*
 * Turns batch lists into OpenGL calls. Draw uploads a list's vertices, sets the depth, blend and
 * stencil state for each batch and passes it to DrawBatch, which binds mesh, texture and program;
 * Fill sends one rectangle the same way. Both share one vertex array and its buffers, so an upload
 * replaces the one before. Programs are compiled when a batch first needs them and kept by shader,
 * pass and kind, with a built-in one where a pass has none that works.
 */
#include "desktop/drawing/GlDrawer.h"

#include <algorithm>
#include <cmath>

#include "desktop/drawing/GlVertices.h"
#include "engine/device/ContentMistakes.h"
#include "engine/render/Material.h"
#include "engine/render/SceneSettings.h"
#include "engine/values/Error.h"

namespace Desktop {
namespace {

// Materials choose it by a number: 0 and 8 draw over everything, 5 only where something else stands in front.
GLenum DepthFunctionOf(const Look& look) {
  static const Engine::PropertyKey key("_UIShaderZTest");
  const Engine::PropertyValues* holder = GlProgram::HolderOf(look, key);
  // Without a value the test counts as 4, which gives GL_LEQUAL, as does each number but 0, 5 and
  // 8.
  const float test = holder ? holder->GetFloat(key) : 4;
  return test == 0 || test == 8 ? GL_ALWAYS : test == 5 ? GL_GREATER : GL_LEQUAL;
}

// The look's own texture wins over the property "_MainTex"; null when neither is there.
const Engine::Texture* MainTextureOf(const Look& look) {
  static const Engine::PropertyKey key("_MainTex");
  const Engine::PropertyValues* holder = look.texture ? nullptr : GlProgram::HolderOf(look, key);
  return holder ? holder->GetTexture(key) : look.texture;
}

// What shows a destroyed texture shows nothing, as an image does without its sprite. It would be white.
bool HasLostPicture(const Look& look) {
  static const Engine::PropertyKey key("_MainTex");
  // A look with its own texture skips the property, so it can't count as lost here.
  const Engine::PropertyValues* holder = look.texture ? nullptr : GlProgram::HolderOf(look, key);
  return holder && holder->HasLostTexture(key);
}

// The picture of a sprite, an image or a widget is a part of something, so its edge doesn't show the opposite one. It
// repeats only when its material scales or moves it.
GlTextures::Edge EdgeOf(const Look& look) {
  static const Engine::PropertyKey key("_MainTex_ST");
  return look.texture && !GlProgram::HolderOf(look, key) ? GlTextures::Edge::Clamped : GlTextures::Edge::AsSet;
}

// Its sign tells whether the matrix mirrors: the identity gives 1, and scaling x by -1 gives -1.
// FaceOutside needs this sign, and zero means that the matrix flattens things.
double Determinant(const Engine::Matrix4& matrix) {
  const auto& m = matrix.m;
  const auto pair = [&](int row, int a, int b) {
    return double{m[row][a]} * m[row + 1][b] - double{m[row][b]} * m[row + 1][a];
  };
  // Each pair of columns in the upper two rows is multiplied by the other two columns in the lower
  // rows.
  return pair(0, 0, 1) * pair(2, 2, 3) - pair(0, 0, 2) * pair(2, 1, 3) + pair(0, 0, 3) * pair(2, 1, 2) +
         pair(0, 1, 2) * pair(2, 0, 3) - pair(0, 1, 3) * pair(2, 0, 2) + pair(0, 2, 3) * pair(2, 0, 1);
}

// The near side of a translucent mesh has to be drawn over its far side.
bool BlendsWithItsFarSide(const Look& look) {
  // Things drawn with GL_GREATER are left out because the stencil lets each of their pixels be
  // drawn once: a far side drawn first would keep the near side away.
  return !look.isOpaque && !look.isLines && DepthFunctionOf(look) != GL_GREATER;
}

// The outside of a closed mesh counts as the front of its triangles.
void FaceOutside(const GlMeshes::Copy& mesh, const Engine::Matrix4& toScreen) {
  // A mirroring matrix reverses the turn of the triangles on the screen. With a turn of 1, a
  // determinant of 2 gives GL_CW and one of -2 gives GL_CCW.
  glFrontFace((Determinant(toScreen) < 0) == (mesh.turn > 0) ? GL_CCW : GL_CW);
}

// Leaves the far side of a closed mesh out. One that the near plane cuts open shows its inside, so it stays whole.
void CullFarSide(const GlMeshes::Copy& mesh, const Engine::Matrix4& toScreen) {
  const auto& m = toScreen.m;
  // OpenGL's near plane is where z + w is 0, so the sum of the rows for z and w measures how far a
  // point lies behind it.
  const Engine::Vector3 depth(m[2][0] + m[3][0], m[2][1] + m[3][1], m[2][2] + m[3][2]);
  const Engine::Vector3 extents = mesh.bounds.extents;
  // The smallest z + w in the bounding box: the centre's value less what the extents can take
  // away. With 5 at the centre and a reach of 1 it is 4, and the mesh may be culled; a reach of 6
  // gives -1, and it stays whole.
  const float nearest = Engine::Vector3::Dot(depth, mesh.bounds.centre) + m[2][3] + m[3][3] -
                        std::abs(depth.x) * extents.x - std::abs(depth.y) * extents.y - std::abs(depth.z) * extents.z;
  if (!(nearest > 0) || Determinant(toScreen) == 0) return;
  FaceOutside(mesh, toScreen);
  glEnable(GL_CULL_FACE);
}

}  // namespace

GlDrawer::GlDrawer() {
  m_vertexArray = MakeVertexArray(m_buffers, sizeof(Vertex));
  // Alpha has its own factors, so that coverage adds up: 0.5 drawn over 0.5 gives 0.5 + 0.5 * 0.5
  // = 0.75. With GL_SRC_ALPHA for it too, it would stay at 0.5.
  glBlendFuncSeparate(GL_SRC_ALPHA, GL_ONE_MINUS_SRC_ALPHA, GL_ONE, GL_ONE_MINUS_SRC_ALPHA);
  // From -1 to 1 on both axes, which is the whole viewport when the matrix is the identity, as in
  // Fill.
  m_wholeViewport.AddRectangle({}, {-1, -1, 2, 2}, Engine::Matrix4::Identity(), Engine::Colour::White);
}

GlDrawer::~GlDrawer() {
  glDeleteBuffers(2, m_buffers);
  glDeleteVertexArrays(1, &m_vertexArray);
}

void GlDrawer::Upload(const BatchList& list) {
  // The binding of the index buffer belongs to the vertex array, so this comes first; otherwise
  // the indices would go into the buffer of another mesh.
  glBindVertexArray(m_vertexArray);
  glBindBuffer(GL_ARRAY_BUFFER, m_buffers[0]);
  FillBuffer(GL_ARRAY_BUFFER, list.Vertices(), GL_STREAM_DRAW);
  FillBuffer(GL_ELEMENT_ARRAY_BUFFER, list.Indices(), GL_STREAM_DRAW);
}

void GlDrawer::Draw(const BatchList& list, const Engine::Matrix4& worldToScreen, bool testsDepth,
                    const Engine::Node* fogCamera) {
  if (list.Batches().empty()) return;
  m_fogCamera = Engine::SceneSettings::current.fog ? fogCamera : nullptr;
  // Meshes have buffers of their own, so a list can have batches and no indices.
  if (!list.Indices().empty()) Upload(list);
  m_testsDepth = testsDepth;
  (testsDepth ? glEnable : glDisable)(GL_DEPTH_TEST);
  const auto isForHidden = [&](const Batch& batch) { return testsDepth && DepthFunctionOf(batch.look) == GL_GREATER; };
  // This has to come before the loop: it changes the depth state, which the loop sets anew for
  // each batch, and leaves behind the stencil rule that the hidden batches use.
  if (std::ranges::any_of(list.Batches(), isForHidden)) MarkSeenParts(list, worldToScreen);
  for (const Batch& batch : list.Batches()) {
    (batch.look.isOpaque ? glDisable : glEnable)(GL_BLEND);
    // Translucent batches are tested against the depth but don't write it, so they don't hide what
    // is drawn behind them later.
    glDepthMask(batch.look.isOpaque);
    glDepthFunc(DepthFunctionOf(batch.look));
    (isForHidden(batch) ? glEnable : glDisable)(GL_STENCIL_TEST);
    DrawBatch(batch, worldToScreen, nullptr);
  }
  glDisable(GL_STENCIL_TEST);
  m_fogCamera = nullptr;
  m_testsDepth = false;
}

// Culling may not change the picture, so the near side must be certain to cover the far one: the
// mesh is closed, the depth test is on, and nothing shows through.
bool GlDrawer::HidesItsFarSide(const GlMeshes::Copy& mesh, const Look& look, const GlProgram& program) const {
  return mesh.turn != 0 && m_testsDepth && look.isOpaque && !look.isLines && !program.LeavesHoles() &&
         DepthFunctionOf(look) == GL_LEQUAL;
}

// For things that are drawn only where something else hides them. They don't hide themselves or each other, so the
// pixels where one of them is seen are left out, and each other pixel is drawn once.
void GlDrawer::MarkSeenParts(const BatchList& list, const Engine::Matrix4& worldToScreen) {
  glClear(GL_STENCIL_BUFFER_BIT);
  glEnable(GL_STENCIL_TEST);
  glStencilFunc(GL_ALWAYS, 1, 1);
  // Writes 1 wherever the depth test passes, which is where the thing is seen. Colour and depth
  // stay untouched.
  glStencilOp(GL_KEEP, GL_KEEP, GL_REPLACE);
  glColorMask(GL_FALSE, GL_FALSE, GL_FALSE, GL_FALSE);
  glDepthMask(GL_FALSE);
  glDepthFunc(GL_LEQUAL);
  for (const Batch& batch : list.Batches()) {
    if (DepthFunctionOf(batch.look) == GL_GREATER) DrawBatch(batch, worldToScreen, nullptr);
  }
  glColorMask(GL_TRUE, GL_TRUE, GL_TRUE, GL_TRUE);
  // From here on a pixel is drawn only while its stencil is 0, and drawing raises it to 1. Where
  // two hidden things overlap, the first finds 0 and is drawn, the second finds 1 and is skipped.
  glStencilFunc(GL_EQUAL, 0, 1);
  glStencilOp(GL_KEEP, GL_KEEP, GL_INCR);
}

void GlDrawer::Fill(const Look& look, const GlSurface* source) {
  Upload(m_wholeViewport);
  glDisable(GL_DEPTH_TEST);
  glDisable(GL_BLEND);
  // Without a mesh there is neither fog nor culling, and the identity leaves the corners where
  // they are.
  DrawBatch({look, 0, m_wholeViewport.Batches()[0].indexCount, nullptr, {}}, Engine::Matrix4::Identity(), source);
}

void GlDrawer::DrawBatch(const Batch& batch, const Engine::Matrix4& worldToScreen, const GlSurface* source) {
  const auto sizeOf = [](const auto* texture) {
    return texture ? Engine::Vector2(static_cast<float>(texture->Width()), static_cast<float>(texture->Height()))
                   : Engine::Vector2();
  };
  // A surface takes the place of the main texture, so a lost one doesn't matter then.
  if (!source && HasLostPicture(batch.look)) return;
  GLsizei indexCount = static_cast<GLsizei>(batch.indexCount);
  // Without a mesh its turn stays 0, which rules out both ways of culling below.
  GlMeshes::Copy mesh;
  if (batch.mesh) {
    mesh = m_meshes.Bind(*batch.mesh);
    indexCount = mesh.indexCount;
    if (indexCount == 0) return;
  } else {
    glBindVertexArray(m_vertexArray);
  }
  const Engine::Texture* texture = MainTextureOf(batch.look);
  // The main texture goes to unit 0, which Use leaves active at its end and doesn't use for other
  // textures.
  if (source) {
    glBindTexture(GL_TEXTURE_2D, source->Texture());
  } else {
    m_textures.Bind(texture, EdgeOf(batch.look));
  }
  const bool isMesh = batch.mesh != nullptr, isFogged = isMesh && m_fogCamera;
  // The kind has to agree with the calls of Place and SetFog below, as their uniforms exist only
  // in programs for meshes and fog.
  const GlProgram& program = ProgramOf(batch.look, {batch.look.clip.space != nullptr, isMesh, isFogged});
  program.Use(batch.look, worldToScreen, source ? sizeOf(source) : sizeOf(texture), m_textures);
  if (isMesh) program.Place(batch.toWorld);
  if (isFogged) program.SetFog(*m_fogCamera);
  const auto draw = [&] {
    // The offset is in bytes: a batch that begins at index 6 starts at byte 24.
    glDrawElements(batch.look.isLines ? GL_LINES : GL_TRIANGLES, indexCount, GL_UNSIGNED_INT,
                   BufferOffset(batch.firstIndex * sizeof(uint32_t)));
  };
  if (HidesItsFarSide(mesh, batch.look, program)) {
    CullFarSide(mesh, worldToScreen * batch.toWorld);
  } else if (mesh.turn != 0 && BlendsWithItsFarSide(batch.look)) {
    // The first call draws only the far side, the second only the near side over it. GL_BACK has
    // to be set again, since CullFarSide relies on it.
    FaceOutside(mesh, worldToScreen * batch.toWorld);
    glEnable(GL_CULL_FACE);
    glCullFace(GL_FRONT);
    draw();
    glCullFace(GL_BACK);
  }
  draw();
  // The next batch may be flat or open and would lose its back.
  glDisable(GL_CULL_FACE);
}

// Each property of the kind is one bit of the place: a mesh in fog without a clip is 2 + 4 = 6. If
// compiling throws, the place stays empty.
const GlProgram& GlDrawer::CompiledPass::Find(std::string_view fragment, GlProgram::Kind kind) {
  std::unique_ptr<GlProgram>& program =
      programs[(kind.isClipped ? 1 : 0) + (kind.isMesh ? 2 : 0) + (kind.isFogged ? 4 : 0)];
  if (!program) program = std::make_unique<GlProgram>(fragment, kind);
  return *program;
}

const GlProgram& GlDrawer::ProgramOf(const Look& look, GlProgram::Kind kind) {
  const Engine::Shader* shader = look.material ? look.material->GetShader() : nullptr;
  if (!shader || look.pass < 0 || look.pass >= shader->PassCount()) return m_builtIn.Find("", kind);
  const std::string& fragment = shader->Passes()[static_cast<size_t>(look.pass)].fragment;
  if (fragment.empty()) return m_builtIn.Find("", kind);
  CompiledPass& pass = m_passes[{shader->Id(), look.pass}];
  // The reference lets FreeDestroyed see when the shader is gone.
  pass.shader = shader;
  try {
    // One failure rules out the pass in all its kinds, so a mistake is reported once and not
    // compiled again at each batch.
    if (!pass.isBroken) return pass.Find(fragment, kind);
  } catch (const Engine::FormatError& error) {
    pass.isBroken = true;
    Engine::ReportMistake("The shader \"" + shader->Name() + "\" does not compile: " + error.what());
  }
  return m_builtIn.Find("", kind);
}

void GlDrawer::FreeDestroyed() {
  m_textures.FreeDestroyed();
  m_meshes.FreeDestroyed();
  std::erase_if(m_passes, [](const auto& entry) { return !entry.second.shader; });
}

}  // namespace Desktop
