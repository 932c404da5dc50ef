#pragma once

#include "engine/motion/Tween.h"
#include "engine/values/Dictionary.h"
#include "engine/values/Vectors.h"

namespace Engine {
class Renderer;
}

// The colours of a skill's focus: the scene dims through two global shader colours, while single renderers light up or
// take their camp's rim colour. All tweens are linear and run on unscaled time.
class GlobalColor {
 public:
  using Colour = Engine::Colour;
  using Done = Engine::Callback<void()>;
  using ColoursByCamp = Engine::Dictionary<int32_t, Colour>;  // the keys are hero types

  static constexpr const char* SkillStateDarkCof = "_SkillStateDarkCof";
  static constexpr const char* SkillStateLightCof = "_SkillStateLightCof";
  static constexpr const char* SkillStateRimColor = "_SkillStateRimColor";
  static constexpr float GlobalTweenDuration = 0.2f, SingleTweenDuration = 0.2f;
  static constexpr Colour DarkColor{0.3f, 0.3f, 0.3f}, DefaultColor{1, 1, 1};
  static constexpr Colour SingleLightColor{3.3333333f, 3.3333333f, 3.3333333f}, SingleDefaultColor{1, 1, 1};

  static void Describe(Engine::TypeInfo<GlobalColor>& type);

  static ColoursByCamp CampColor();
  static ColoursByCamp CampDefaultColor();

  // Gives a tint to all shaders that read "_SkillStateDarkCof" or "_EnvirSystemColor".
  static void SetGlobalColor(Colour color);
  static void SetGlobalColorDefault();  // also ends the running tween, which would undo it

  // There is one tween of the scene's colour at a time.
  static void TweenGlobalColor(Colour color);
  // Darkens what SetGlobalColor tints, as while a skill is shown.
  static void TweenGlobalColorDark() { TweenGlobalColor(DarkColor); }
  // Brings the scene back to its usual light.
  static void TweenGlobalColorDefault() { TweenGlobalColor(DefaultColor); }

  // Blends the colour of one thing of the scene. The caller may end the tween. nil for a renderer without a material.
  static Engine::TweenHandle TweenSingleColor(Engine::Renderer& render, Colour color, Done call_back = {});
  // Lights up one thing of the scene.
  static Engine::TweenHandle TweenSingleLight(Engine::Renderer& render, Done call_back = {});
  // Brings one thing back to its usual light.
  static Engine::TweenHandle TweenSingleDefault(Engine::Renderer& render, Done call_back = {});
  // Gives one thing a rim of this colour.
  static Engine::TweenHandle TweenSingleCampColor(Engine::Renderer& render, Colour color, Done call_back = {});
  // Gives one thing the rim colour of a camp, by CampColor. nil for an unknown camp.
  static Engine::TweenHandle TweenSingleCampLight(Engine::Renderer& render, int32_t camp_id, Done call_back = {});
  // Gives one thing the usual rim colour of a camp, by CampDefaultColor. nil for an unknown camp.
  static Engine::TweenHandle TweenSingleCampDefault(Engine::Renderer& render, int32_t camp_id, Done call_back = {});
};
