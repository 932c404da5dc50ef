/*
 * Describes fields and methods of the HUD widgets to the type system and enters the three classes
 * in a registry. Members that a Describe function doesn't list stay out of its description.
 */
#include "ui/widgets/module.h"

#include "engine/content/Template.h"
#include "engine/kit/KitFont.h"
#include "engine/kit/KitHudText.h"
#include "engine/render/Camera.h"
#include "engine/scene/Node.h"
#include "engine/values/Curve.h"
#include "engine/values/Fields.h"
#include "ui/widgets/hud/HUDTextRpgBattle.h"
#include "ui/widgets/hud/HudTextControl.h"
#include "ui/widgets/hud/UIFollowTarget.h"

using Engine::DescribeFields;
using Engine::TypeInfo;

void HUDTextRpgBattle::Describe(TypeInfo<HUDTextRpgBattle>& type) {
  using T = HUDTextRpgBattle;
  DescribeFields<&T::font, &T::entryTemplate, &T::bitmapFont, &T::trueTypeFont, &T::fontSize, &T::fontStyle,
                 &T::applyGradient, &T::gradientTop, &T::gradienBottom, &T::effect, &T::effectColor, &T::effectDistance,
                 &T::duration, &T::offsetCurve, &T::alphaCurve, &T::scaleCurve, &T::is_horizontal>(type);
}

void UIFollowTarget::Describe(TypeInfo<UIFollowTarget>& type) {
  using T = UIFollowTarget;
  // m_isVisible isn't listed here; SetVisible is what changes it.
  DescribeFields<&T::target, &T::gameCamera, &T::uiCamera, &T::uiPlaneDistanceFromCamera, &T::disableIfInvisible>(type);
}

void HudTextControl::Describe(TypeInfo<HudTextControl>& type) {
  // Both fields are static, so they are described for the class and not for one node's component.
  DescribeFields<&HudTextControl::hudText, &HudTextControl::m_hudtextroot_path>(type);
  // The name is a separate string: renaming the C++ function alone leaves it as it was.
  type.Method<&HudTextControl::InitHudText>("InitHudText");
}

void DescribeWidgetHud(Engine::ClassRegistry& registry) {
  registry.Add<HUDTextRpgBattle>();
  registry.Add<UIFollowTarget>();
  registry.Add<HudTextControl>();
}
