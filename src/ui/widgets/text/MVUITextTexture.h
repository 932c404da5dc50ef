#pragma once

#include <vector>

#include "engine/canvas/Image.h"
#include "ui/widgets/text/TextProcessing.h"

// Draws the emoji of an MVUIImgText, which needs a graphic of its own because the pictures lie in another texture than
// the glyphs. Its sprite is the emoji atlas, and its node lies at the text's own place.
class MVUITextTexture final : public Engine::Image {
 public:
  static void Describe(Engine::TypeInfo<MVUITextTexture>& type);

  // Called while the text's mesh is being built. The layer follows in the same frame, or its emoji would stand over the
  // letters of another text for a moment.
  void Show(const std::vector<TextImgInfo>& imageList);

 protected:
  void BuildMesh(Engine::MeshBuilder& builder) override;

 private:
  std::vector<TextImgInfo> m_imageList;
};
