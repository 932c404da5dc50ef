/*
 * Describes the fields and methods of the mask classes for the scripts and adds the classes to a
 * registry. A member left out of its Describe, such as SmoothRepeatedly or the mask that
 * CitySandMaterialController makes, isn't offered to them. Methods are bound directly except
 * GetColor, which goes through a function that first tells its two forms of pixel list apart.
 */
#include "worldmap/module.h"

#include <vector>

#include "engine/render/Material.h"
#include "engine/render/Texture.h"
#include "engine/values/Conversion.h"
#include "engine/values/Fields.h"
#include "worldmap/masks/CitySandMaterialController.h"
#include "worldmap/masks/GenerateSDF.h"
#include "worldmap/masks/OutBlurTex.h"
#include "worldmap/masks/ResourceRichnessRenderer.h"

using Engine::DescribeFields;
using Engine::TypeInfo;

namespace {

// The colour at a place of a flat list of colours, in which x is the row, or of a grid from GenerateSDFTex. Both are
// lists, so the script binding couldn't choose between overloads.
Engine::Colour GetColourOfEitherForm(const std::vector<Engine::Value>& pixels, int32_t x, int32_t y, int32_t width,
                                     int32_t height) {
  const Engine::Value list = Engine::List(pixels);
  // The first entry decides: a list there means a grid. An empty list is taken as flat, and
  // GetColor then throws RangeError.
  if (!pixels.empty() && pixels.front().Find<Engine::List>()) {
    // The whole list is converted at each call, so the cost of reading one pixel grows with the
    // image.
    return GenerateSDF::GetColor(Engine::Conversion<GenerateSDF::PixelGrid>::From(list), x, y, width, height);
  }
  return GenerateSDF::GetColor(Engine::Conversion<GenerateSDF::Colours>::From(list), x, y, width, height);
}

}  // namespace

// The entries of the grid that GenerateSDFTex returns, with the distance still in pixels beside
// the scaled green.
void GenerateSDF::Pixel::Describe(TypeInfo<Pixel>& type) {
  DescribeFields<&Pixel::isIn, &Pixel::distance, &Pixel::color>(type);
}

void GenerateSDF::Describe(TypeInfo<GenerateSDF>& type) {
  DescribeFields<&sourceWidth, &sourceHeight>(type);
  // Smooth and DistanceField aren't bound; scripts reach their work through the two texture
  // methods.
  type.Method<&GenerateSDFTex2>("GenerateSDFTex2")
      .Method<&GenerateSDFTex>("GenerateSDFTex")
      .Method<&GetColourOfEitherForm>("GetColor");
}

void OutBlurTex::Describe(TypeInfo<OutBlurTex>& type) {
  using B = OutBlurTex;
  type.Base<Engine::Component>();
  DescribeFields<&B::srcTex, &B::unlitMat, &B::mat, &B::BlurRadius, &B::Iteration, &B::Iteration2>(type);
  // Default arguments aren't part of a function's type, so the -1 values of the header are
  // repeated here and must be kept equal to them.
  type.Method<&B::GenerateSDFTex2>("GenerateSDFTex2").Defaults(-1, -1);
  type.Method<&B::GenerateSDFTex>("GenerateSDFTex").Defaults(-1, -1);
  type.Method<&B::GetInstance>("GetInstance")
      .Method<&B::UnInit>("UnInit")
      .Method<&B::OutTex>("OutTex")
      .Method<&B::OutTex2>("OutTex2");
}

void CitySandMaterialController::Describe(TypeInfo<CitySandMaterialController>& type) {
  using S = CitySandMaterialController;
  type.Base<Engine::Component>();
  DescribeFields<&S::exploredTex, &S::startTime, &S::BlurRadius, &S::BlurInteraction, &S::m_distance>(type);
  type.Method<&S::UnlockAreas>("UnlockAreas")
      .Method<&S::TweenUnlockAreas>("TweenUnlockAreas")
      .Method<&S::UnlockByPosList>("UnlockByPosList")
      .Method<&S::GenNewPixels>("GenNewPixels")
      .Method<&S::GetNewPixelsByPos>("GetNewPixelsByPos")
      .Method<&S::SetDistance>("SetDistance")
      .Method<&S::SetBlurRadius>("SetBlurRadius")
      .Method<&S::SetBlurInteraction>("SetBlurInteraction");
}

void ResourceRichnessRenderer::Describe(TypeInfo<ResourceRichnessRenderer>& type) {
  using R = ResourceRichnessRenderer;
  type.Base<Engine::Component>();
  DescribeFields<&R::BlockSize, &R::BlockBase, &R::World2LocalRatio>(type);
  type.Method<&R::Init>("Init")
      .Method<&R::Draw>("Draw")
      .Method<&R::Clear>("Clear")
      .Method<&R::DrawArea>("DrawArea")
      .Method<&R::SetMesh>("SetMesh");
}

// A new mask class needs a line here besides its Describe. MaskTextures has only free functions
// and so nothing to add.
void DescribeWorldMasks(Engine::ClassRegistry& registry) {
  registry.Add<GenerateSDF>();
  registry.Add<OutBlurTex>();
  registry.Add<CitySandMaterialController>();
  registry.Add<ResourceRichnessRenderer>();
}
