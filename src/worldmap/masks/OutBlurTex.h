#pragma once

#include "engine/scene/Component.h"
#include "engine/values/TypeInfoFwd.h"

namespace Engine {
class Material;
class Texture2D;
}  // namespace Engine

// The blur tool: it runs the smoothing filter of GenerateSDF several times, or blurs a texture on the graphics card.
// The one instance comes from the template "UI/Prefab/Kawase_Blur_Tools".
class OutBlurTex final : public Engine::Component {
 public:
  using Texture2D = Engine::Texture2D;

  Engine::Ref<Texture2D> srcTex;
  Engine::Ref<Engine::Material> unlitMat;  // draws a texture unchanged
  Engine::Ref<Engine::Material> mat;       // its two passes are one step of the blur, as wide as "_BlurRadius"
  float BlurRadius = 0;
  int32_t Iteration = 4, Iteration2 = 2;

  static OutBlurTex* GetInstance();  // null while the template is being downloaded, or when there is none
  static void UnInit();

  // At least one pass, each followed by an upload. The image keeps its orientation.
  static void SmoothRepeatedly(Texture2D& source, Texture2D& destination, float radius, int32_t passes);

  // -1 stands for BlurRadius and for Iteration.
  void GenerateSDFTex2(Texture2D& source, Texture2D& destination, float radius = -1, int32_t iterations = -1);
  // On the graphics card. Where nothing is drawn, the destination keeps its pixels.
  void GenerateSDFTex(Texture2D& source, Texture2D& destination, float radius = -1, int32_t iterations = -1);

  // Shows `srcTex` on the node's mesh, blurred on the graphics card.
  void OutTex();
  // Shows `srcTex` on the node's mesh, smoothed.
  void OutTex2();

  void OnDestroyed() override;

  static void Describe(Engine::TypeInfo<OutBlurTex>& type);

 private:
  Texture2D& ShowNewOutput();

  Engine::Ref<Texture2D> m_output;
};
