/*
 * Keeps a copy of the emoji list and draws one quad for each displayed entry, tinted with the
 * graphic's colour.
 */
#include "ui/widgets/text/MVUITextTexture.h"

void MVUITextTexture::Show(const std::vector<TextImgInfo>& imageList) {
  // Going from pictures to none still needs a rebuild, which removes the old quads.
  if (imageList.empty() && m_imageList.empty()) return;
  m_imageList = imageList;
  MarkGeometry();
}

void MVUITextTexture::BuildMesh(Engine::MeshBuilder& builder) {
  std::array<Engine::CanvasVertex, 4> quad;
  for (const TextImgInfo& emoji : m_imageList) {
    if (!emoji.display) continue;
    for (size_t corner = 0; corner < quad.size(); ++corner) {
      quad[corner].position = emoji.pos[corner];
      quad[corner].texture = emoji.uv[corner];
      quad[corner].colour = GetColour();
    }
    builder.AddQuad(quad);
  }
}
