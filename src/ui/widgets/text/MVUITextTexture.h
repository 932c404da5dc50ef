#pragma once

#include <vector>

#include "engine/canvas/Image.h"
#include "ui/widgets/text/TextProcessing.h"

// Draws the emoji of an MVUIImgText, which needs a graphic of its own because the pictures lie in another texture than the
// glyphs. Its sprite is the emoji atlas, and its node lies at the text's own place.
class MVUITextTexture final : public Engine::Image {
 public:
  static void Describe(Engine::TypeInfo<MVUITextTexture>& type);

  // Called while meshes are being built, so the layer follows in the next frame.
  void Show(const std::vector<TextImgInfo>& imageList);

  void OnFrame() override;

 protected:
  void BuildMesh(Engine::MeshBuilder& builder) override;

 private:
  std::vector<TextImgInfo> m_imageList;
  bool m_textImgDirty = false;
};
