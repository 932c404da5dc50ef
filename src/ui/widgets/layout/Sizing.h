#pragma once

#include <optional>
#include <string>

#include "engine/canvas/SizeFitter.h"
#include "engine/values/Vectors.h"
#include "ui/widgets/MissingPart.h"
#include "ui/widgets/layout/ParentFilling.h"

class MVUIImgText;

// Gives its node the parent's width or height, less a padding. A window's view removes it, and applies what it said at
// once and whenever the screen changes its size.
class MVUIFillParent final : public Engine::Component {
 public:
  static void Describe(Engine::TypeInfo<MVUIFillParent>& type);

  // Whether the node takes its parent's width or height.
  bool FillWidth = false, FillHeight = false;
  // How much smaller it is than the parent.
  float PaddingWidth = 0, PaddingHeight = 0;

  Widgets::ParentFilling Filling();
  void UpdateView() { Filling().Apply(); }
};

// A size fitter that two other nodes follow: one in its height, one in the width of the rich text beside it.
class UIContentSizeFitter final : public Engine::SizeFitter {
 public:
  static void Describe(Engine::TypeInfo<UIContentSizeFitter>& type);

  // The first node follows in its height, the second in its width.
  Engine::Ref<Engine::Node> m_synHeightRect, m_synWidthRect;
  Engine::Vector2 m_extraHight;  // added to the width and to the height
  float m_staticWigth = 0;       // unless 0, the whole width, with nothing added

  void ForceUpdateDimensions() { OnRectangleChanged(); }
  void SynchronizationRectHeight();

  void OnRectangleChanged() override;
};

// Multiplies the scale of its node at each call. The particles below it are scaled at the first call only.
class ScaleController final : public Engine::Component {
 public:
  static void Describe(Engine::TypeInfo<ScaleController>& type);

  // The factor of each SetScale.
  float Scale = 1;

  // Multiplies the node's scale by `Scale`.
  void SetScale();

 private:
  bool m_hasSet = false;
};

// Keeps a label's rectangle at the text's preferred size, on each axis on which the text overflows.
class MVUITextAutoSize final : public Engine::Component {
 public:
  static void Describe(Engine::TypeInfo<MVUITextAutoSize>& type);

  // The text that decides the size.
  Engine::Ref<MVUIImgText> text;

  void Init();
  void AdjustSize();
  void CatchUpWhileHidden();
  void OnTextChange();

  void OnCreated() override;
  void OnDestroyed() override;

 private:
  bool m_verticesUpdating = false;  // a new size changes the mesh again
  std::optional<std::u16string> m_rawText;
  float m_oldWidth = -1;
  Widgets::MissingPart m_missing;
};

namespace Widgets {

// Labels take their size from their text at each change, but not while they are hidden. Whoever measures a node calls
// this first, so that a window that is filled while it is hidden looks as if it had been filled in view.
void SizeHiddenLabels(const Engine::Node& node);

}  // namespace Widgets
