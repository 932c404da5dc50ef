/*
 * Turns unlocked areas or pixels into a two-channel sand mask and hands it to the node's renderer.
 * An unlock first saves the green on show into red, then clears green in m_last_pixel, uploads
 * these pixels, smooths the texture in place and sets or tweens the transition. m_last_pixel keeps
 * its green unsmoothed, so repeated unlocks don't blur the present sand further.
 */
#include "worldmap/masks/CitySandMaterialController.h"

#include "engine/motion/Tweens.h"
#include "engine/render/Renderer.h"
#include "engine/scene/Scene.h"
#include "worldmap/masks/MaskTextures.h"
#include "worldmap/masks/OutBlurTex.h"

void CitySandMaterialController::OnCreated() {
  if (exploredTex) MakeMask();
}

void CitySandMaterialController::AtDestruction() {
  Engine::DestroyNow(modifiedExploredTex);
}

// Does its work once; later calls keep the mask with its unlocks. All pixels start as sand, and
// exploredTex must be set by the first call.
void CitySandMaterialController::MakeMask() {
  if (modifiedExploredTex) return;
  const std::vector<Engine::Colour> source = exploredTex->GetPixels();
  m_color_pixel_dict = {};
  for (int32_t i = 0; i < std::ssize(source); ++i) m_color_pixel_dict[Engine::Colour32(source[i]).r].push_back(i);
  m_last_pixel.assign(source.size(), {255, 255, 255, 255});
  modifiedExploredTex = Engine::New<Engine::Texture2D>(exploredTex->Width(), exploredTex->Height());
  WorldMap::UploadColours(*modifiedExploredTex, m_last_pixel);
  SetTransition(startTime);
}

void CitySandMaterialController::UnlockAreas(const Integers& areas) {
  if (areas.empty()) return;
  WriteMask(GenNewPixels(areas));
  SetTransition(startTime);
}

void CitySandMaterialController::TweenUnlockAreas(const Integers& areas, float seconds) {
  WriteMask(GenNewPixels(areas));
  TweenTransition(seconds);
}

void CitySandMaterialController::UnlockByPosList(const Integers& xs, const Integers& ys, float transition,
                                                 float seconds) {
  WriteMask(GetNewPixelsByPos(xs, ys));
  seconds > 0 ? TweenTransition(seconds) : SetTransition(transition);
}

const CitySandMaterialController::Pixels& CitySandMaterialController::GenNewPixels(const Integers& areas) {
  KeepPreviousSand();
  for (const int32_t area : areas) {
    for (const int32_t index : m_color_pixel_dict[static_cast<uint8_t>(area)]) m_last_pixel[index].g = 0;
  }
  return m_last_pixel;
}

const CitySandMaterialController::Pixels& CitySandMaterialController::GetNewPixelsByPos(const Integers& xs,
                                                                                        const Integers& ys) {
  WorldMap::RequireEntries(xs.size(), ys);
  KeepPreviousSand();
  for (size_t i = 0; i < xs.size(); ++i) {
    // With a width of 75, x 2 and y 3 give 153. The product is taken in 64 bits so that it can't
    // overflow, and an index outside the image is skipped.
    const int64_t index = int64_t{xs[i]} * modifiedExploredTex->Width() + ys[i];
    if (index >= 0 && index < std::ssize(m_last_pixel)) m_last_pixel[index].g = 0;
  }
  return m_last_pixel;
}

void CitySandMaterialController::KeepPreviousSand() {
  MakeMask();
  const std::vector<uint8_t>& shown = modifiedExploredTex->Bytes();
  // Byte 1 of each four is green, as smoothed and shown. This has to run before WriteMask, which
  // overwrites the texture.
  for (size_t i = 0; i < m_last_pixel.size(); ++i) m_last_pixel[i].r = shown.at(i * 4 + 1);
}

void CitySandMaterialController::WriteMask(const Pixels& pixels) {
  const Engine::Ref<Engine::Texture2D> mask = modifiedExploredTex;
  WorldMap::UploadColours(*mask, pixels);
  // Until the tool is loaded the static filter does the same work, but there -1 doesn't stand for
  // the tool's own settings.
  if (OutBlurTex* tool = OutBlurTex::GetInstance()) {
    tool->GenerateSDFTex2(*mask, *mask, BlurRadius, BlurInteraction);
  } else {
    OutBlurTex::SmoothRepeatedly(*mask, *mask, BlurRadius, BlurInteraction);
  }
}

void CitySandMaterialController::SetTransition(float value) {
  auto* baseRender = GetNode().Get<Engine::Renderer>();
  if (!baseRender) return;
  // The block is read, changed and set back so that its other properties stay.
  Engine::PropertyValues block = baseRender->Block();
  block.SetTexture("_ExploredTex", modifiedExploredTex);
  block.SetFloat("_StartExploreTime", value);
  block.SetFloat("_EndExploreTime", startTime);
  baseRender->SetBlock(block);
}

// An earlier tween goes on; the later one writes last in each frame.
void CitySandMaterialController::TweenTransition(float seconds) {
  // Runs evenly from 0: with startTime 2 and 4 seconds, the value is 0.5 after one second.
  Engine::Tweens::Count(0, startTime, seconds, {this, &CitySandMaterialController::SetTransition})
      ->SetEase(Engine::Ease::Linear)
      ->SetTarget(this);
}
