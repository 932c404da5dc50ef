/*
 * Registers the tween operations for scripts, each under the name that a script calls. Only the
 * MVUINew set is entered; the functions of the same names in MVUI are not, so the namespace has to
 * stay on each entry. Values after a name supply the function's trailing parameters, and must
 * follow their order and types.
 */
#include "ui/facade/ScriptOperations.h"
#include "ui/facade/tweens/Colours.h"
#include "ui/facade/tweens/Counters.h"
#include "ui/facade/tweens/GraphicFades.h"
#include "ui/facade/tweens/KitTweens.h"
#include "ui/facade/tweens/SceneFades.h"
#include "ui/facade/tweens/WindowFades.h"
#include "ui/widgets/windows/ViewBase.h"

void UiFacade::DescribeTweenOperations(ScriptOperations& operations) {
  using Engine::Node;
  using Engine::TweenHandle;
  // TweenPanelAlpha and TweenWidgetAlpha are one function under two names, with an empty path and
  // ease 0 to fall back on. Pick selects a TweenTransAlpha by its exact signature, so a change to
  // a declaration must be repeated here. All four share one script name: two of them take four
  // arguments and differ only in the last, a float duration or a whole number for the ease.
  operations.Add<MVUINew::SetPanelAlpha>("SetPanelAlpha")
      .Add<MVUINew::SetAllWidgetsAlpha>("SetAllWidgetsAlpha")
      .Add<MVUINew::TweenPanelAlpha>("TweenPanelAlpha", "", 0)
      .Add<MVUINew::TweenWidgetAlpha>("TweenWidgetAlpha", "", 0)
      .Add<MVUINew::TweenAllWidgetAlpha>("TweenAllWidgetAlpha")
      .Add<Engine::Pick<TweenHandle(Node*, float, float, float, Engine::Ease, bool)>(&MVUINew::TweenTransAlpha)>(
          "TweenTransAlpha", false)
      .Add<Engine::Pick<TweenHandle(Node*, float, float, float)>(&MVUINew::TweenTransAlpha)>("TweenTransAlpha")
      .Add<Engine::Pick<TweenList(Node*, float, float, int32_t)>(&MVUINew::TweenTransAlpha)>("TweenTransAlpha")
      .Add<Engine::Pick<void(Node*, float, float)>(&MVUINew::TweenTransAlpha)>("TweenTransAlpha")
      .Add<MVUINew::TweenViewFadeIn>("TweenViewFadeIn", 0)
      .Add<MVUINew::ConvertPlayTweenAlpha>("ConvertPlayTweenAlpha");

  // SetWidgetsAlpha is separate from SetAllWidgetsAlpha above, which sets the node's canvas group.
  operations.Add<MVUINew::SetWidgetsAlpha>("SetWidgetsAlpha")
      .Add<MVUINew::SetAllRawImageAlpha>("SetAllRawImageAlpha")
      .Add<MVUINew::TweenAllRawImageAlpha>("TweenAllRawImageAlpha")
      .Add<MVUINew::CrossFadeRawImageAlpha>("CrossFadeRawImageAlpha")
      .Add<MVUINew::CrossFadeUGUISliderAlpha>("CrossFadeUGUISliderAlpha")
      .Add<MVUINew::TweenBeginChatNewMessage>("TweenBeginChatNewMessage")
      .Add<MVUINew::TweenEndChatNewMessage>("TweenEndChatNewMessage");

  // DOFade has `restart` off by default, so the sprite keeps its colour. TweenAllRendererAlpha is
  // the form that takes only materials with a "_Color".
  operations.Add<MVUINew::SetSpriteRendererAlpha>("SetSpriteRendererAlpha")
      .Add<MVUINew::TweenSpriteRendererAlpha>("TweenSpriteRendererAlpha")
      .Add<MVUINew::TweenSpriteRendererAlphaWithEase>("TweenSpriteRendererAlphaWithEase")
      .Add<MVUINew::TweenSpriteRendererAlphaWithDelay>("TweenSpriteRendererAlphaWithDelay")
      .Add<MVUINew::BeginTweenSpriteRendererAlpha>("BeginTweenSpriteRendererAlpha")
      .Add<MVUINew::DOFade>("DOFade", false)
      .Add<MVUINew::TweenAllParticlesAlpha>("TweenAllParticlesAlpha")
      .Add<MVUINew::TweenAllRendererAlpha>("TweenAllRendererAlpha")
      .Add<MVUINew::PlayScreenFade>("PlayScreenFade");

  // Only SetAllParticlesColor and TweenColorGeneric have a value to fall back on here.
  operations.Add<MVUINew::SetColor>("SetColor")
      .Add<MVUINew::SetSpriteColor>("SetSpriteColor")
      .Add<MVUINew::SetParticlesColor>("SetParticlesColor")
      .Add<MVUINew::SetAllParticlesColor>("SetAllParticlesColor", "")
      .Add<MVUINew::TweenColorGeneric>("TweenColorGeneric", 0)
      .Add<MVUINew::DOTextureColor>("DOTextureColor")
      .Add<MVUINew::TweenLabelColor>("TweenLabelColor")
      .Add<MVUINew::DOColor>("DOColor")
      .Add<MVUINew::ResetAllUIButtonColor>("ResetAllUIButtonColor");

  // The last two parameters of TweenNumber are supplied, and the last three of TweenLongNumber and
  // TweenTo.
  operations.Add<MVUINew::TweenNumber>("TweenNumber", 0, nullptr)
      .Add<MVUINew::TweenLongNumber>("TweenLongNumber", 0, nullptr, nullptr)
      .Add<MVUINew::TweenTo>("TweenTo", 0, nullptr, nullptr)
      .Add<MVUINew::TweenProgressBar>("TweenProgressBar")
      .Add<MVUINew::DOText>("DOText")
      .Add<MVUINew::KillDOText>("KillDOText");

  // The names are what scripts call, odd spelling included: respelling one would break those
  // calls.
  operations.Add<MVUINew::DOShakePosition>("DOShakePosition")
      .Add<MVUINew::BeginPlayTween>("BeginPlayTween")
      .Add<MVUINew::SetFade>("SetFade")
      .Add<MVUINew::CreateOrDestroytween>("CreateOrDestroytween", 1.0f)
      .Add<MVUINew::SetUITweenerAnimationCurve>("SetUITweenerAnimationCurve")
      .Add<MVUINew::RemoveTweenPosition>("RemoveTweenPosition")
      .Add<MVUINew::DestroyAllTweenColor>("DestroyAllTweenColor")
      .Add<MVUINew::DestroyAllUITweener>("DestroyAllUITweener");
}
