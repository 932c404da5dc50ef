/*
 * Makes the kit's types known to the engine. DescribeKit adds classes and enums to the registry it
 * is given, and then enters the font among the asset kinds, which are kept apart from that
 * registry. A new kit type that is to be found through the registry needs its own line here.
 */
#include "engine/kit/module.h"

#include "engine/content/AssetKinds.h"
#include "engine/kit/KitButton.h"
#include "engine/kit/KitDragRelay.h"
#include "engine/kit/KitEventCamera.h"
#include "engine/kit/KitEvents.h"
#include "engine/kit/KitFont.h"
#include "engine/kit/KitHudText.h"
#include "engine/kit/KitInput.h"
#include "engine/kit/KitLabel.h"
#include "engine/kit/KitPanel.h"
#include "engine/kit/KitPicture.h"
#include "engine/kit/KitPlayTween.h"
#include "engine/kit/KitPointers.h"
#include "engine/kit/KitRoot.h"
#include "engine/kit/KitSlider.h"
#include "engine/kit/KitSpring.h"
#include "engine/kit/KitToggle.h"
#include "engine/kit/KitTween.h"
#include "engine/kit/KitTypewriter.h"
#include "engine/scene/Node.h"
#include "engine/values/TypeInfo.h"

namespace Engine {

void DescribeKit(ClassRegistry& registry) {
  registry.Add<KitRoot>();
  registry.Add<KitPanel>();
  registry.Add<KitWidget>();
  registry.Add<KitPicture>();
  registry.Add<KitSprite>();
  registry.Add<KitTexture>();
  registry.Add<KitLabel>();
  registry.Add<KitSymbol>();
  registry.Add<KitFont>();
  // The base is entered beside its kinds although it cannot be created itself: BeginFromCurrent
  // and Show are pure virtual in it.
  registry.Add<KitTween>();
  registry.Add<KitAlphaTween>();
  registry.Add<KitColourTween>();
  registry.Add<KitScaleTween>();
  registry.Add<KitPositionTween>();
  registry.Add<KitPlayTween>();
  registry.Add<KitTypewriter>();
  registry.Add<KitHudText>();
  registry.Add<KitClipping>();
  // An enum goes through the same Add as a class, though it cannot have a static Describe member
  // as the components do.
  registry.Add<KitPivot>();
  registry.Add<KitDrawType>();
  registry.Add<KitFill>();
  registry.Add<KitOverflow>();
  registry.Add<KitTextEffect>();
  registry.Add<KitTweenStyle>();
  registry.Add<KitListeners>();
  registry.Add<KitEvents>();
  registry.Add<KitEventRelay>();
  registry.Add<KitEventCamera>();
  registry.Add<KitPointers>();
  registry.Add<KitSpring>();
  registry.Add<KitSpringPosition>();
  registry.Add<KitSpringPanel>();
  registry.Add<KitDraggable>();
  registry.Add<KitDraggableCamera>();
  registry.Add<KitScrollView>();
  registry.Add<KitDragRelay>();
  registry.Add<KitCameraDragRelay>();
  registry.Add<KitScrollDragRelay>();
  registry.Add<KitButtonColour>();
  registry.Add<KitButton>();
  registry.Add<KitToggle>();
  registry.Add<KitProgressBar>();
  registry.Add<KitSlider>();
  registry.Add<KitScrollBar>();
  registry.Add<KitInput>();
  registry.Add<KitDragEffect>();
  registry.Add<KitMovement>();
  registry.Add<KitBarDirection>();
  // Ties together the font's class, the name of its kind and the function that loads it. The entry
  // in the registry above says nothing of a loader, so the font needs both.
  AssetKinds::Add({&ClassOf<KitFont>, "kitfont", KitFont::Load});
}

}  // namespace Engine
