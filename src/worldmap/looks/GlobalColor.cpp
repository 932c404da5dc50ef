/*
 * Tints the whole scene or single renderers by tweening shader colours. The scene's colour is
 * global, so its one tween is kept in SceneColourState, and each new tween or reset stops the old
 * one first. Tweens of single renderers are not kept: they go to the caller as handles, and two on
 * the same renderer aren't kept apart here. Camp colours come from one table, which serves both
 * the dictionaries and the camp tweens.
 */
#include "worldmap/looks/GlobalColor.h"

#include "engine/device/ContentMistakes.h"
#include "engine/motion/Tweens.h"
#include "engine/render/Material.h"
#include "engine/render/Renderer.h"
#include "engine/scene/FreshState.h"
#include "ui/widgets/older/UiUtil.h"

namespace {

struct SceneColourState {
  Engine::TweenHandle tween;
};

void StopSceneColourTween() {
  // The handle is emptied before the tween is killed, so the state no longer refers to it by the
  // time Kill runs.
  if (const auto tween = std::exchange(Engine::FreshState<SceneColourState>().tween, nullptr)) tween->Kill();
}

struct CampColours {
  int32_t heroType;
  const char* lit;
  const char* plain;
};

// The first colour is the highlight, the second the usual rim, which is the same in all rows. Type
// 5 has no row, so FindCamp(5) reports a mistake and returns null.
constexpr CampColours kCampColours[] = {{1, "#009BFA", "#FFA04E"},   // water
                                        {2, "#FA4500", "#FFA04E"},   // fire
                                        {3, "#FAAC00", "#FFA04E"},   // wind
                                        {4, "#009BFA", "#FFA04E"},   // ghost
                                        {6, "#009BFA", "#FFA04E"}};  // monster

// The pointer to a member picks the column, so both dictionaries share this loop.
GlobalColor::ColoursByCamp CampColumn(const char* CampColours::*column) {
  GlobalColor::ColoursByCamp colours;
  for (const CampColours& camp : kCampColours) colours.Set(camp.heroType, UiUtil::IntToColor(camp.*column));
  return colours;
}

const CampColours* FindCamp(int32_t heroType) {
  for (const CampColours& camp : kCampColours) {
    if (camp.heroType == heroType) return &camp;
  }
  Engine::ReportMistake("GlobalColor: the camp " + std::to_string(heroType) + " has no colour");
  return nullptr;
}

// Works on the renderer's own material, and the tween reads its start colour from there. Without a
// material it returns null and done is never called, so a caller must not wait for the callback in
// that case.
Engine::TweenHandle TweenOwnColour(Engine::Renderer& renderer, Engine::PropertyKey key, Engine::Colour end,
                                   GlobalColor::Done done) {
  const Engine::Ref<Engine::Material> material = renderer.OwnMaterial();
  if (!material) return nullptr;
  return Engine::Tweens::To<Engine::Colour>([=] { return material->GetColour(key); },
                                            [=](Engine::Colour colour) { material->SetColour(key, colour); }, end,
                                            GlobalColor::SingleTweenDuration)
      ->SetTarget(material)
      ->SetEase(Engine::Ease::Linear)
      ->SetUnscaled()
      ->OnComplete(std::move(done));
}

}  // namespace

GlobalColor::ColoursByCamp GlobalColor::CampColor() {
  return CampColumn(&CampColours::lit);
}

GlobalColor::ColoursByCamp GlobalColor::CampDefaultColor() {
  return CampColumn(&CampColours::plain);
}

// Both properties get the same colour, which lets TweenGlobalColor read its start from just one of
// them.
void GlobalColor::SetGlobalColor(Colour color) {
  Engine::ShaderGlobals::Values().SetColour(SkillStateDarkCof, color);
  Engine::ShaderGlobals::Values().SetColour("_EnvirSystemColor", color);
}

void GlobalColor::SetGlobalColorDefault() {
  StopSceneColourTween();
  SetGlobalColor(DefaultColor);
}

void GlobalColor::TweenGlobalColor(Colour color) {
  StopSceneColourTween();
  // Starting from the colour now shown avoids a jump when a tween is cut short. If darkening stops
  // halfway, at 0.65, the way back to 1 starts at 0.65 and still takes the full 0.2 seconds.
  const auto current = [] { return Engine::ShaderGlobals::Values().GetColour(SkillStateDarkCof); };
  Engine::FreshState<SceneColourState>().tween =
      Engine::Tweens::To<Colour>(current, &SetGlobalColor, color, GlobalTweenDuration)
          ->SetEase(Engine::Ease::Linear)
          ->SetUnscaled();
}

Engine::TweenHandle GlobalColor::TweenSingleColor(Engine::Renderer& render, Colour color, Done call_back) {
  return TweenOwnColour(render, SkillStateLightCof, color, std::move(call_back));
}

Engine::TweenHandle GlobalColor::TweenSingleLight(Engine::Renderer& render, Done call_back) {
  return TweenSingleColor(render, SingleLightColor, std::move(call_back));
}

Engine::TweenHandle GlobalColor::TweenSingleDefault(Engine::Renderer& render, Done call_back) {
  return TweenSingleColor(render, SingleDefaultColor, std::move(call_back));
}

Engine::TweenHandle GlobalColor::TweenSingleCampColor(Engine::Renderer& render, Colour color, Done call_back) {
  return TweenOwnColour(render, SkillStateRimColor, color, std::move(call_back));
}

Engine::TweenHandle GlobalColor::TweenSingleCampLight(Engine::Renderer& render, int32_t camp_id, Done call_back) {
  const CampColours* camp = FindCamp(camp_id);
  // An unknown camp starts no tween, so call_back isn't called either.
  return camp ? TweenSingleCampColor(render, UiUtil::IntToColor(camp->lit), std::move(call_back)) : nullptr;
}

Engine::TweenHandle GlobalColor::TweenSingleCampDefault(Engine::Renderer& render, int32_t camp_id, Done call_back) {
  const CampColours* camp = FindCamp(camp_id);
  return camp ? TweenSingleCampColor(render, UiUtil::IntToColor(camp->plain), std::move(call_back)) : nullptr;
}
