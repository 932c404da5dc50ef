/*
 * Gives a node the feedback of a button by changing the material of its images and the scale of
 * the node. The pointer handlers keep the press in m_isPressed and pass the look to SetShader and
 * the size to SetScale and SetScaleBig, which shrink or enlarge only the items of a grid. EndPress
 * undoes what a press began; greying or disabling the button in mid-press runs it too. Init looks
 * up the parts once, so methods that need them call it first.
 */
#include "fightgame/view/widgets/UIButton.h"

#include <utility>

#include "engine/canvas/Image.h"
#include "engine/canvas/LayoutGroup.h"
#include "engine/render/Material.h"
#include "engine/scene/NodeRectangle.h"
#include "engine/scene/Scene.h"
#include "engine/text/Text.h"
#include "fightgame/view/widgets/UIGray.h"
#include "framework/runtime/entities/ShaderMgr.h"

namespace MavoGame {
namespace {

constexpr float kShrunkButtonScale = 0.85f, kEnlargedButtonScale = 1.1f;

// A zero scale hides a node without disabling it, so code that resets the scale must ask this
// first.
bool IsHiddenByScale(const Engine::Node& node) {
  return node.LocalScale() == Engine::Vector3();
}

}  // namespace

UIButton::UIButton()
    : m_matLight(eShaderRes::eButtonLight), m_matDark(eShaderRes::eButtonDark), m_matGray(eShaderRes::eButtonGray) {}

UIButton* UIButton::Get(Engine::Node& go) {
  UIButton* button = go.GetOrAdd<UIButton>();
  button->Init();
  return button;
}

UIButton* UIButton::Get(Engine::Node& go, bool canClickScale, bool conChild, bool canClickBig) {
  // Set before Get runs Init, which gathers the images by this flag.
  if (!go.Get<UIButton>()) go.Add<UIButton>()->m_isIncChild = conChild;
  UIButton* button = Get(go);
  button->m_canClickScale = canClickScale;
  button->m_canClickBig = canClickBig;
  return button;
}

void UIButton::Init() {
  if (std::exchange(m_init, true)) return;
  if (!m_image) {
    m_image = GetNode().GetBelow<Engine::Image>(true);
    if (m_image) m_image->SetTakesHits(true);
  }
  if (!m_text) m_text = GetNode().GetBelow<Engine::Text>(true);
  // Recorded once, before a setter can change it. That is why the text setters call Init first.
  if (m_text) m_rawColor = m_text->GetColour();
  GatherImages();
}

// Hidden images count too: a button of a closed panel must open with the look that it was given meanwhile.
void UIButton::GatherImages() {
  // m_image may be null, so SetShader tests the entries of the list.
  if (!m_isIncChild) return m_imageList.assign(1, m_image);
  const std::vector<Engine::Image*> images = GetNode().GetAllBelow<Engine::Image>(true);
  m_imageList.assign(images.begin(), images.end());
}

void UIButton::SetText(std::string_view text) {
  Init();
  if (m_text) m_text->SetText(text);
}

void UIButton::SetTextColor(Engine::Colour col) {
  Init();
  if (m_text) m_text->SetColour(col);
}

void UIButton::SetTextRawColor() {
  Init();
  SetTextColor(m_rawColor);
}

void UIButton::SetActiveNew(bool active) {
  SetGrayed(!active, active);
}

void UIButton::SetEnable(bool active) {
  SetGrayed(!active, true);
}

void UIButton::SetGrayed(bool gray, bool takesHits) {
  if (gray && m_isPressed) EndPress();
  // Must precede SetShader, which refuses None while m_gray is set: ungreying would leave the
  // images grey.
  m_gray = gray;
  SetShader(gray ? eBtnEffectTpye::Gray : eBtnEffectTpye::None);
  SetTakesPointerHits(GetNode(), takesHits);
}

void UIButton::SetShader(eBtnEffectTpye type) {
  using enum eBtnEffectTpye;
  Init();
  // Gathered anew on each call, so child images added since Init get the look too.
  GatherImages();
  if (m_gray && type != Gray) return;
  LookMaterial* look = type == Light ? &m_matLight : type == Dark ? &m_matDark : type == Gray ? &m_matGray : nullptr;
  if (!look && type != None) return;
  for (size_t index = 0; index < m_imageList.size(); ++index) {
    Engine::Image* image = m_imageList[index];
    if (image && !image->GetNode().Get<UIGray>()) image->SetMaterial(look ? look->Make() : nullptr);
  }
}

Engine::GridLayout* UIButton::BeginPressAnimation() {
  Engine::Node& node = GetNode();
  auto* grid = node.Parent() ? node.Parent()->Get<Engine::GridLayout>() : nullptr;
  if (!grid) return nullptr;
  parentName = node.Parent()->Name();
  // With both scale flags set, a press comes here twice. hadChange keeps the second call from
  // recording the moved position as the one to restore.
  if (parentName != "item_parent" || hadChange || !node.Rect()) return grid;
  Engine::NodeRectangle& rect = *node.Rect();
  selfSize = rect.Size();
  selfPos = node.LocalPosition();
  const Engine::Vector2 middle{0.5f, 0.5f};
  rect.SetAnchorMin(middle);
  rect.SetAnchorMax(middle);
  rect.SetPivot(middle);
  // Taking the pivot from the upper left corner to the middle would shift the item by half its
  // size. The position makes up for that: an item of 100 by 60 at (0, 0) goes to (50, -30) and
  // stays in place.
  node.SetLocalPosition(selfPos + Engine::Vector3(selfSize.x / 2, -selfSize.y / 2, 0));
  hadChange = true;
  return grid;
}

void UIButton::EndPressAnimation() {
  Engine::Node& node = GetNode();
  // Anchors and pivot come from the public self fields, by default the upper left corner, and not
  // from a record made at the press. An item laid out otherwise needs those fields set.
  if (std::exchange(hadChange, false)) {
    Engine::NodeRectangle& rect = node.MakeRect();
    rect.SetAnchorMin(selfAnMin);
    rect.SetAnchorMax(selfAnMax);
    rect.SetPivot(selfPovit);
    node.SetLocalPosition(selfPos);
  }
  // Setting the scale to 1 would bring back a node that was hidden during the press.
  if (!IsHiddenByScale(node)) node.SetLocalScale({1, 1, 1});
}

void UIButton::SetScale(bool bTrue) {
  if (!m_canClickScale) return;
  if (!bTrue) return EndPressAnimation();
  if (BeginPressAnimation()) GetNode().SetLocalScale({kShrunkButtonScale, kShrunkButtonScale, 1});
}

void UIButton::SetScaleBig(bool bTrue) {
  if (!m_canClickBig) return;
  if (!bTrue) {
    EndPressAnimation();
    RestoreTrans();
  } else if (Engine::GridLayout* grid = BeginPressAnimation()) {
    // Scales are absolute. When both flags are set this runs after SetScale, so the item ends at
    // 1.1, not at 0.85 times 1.1.
    GetNode().SetLocalScale({kEnlargedButtonScale, kEnlargedButtonScale, 1});
    BringToFront(*grid);
  }
}

// The grid lays out by sibling order, so it rests meanwhile. Only one button is in front, or the recorded indices would
// count from different orders.
void UIButton::BringToFront(Engine::GridLayout& grid) {
  // RestoreTrans can reorder the children, hence the copy. It also covers this button, so a
  // repeated call doesn't record the front place as the old one.
  for (Engine::Node* sibling : std::vector(grid.GetNode().Children())) {
    if (auto* button = sibling->Get<UIButton>()) button->RestoreTrans();
  }
  // Tested after the loop, which may have switched the grid on again. A grid that was off before
  // the press isn't remembered and stays off.
  if (grid.IsEnabled()) m_restingGrid = &grid;
  grid.SetEnabled(false);
  oldPos = RecordingTransPos();
  GetNode().SetSiblingIndex(-1);
}

int32_t UIButton::RecordingTransPos() const {
  return GetNode().Parent() ? GetNode().SiblingIndex() : -1;
}

void UIButton::RestoreTrans() {
  // The index goes back before the grid wakes, as the grid lays out by sibling order. Both values
  // are cleared, so a second call does nothing.
  if (oldPos >= 0) GetNode().SetSiblingIndex(std::exchange(oldPos, -1));
  if (Engine::GridLayout* grid = std::exchange(m_restingGrid, nullptr)) grid->SetEnabled(true);
}

void UIButton::DestroyCurBtn() {
  Engine::Destroy(this);
}

void UIButton::EndPress() {
  m_isPressed = false;
  SetShader(eBtnEffectTpye::None);
  SetScale(false);
  SetScaleBig(false);
}

void UIButton::OnPointerDown(Engine::PointerEvent&) {
  if (m_gray) return;
  m_isPressed = true;
  SetShader(eBtnEffectTpye::Dark);
  SetScale(true);
  SetScaleBig(true);
}

void UIButton::OnPointerUp(Engine::PointerEvent&) {
  if (!m_gray || m_isPressed) EndPress();
}

void UIButton::OnPointerEnter(Engine::PointerEvent&) {
  if (!m_gray) SetShader(eBtnEffectTpye::Light);
}

void UIButton::OnPointerExit(Engine::PointerEvent&) {
  if (m_gray) return;
  // A hidden button ends the whole press here. Otherwise its place in front and the resting grid
  // stay until the pointer goes up.
  if (m_isPressed && IsHiddenByScale(GetNode())) return EndPress();
  SetShader(eBtnEffectTpye::None);
  SetScale(false);
}

void UIButton::OnDeselect() {
  if (!m_gray) SetShader(eBtnEffectTpye::None);
}

void UIButton::OnDisabled() {
  // A press cut short this way could otherwise leave the grid off and the item in front.
  if (m_isPressed) EndPress();
}

void UIButton::AtDestruction() {
  for (LookMaterial* look : {&m_matLight, &m_matDark, &m_matGray}) look->Destroy();
}

}  // namespace MavoGame
